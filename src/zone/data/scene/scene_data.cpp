/*
 * Describes a scene, streams it in a full and a client form, and finds its objects by name. Both
 * forms share their beginning: the described body, the collected ISNData list, the voxels and the
 * terrain. The full form then adds abilities, script, events and environment variables. Writing
 * and reading go through WriteForm and ReadForm, whose steps must stay in the same order. The
 * ISNData list is also a cache, filled on demand or by a read and rebuilt at each write.
 */
#include "zone/data/scene/scene_data.h"

#include "reflection/access/property_util.h"
#include "zone/data/factory/zone_data_factory.h"
#include "zone/data/records/describe.h"
#include "zone/data/records/field_marks.h"

namespace QuarnCore::GameData::Zone::ZoneEditor {

namespace {

// A flag, then a real number that is written as 0 and ignored.
struct BeforeReserved : IO::WireForm {
  static void Put(IO::IOutputStream& output, bool value) {
    output.PutBool(value);
    output.PutF32(0);
  }
  static void Get(IO::IInputStream& input, bool& value) {
    value = input.GetBool();
    // The number is dropped but must still be read; otherwise the next field would start four
    // bytes too early.
    input.GetF32();
  }
};

// Lets the compiler deduce the type of the field and so choose its wire form; GetField deduces the
// same type and therefore matches.
template <class F>
void PutField(IO::IOutputStream& output, const F& field) {
  IO::Wire<F>::Put(output, field);
}
template <class F>
void GetField(IO::IInputStream& input, F& field) {
  IO::Wire<F>::Get(input, field);
}

}  // namespace

// The order is that of the beginning of both forms; WriteForm has the rest.
QUARN_DESCRIBE(SceneData) {
  using Self = SceneData;
  // This order covers only the shared body and differs from the field list, for instance by
  // putting both path finder limits before MaxPlayer. Moving an entry changes both forms.
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.SceneData", Base<ITemplateData>, IO::MessageTypeAttribute(0x4300),
          DescAttribute("关卡数据"),
          IO::WireOrder(&Self::ID, &Self::FileName, &Self::VoxelFileName, &Self::BGM, &Self::TotalTimeLimitSEC,
                        &Self::ResourceProperty, &Self::Name, &Self::Desc, &Self::Attributes, &Self::SpaceDiv,
                        &Self::PathFinderStepLimit, &Self::PathFinderDistanceLimit, &Self::MaxPlayer, &Self::MaxUnit,
                        &Self::DefaultUnitLevel, IO::In(BeforeReserved(), &Self::RemoveUnitOnDisconnect), &Self::Points,
                        &Self::Regions, &Self::Decorations, &Self::Units, &Self::Items, &Self::Areas,
                        IO::In(IO::WireAs::InPlace(), &Self::Properties)));
  QUARN_FIELD(ID);
  QUARN_FIELD(FileName, DescAttribute("场景资源"), ResourceIDAttribute());
  QUARN_FIELD(VoxelFileName, DescAttribute("体素资源"), ResourceIDAttribute());
  QUARN_FIELD(BGM, OnlyKeptAttribute(), ResourceIDAttribute());
  QUARN_FIELD(ResourceProperty, OnlyKeptAttribute());
  QUARN_FIELD(TotalTimeLimitSEC, OnlyKeptAttribute());
  QUARN_FIELD(Name, LocalizationTextAttribute());
  QUARN_FIELD(Desc, LocalizationTextAttribute());
  QUARN_FIELD(Attributes);
  QUARN_FIELD(SpaceDiv);
  QUARN_FIELD(MaxPlayer, OnlyKeptAttribute());
  QUARN_FIELD(MaxUnit);
  QUARN_FIELD(RemoveUnitOnDisconnect, OnlyKeptAttribute(), BeforeReserved());
  QUARN_FIELD(DefaultUnitLevel, TemplateLevelAttribute());
  QUARN_FIELD(Points);
  QUARN_FIELD(Regions);
  QUARN_FIELD(Decorations);
  QUARN_FIELD(Units);
  QUARN_FIELD(Items);
  QUARN_FIELD(Areas);
  // Nothing keeps a field out of the body. WriteForm writes this one and the five so marked below
  // on its own, since their place is after the ISNData list and some are only in the full form.
  QUARN_FIELD(Voxel, IO::WireAs::Nothing());
  QUARN_FIELD(Terrain, IO::WireAs::Nothing());
  QUARN_FIELD(Abilities, IO::WireAs::Nothing());
  QUARN_FIELD(Script, SceneScriptIDAttribute(), IO::WireAs::Nothing());
  QUARN_FIELD(Events, IO::WireAs::Nothing());
  QUARN_FIELD(EnvironmentVars, IO::WireAs::Nothing());
  QUARN_FIELD(Properties, IO::WireAs::InPlace(), NotNullAttribute());
  QUARN_PRIVATE_FIELD(PathFinderDistanceLimit);
  QUARN_PRIVATE_FIELD(PathFinderStepLimit);
}

