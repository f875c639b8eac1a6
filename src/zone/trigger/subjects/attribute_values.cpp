/*
 * Adds one pair of nodes per result type, for attributes of the zone and of a unit, and one node
 * for the integers that the arguments of an event carry. The pairs share ReadAttribute, which
 * fetches a text and parses it into the result type of the family.
 */
#include "zone/trigger/bases/catalogue.h"

// The free attributes of the zone, of a unit and of a firing. Whatever is missing or malformed gives the empty result.
namespace QuarnCore::GameData::EventTrigger {
namespace {

// Designers' attributes are texts.
template <class T>
T ReadAttribute(const IZoneAttributes& owner, const Text& key) {
  // A key that is null gives a null text without asking the owner.
  const SharedText text = key ? ExactValue<SharedText>(owner.GetAttribute(key)) : nullptr;
  if constexpr (std::is_same_v<T, SharedText>) {
    return text;
  } else {
    // The text "12" becomes the number 12 for the integer family, while the text family returns
    // "12" unparsed.
    return ParseValue<T>(text);
  }
}

template <class Family>
void AddAttributesOf(Catalogue& nodes, std::string_view kind, std::string_view unitCategory) {
  using Result = typename Family::Result;
  const auto aKey = Plain<Text>("Key", "键值");
  // HasZone is asked first because Zone() raises an error under an executor that is not a zone's.
  // There the node gives the empty result instead.
  nodes.Nested<Family>({FormatText("Zone{0}Attribute", kind), "场景用户自定义属性", "场景", "场景键值[{Key}]"}, aKey)
      .Gives(
          [](auto& scope, auto& key) { return scope.HasZone() ? ReadAttribute<Result>(scope.Zone(), key) : Result(); });
  nodes
      .Nested<Family>(
          {FormatText("Unit{0}Attribute", kind), "单位用户自定义属性", unitCategory, "单位({Unit})键值[{Key}]"}, Unit(),
          aKey)
      .Gives([](auto&, auto& unit, auto& key) { return ReadAttribute<Result>(*unit, key); });
}

}  // namespace

void AddAttributeValues(Catalogue& nodes) {
  AddAttributesOf<ZoneBooleanValue>(nodes, "Boolean", "单位");
  AddAttributesOf<ZoneIntegerValue>(nodes, "Integer", "单位 - 属性");
  AddAttributesOf<ZoneRealValue>(nodes, "Real", "单位");
  AddAttributesOf<ZoneStringValue>(nodes, "Text", "单位");
  // This one bypasses ReadAttribute: the value has to be an int32_t already, and no text is
  // parsed.
  nodes
      .Nested<ZoneIntegerValue>({"AttributesIntegerAttribute", "自定义变量", "功能", "自定义变量[{Key}]"},
                                Plain<SharedText>("Key", "键值"))
      .Gives([](auto& scope, auto& key) { return ExactValue<int32_t>(scope.args.GetAttribute(key)); });
}

}  // namespace QuarnCore::GameData::EventTrigger
