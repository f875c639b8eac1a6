/*
 * Stores templates in one map per kind and indexes the numbered records found inside them. AnyMap
 * is the single place that lists the maps; adding, looking up and collecting all pass a visitor
 * through it. The serial number indexes are separate from those maps: adding a template does not
 * touch them, so Rehash or RehashAll has to run before FindSnData can find its records.
 */
#include "zone/data/templates/template_manager.h"

#include "core/algorithms/sort.h"
#include "core/text/text_arg.h"
#include "reflection/access/property_util.h"
#include "zone/data/factory/zone_data_factory.h"

namespace QuarnCore::GameData::Zone {

namespace {

template <class Map>
using KindOfMap = typename std::remove_cvref_t<Map>::ValueType::element_type;

ArrayList<Ref<ISNData>> NumberedRecordsOf(const Any& data) {
  ArrayList<Ref<ISNData>> records;
  Reflection::PropertyUtil::CollectFieldTypeValues(data, records);
  return records;
}

std::string NumberInUse(const ISNData& record) {
  return FormatText("SerialNumber {0} already in use ! {1}", record.SerialNumber(), record);
}

}  // namespace

ZoneDataFactory& TemplateManager::DataFactory() {
  return ZoneDataFactory::Factory();
}

TemplateManager::TemplateManager() : ExtConfig(DataFactory().CreateCommonCFG()) {}

TemplateManager::~TemplateManager() = default;

// Rebuilds the action index from the new definition. The value itself must be set; only its
// ActionMap may be null, which leaves the index empty.
void TemplateManager::SetUnitActionDefinition(Ref<UnitActionDefinitionMap> value) {
  mUnitActionDefinition = std::move(value);
  mUnitActionMap.Clear();
  if (!mUnitActionDefinition->ActionMap) return;
  for (const auto& action : *mUnitActionDefinition->ActionMap) {
    if (action) mUnitActionMap.Put(action->Action, action);
  }
}

// ---- Templates ----

template <class Self, class Visit>
bool TemplateManager::AnyMap(Self& self, const Visit& visit) {
  // A visitor that returns true ends the walk, one that returns false sees all seven maps. A map
  // for a new kind must be added to this chain.
  return visit(self.mUnits) || visit(self.mSkills) || visit(self.mSpells) || visit(self.mBuffs) || visit(self.mAuras) ||
         visit(self.mItems) || visit(self.mUnitEvents);
}

void TemplateManager::AddTemplateData(const Ref<ITemplateData>& info) {
  AnyMap(*this, [&](auto& map) {
    const auto ofKind = As<KindOfMap<decltype(map)>>(info);
    // A template that fits none of the kinds is dropped without notice.
    if (ofKind) map.Add(info->TemplateID(), ofKind);
    return ofKind != nullptr;
  });
}

bool TemplateManager::IsTemplateLoaded(const Type& type, int32_t templateID, Ref<ITemplateData>& found) const {
  found = nullptr;
  AnyMap(*this, [&](const auto& map) {
    if (!TypeOf<KindOfMap<decltype(map)>>().Accepts(type)) return false;
    found = map.Get(templateID);
    // Stops at the map of the fitting kind even if the id is not in it, as another kind may use
    // the same id for something else.
    return true;
  });
  return found != nullptr;
}

void TemplateManager::GetAllTemplates(ArrayList<Ref<ITemplateData>>& list, bool sort) const {
  AnyMap(*this, [&](const auto& map) {
    list.AddRange(map.Values());
    return false;
  });
  // Appends to the caller's list but sorts all of it, including entries that were there before.
  if (sort) StableSort(list, TemplateDataComparer());
}

ArrayList<Ref<ITemplateData>> TemplateManager::AllTemplates(bool sort) const {
  ArrayList<Ref<ITemplateData>> all;
  GetAllTemplates(all, sort);
  return all;
}

// ---- Serial numbers ----

Ref<ISNData> TemplateManager::FindSnData(const Type& type, uint32_t sn) const {
  // Records are filed under their exact runtime type, so asking with a base type does not find a
  // derived record.
  const SnMap* records = mTemplatesDataSnMap.Find(&type);
  return records ? records->Get(sn) : nullptr;
}

void TemplateManager::ClearSnData() {
  mTemplatesDataSnMap.Clear();
  mSceneDataSnMap.Clear();
}

int32_t TemplateManager::Rehash(const Any& data, bool error) {
  int32_t added = 0;
  for (const auto& record : NumberedRecordsOf(data)) {
    const Type* type = &record->RuntimeType();
    // Leaves an existing map for the type as it is, so repeated calls add up. Number 5 may occur
    // once in each type.
    mTemplatesDataSnMap.TryAdd(type, {});
    if (mTemplatesDataSnMap.At(type).TryAdd(record->SerialNumber(), record)) {
      ++added;
    } else if (error) {
      // Records added before the duplicate stay in the index. Without error, the first holder of a
      // number keeps it and later ones are not counted.
      throw Exception(NumberInUse(*record));
    }
  }
  return added;
}

int32_t TemplateManager::RehashAll(bool error) {
  mTemplatesDataSnMap.Clear();
  return Rehash(New<ArrayList<Ref<ITemplateData>>>(AllTemplates(false)), error);
}

int32_t TemplateManager::RehashScene(const Any& scene) {
  mSceneDataSnMap.Clear();
  for (const auto& record : NumberedRecordsOf(scene)) {
    // Unlike the template index, a scene has one map for all types, so two records of different
    // types may not share a number here.
    if (mSceneDataSnMap.TryAdd(record->SerialNumber(), record)) continue;
    Ref<ITemplateData> whole;
    throw Exception(NumberInUse(*record) + " @ " +
                    (scene.TryGet(whole) ? whole->ToString() : scene.GetType()->FullName()));
  }
  return mSceneDataSnMap.Count();
}

}  // namespace QuarnCore::GameData::Zone