// Voxel and Terrain must exist from the start, because both forms call into them without testing
// for null. The factory decides which concrete class Properties has.
SceneData::SceneData()
    : Voxel(New<VoxelInfo>()),
      Terrain(New<TerrainData>()),
      Properties(ZoneDataFactory::Factory().CreateSceneProperties()) {}

void SceneData::WriteForm(IO::IOutputStream& output, bool client) const {
  IO::WriteBody(output, *this);
  // Drops the cached list so that the next line collects it again; otherwise objects added or
  // removed since the last collection would be written wrongly. This const method thus changes the
  // cache, so two writes of one scene must not overlap.
  serial_datas = nullptr;
  PutField(output, GetSerialDatas());
  Voxel->WriteExternal(output);
  Terrain->WriteExternal(output, client);
  // The client form ends here, so whatever a client needs has to be written above.
  if (client) return;
  PutField(output, Abilities);
  PutField(output, Script);
  PutField(output, Events);
  PutField(output, EnvironmentVars);
}

void SceneData::ReadForm(IO::IInputStream& input, bool client) {
  IO::ReadBody(input, *this);
  // The list from the stream becomes the cache, so GetSerialDatas returns it as it is until the
  // next write.
  GetField(input, serial_datas);
  Voxel->ReadExternal(input);
  Terrain->ReadExternal(input, client);
  // After a client read, the four fields below keep the values they had before.
  if (client) return;
  GetField(input, Abilities);
  GetField(input, Script);
  GetField(input, Events);
  GetField(input, EnvironmentVars);
}

void SceneData::WriteExternal(IO::IOutputStream& output) const {
  WriteForm(output, false);
}
void SceneData::ReadExternal(IO::IInputStream& input) {
  ReadForm(input, false);
}
void SceneData::WriteExternalByClient(IO::IOutputStream& output) const {
  WriteForm(output, true);
}
void SceneData::ReadExternalByClient(IO::IInputStream& input) {
  ReadForm(input, true);
}

Ref<Object> SceneData::CloneObject() const {
  // Copies by writing the scene and reading it back, so the copy holds what the stream carries and
  // does not share its objects with this scene.
  return IO::CloneUtils::CloneThroughStream(ZoneDataFactory::Factory().PersistCodec(), nullptr, *this);
}

const Ref<ArrayList<Ref<ISNData>>>& SceneData::GetSerialDatas() const {
  // Collected once and then reused, so later changes to the scene do not show until a write clears
  // the cache.
  if (!serial_datas) {
    auto found = New<ArrayList<Ref<ISNData>>>();
    // Points to this scene without owning it, so releasing it deletes nothing. It must not be kept
    // beyond this call.
    const Ref<const SceneData> unowned(Ref<void>(), this);
    Reflection::PropertyUtil::CollectFieldTypeValues(unowned, *found);
    serial_datas = std::move(found);
  }
  return serial_datas;
}

Ref<SceneObjectData> SceneData::FindFlag(FlagTest predicate) const {
  Ref<SceneObjectData> found;
  const auto search = [&](const auto& list) {
    if (!list) return false;
    // Null entries are skipped before the predicate sees them, and the test above skips a list
    // that is null.
    const auto at = std::ranges::find_if(*list, [&](const auto& flag) { return flag && predicate(*flag); });
    if (at != list->end()) found = *at;
    return found != nullptr;
  };
  // The first match ends the search, so the order of the lists decides between duplicates: if a
  // region and a unit share a name, the region is returned.
  return search(Regions) || search(Decorations) || search(Points) || search(Units) || search(Items) || search(Areas)
             ? found
             : nullptr;
}

Ref<SceneObjectData> SceneData::GetFlagByName(const Text& name) const {
  // Compares the texts exactly. An unset name equals another unset one, so it finds the first
  // object without a name.
  return FindFlag([&](const SceneObjectData& flag) { return flag.Name == name; });
}

bool SceneData::IsDecorationChanged() const {
  // Compares with no earlier state: it is true as soon as one decoration is Blockable, and false
  // for an empty list. Unlike FindFlag, it needs the list and its entries to be non-null.
  return std::ranges::any_of(*Decorations, [](const auto& decoration) { return decoration->Blockable; });
}

}  // namespace QuarnCore::GameData::Zone::ZoneEditor
