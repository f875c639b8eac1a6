/*
 * Builds one long text that documents the data types of the zone: a fixed opening, then a section
 * for each type of ZoneDataTypes(). ZoneDataReference walks that list once and puts a group
 * heading before the type at which the next group begins, so kGroups has to follow the order of
 * the list. FieldTexts compares a fresh sample of a type with one of its base to leave out
 * inherited fields that begin with the same value, and asks XmlName whether a field has a name in
 * XML at all.
 */
#include <algorithm>

#include "io/registry/type_codec.h"
#include "reference/references.h"
#include "reference/value_texts.h"
#include "reference/wire_digest.h"
#include "reflection/access/property_util.h"
#include "reflection/xml_serializable.h"
#include "zone/data/editor/editor_to_scene.h"
#include "zone/data/messages/actions/move_actions.h"
#include "zone/data/messages/chat.h"
#include "zone/data/messages/events/buff_events.h"
#include "zone/data/room/room_message.h"
#include "zone/data/scene/scene_abilities.h"
#include "zone/data/settings/config.h"
#include "zone/data/shapes/zone_shapes.h"
#include "zone/data/templates/aura_template.h"

namespace Reference {

using namespace QuarnCore;
using Reflection::PropertyUtil;

namespace {

constexpr const char* kDataOpening = R"(# Data and messages of the zone

What templates, scenes and messages hold. Below the name of a class stand its id, its base and a digest of the
bytes in which it travels; then its own fields with their defaults, and inherited ones that begin with another
value. An abstract class shows the defaults of the first class that stands for it. In XML a field is an element with
the name that stands here. What is "only kept" has no effect: it is stored and sent, for a game's own code.

A variable of a scene, in its `EnvironmentVars`, may hold an array. Events read this one as `Waves[0]` and `Waves[1]`:

```xml
<element type="QuarnCore.GameData.Zone.ZoneEditor.ZoneVar"><Key>Waves</Key>
  <Value type="QuarnCore.EventTrigger.Data.IntegerValue[]" rank="1" length="2">
    <element type="QuarnCore.EventTrigger.Data.IntegerValue+VALUE"><Value>3</Value></element>
    <element type="QuarnCore.EventTrigger.Data.IntegerValue+VALUE"><Value>5</Value></element>
  </Value>
</element>
```
)";

// Each group reaches from its first type to that of the next, in the order in which the module lists its types.
struct Group {
  // Holds the function and not its result, so filling the table at program start asks for no type
  // record; ZoneDataReference calls it when it compares.
  const Type& (*first)();
  const char* heading;
};
// If the first type of an entry is not in the list, or comes before that of an earlier entry, its
// heading is not written, and neither are the ones after it.
const Group kGroups[] = {
    {&TypeOf<GameData::ICommonConfig>, "What a game adds to the data"},
    {&TypeOf<GameData::Zone::Config>, "Settings"},
    {&TypeOf<GameData::Zone::AttackProp::HitMoveType>, "Parts of templates"},
    {&TypeOf<GameData::Zone::AuraTemplate>, "Templates"},
    {&TypeOf<GameData::Zone::ZoneEditor::AbilityData>, "Scenes"},
    {&TypeOf<GameData::Data::UnitActionStatus>, "States and shapes"},
    {&TypeOf<GameData::Zone::ChatMessageType>, "Messages"},
    {&TypeOf<GameData::Zone::ClientStruct::UnitAuraStatus>, "Messages that keep clients in step"},
    {&TypeOf<GameData::Zone::SyncMode>, "Actions of players"},
    {&TypeOf<GameData::Zone::UnitLaunchBuffEvent>, "Events"},
    {&TypeOf<GameData::Zone::ZoneEditor::EditorToScene::MsgInitPlugin>, "Messages of the scene editor"},
    {&TypeOf<Game3D::ZoneServer::NumberedMessage>, "Messages about rooms"},
};

std::string HeadText(const Type& type) {
  if (type.IsEnum()) return "enumeration of " + std::to_string(8 * type.EnumBytes()) + " bits";
  std::string text;
  // A route of 0 counts as no id, and the part is left out.
  if (const int32_t id = IO::TypeCodec::GetAttributeRoute(type)) text += "id 0x" + IO::TypeCodec::IdText(id) + ", ";
  text += type.BaseType() ? "base " + TypeText(*type.BaseType()) : "structure";
  if (const std::string digest = WireDigest(type); !digest.empty()) text += ", bytes " + digest;
  return text;
}

// How XML names the field: a private one is reached through a property, or not at all.
std::string XmlName(const Type& type, const FieldInfo& field) {
  // Matches by address, so a field counts only if the list holds this very record.
  const auto isField = [&](const FieldInfo* shown) { return shown == &field; };
  if (std::ranges::any_of(PropertyUtil::GetFields(type, false), isField)) return std::string(field.Name);
  const PropertyInfo* property = PropertyUtil::GetProperty(type, field.Name);
  // A property without the mark gives an empty name, which makes FieldTexts drop the field.
  const bool isStored = property && PropertyUtil::GetAttribute<Xml::XmlSerializableAttribute>(*property);
  return isStored ? "property." + std::string(field.Name) : "";
}

std::string FieldTexts(const Type& type) {
  const Any sample = NewSample(type);
  // Left empty for a type without a base; it is read only for inherited fields, which such a type
  // does not have.
  const Any base = type.BaseType() ? NewSample(*type.BaseType()) : Any();
  std::string text;
  for (const FieldInfo* field : InstanceFields(type)) {
    const std::string name = XmlName(type, *field);
    if (name.empty()) continue;
    const std::string value = sample ? ValueText(field->GetValue(sample.Address())) : "";
    // With 5 in the base and 5 here an inherited field is skipped, with 7 here it gets a line. The
    // type's own fields pass without a comparison.
    if (field->DeclaringType != &type && value == ValueText(field->GetValue(base.Address()))) continue;
    text += FieldText(name, *field, sample) + "\n";
  }
  return text;
}

}  // namespace

std::string ZoneDataReference() {
  std::string text = kDataOpening;
  const Group* next = std::begin(kGroups);
  for (const Type* type : ZoneDataTypes()) {
    // The test for the end comes first, because after the last heading next points past the table.
    // The increment returns the current heading and then moves on, so each one is written at most
    // once.
    if (next != std::end(kGroups) && type == &next->first()) text += std::string("\n## ") + next++->heading + "\n";
    text += "\n### " + type->FullName() + "\n" + HeadText(*type) + "\n" + FieldTexts(*type);
    text += EnumValuesText(*type);
  }
  return text;
}

}  // namespace Reference
