/*
 * Spells types, values and fields as short texts for the listings. ValueText and ObjectText call
 * each other down through lists, maps and objects until plain values are reached, so what they are
 * given must hold no cycle. FieldText puts its line together from TypeText, ValueText, the field's
 * marks and RemarkOn.
 */
#include "reference/value_texts.h"

#include <algorithm>

#include "core/text/text_utils.h"
#include "reflection/access/property_util.h"
#include "reflection/desc_attributes.h"
#include "zone/data/records/field_marks.h"

namespace Reference {

using namespace QuarnCore;

namespace {

// The texts in one line, with commas.
class Listed {
 public:
  void Add(const std::string& text) { text_.append(text_.empty() ? "" : ", ").append(text); }
  std::string Between(std::string_view open, std::string_view close) const {
    return std::string(open).append(text_).append(close);
  }
  bool IsEmpty() const { return text_.empty(); }

 private:
  std::string text_;
};

std::string ObjectText(const Any& object) {
  const Type& type = *object.GetType();
  const auto fields = Reflection::PropertyUtil::GetFields(type, false);
  const auto textIn = [](const FieldInfo& field, const Any& owner) {
    return ValueText(field.GetValue(owner.Address()));
  };
  // A sole field is written without its name and without a comparison, so a default shows too:
  // T(0).
  if (fields.Count() == 1) return TypeText(type) + "(" + textIn(*fields[0], object) + ")";

  // If no new object can be made, there is nothing to compare with, and all fields are written.
  const Any fresh = type.CanCreate() ? type.Create() : Any();
  Listed changed;
  for (const FieldInfo* field : fields) {
    const std::string text = textIn(*field, object);
    // Texts are compared, not values, so lists and nested objects are equal when they read the
    // same. With A = 1 and B = 2 here, and A = 1 and B = 0 in the new object, T(B: 2) comes out.
    if (!fresh || text != textIn(*field, fresh)) changed.Add(std::string(field->Name).append(": ").append(text));
  }
  return TypeText(type) + (changed.IsEmpty() ? "" : changed.Between("(", ")"));
}

}  // namespace

std::string TypeText(const Type& type) {
  if (type.Arguments().empty()) {
    // One more than the namespace's length skips the dot behind it. A type without a namespace
    // keeps its whole name.
    const size_t space = type.Namespace().size();
    return type.FullName().substr(space ? space + 1 : 0);
  }
  Listed arguments;
  for (const Type* argument : type.Arguments()) arguments.Add(TypeText(*argument));
  const std::string_view name = type.Name();
  // An array has its element as argument: rank 1 gives Int32[], rank 2 gives Int32[,].
  if (type.Rank() > 0) return arguments.Between("", "[" + std::string(type.Rank() - 1, ',') + "]");
  // Cuts off what stands from the backtick on. Without one, find gives npos and the name stays
  // whole.
  return std::string(name.substr(0, name.find('`'))) + arguments.Between("[", "]");
}

std::string ValueText(const Any& value) {
  if (!value) return "none";
  const Type& type = *value.GetType();
  if (type.IsString()) return "\"" + CUtils::ReplaceAll(value.ToString(), "\n", "\\n") + "\"";
  // Lists and maps are tested before the kind, or one that is a class would be written field by
  // field.
  if (const ListOps* list = type.List()) {
    Listed items;
    for (int32_t i = 0; i < list->count(value.Address()); ++i) items.Add(ValueText(list->get(value.Address(), i)));
    return items.Between("[", "]");
  }
  if (const MapOps* map = type.Map()) {
    Listed entries;
    map->ForEach(value.Address(), [&](const Any& key, const Any& entry) {
      entries.Add(ValueText(key).append(": ").append(ValueText(entry)));
    });
    return entries.Between("{", "}");
  }
  return type.Kind() == TypeKind::Class || !type.OwnFields().empty() ? ObjectText(value) : value.ToString();
}

std::string RemarkOn(std::string_view name) {
  constexpr std::string_view kRepeatCount = "with a delay it runs once more";
  constexpr std::pair<std::string_view, std::string_view> kRemarks[] = {
      {"BattleUtil.GetAllUnits", "the templates of force 1, by the IDs of its units"},
      {"DecorationData.Blockable",
       "a `STRIP` along an axis stops nobody. Paths know neither gates nor portals: who is sent across a river whose "
       "nearer ford has a closed gate waits before it"},
      {"GameFramework.TimeManager.SetCountDown",
       "each second the last function gets the countdown's ID and the seconds that are left, rounded down"},
      {"SelectorEvent", "lists the children that it has stopped, too"},
      {"TimeTask.RepeatCount", kRepeatCount},
      {"UnitInfo.IsMoveable",
       "without it blows don't throw the unit, but it walks. A tower is a `TYPE_BUILDING`, or has `MoveSpeedSEC` 0"},
      {"ValuedTimeTask.RepeatCount", kRepeatCount},
  };
  // Names are matched whole. A renamed member loses its remark without a message, since a miss
  // gives an empty text.
  const auto* remark = std::ranges::find(kRemarks, name, &std::pair<std::string_view, std::string_view>::first);
  return remark == std::end(kRemarks) ? "" : " -- " + std::string(remark->second);
}

std::string FieldText(std::string_view name, const FieldInfo& field, const Any& owner) {
  std::string text = "- " + std::string(name) + ": " + TypeText(field.FieldType());
  if (owner) text += " = " + ValueText(field.GetValue(owner.Address()));
  if (const auto* label = field.Get<DescAttribute>()) text += FormatText("; {0}", label->Desc);
  if (field.Get<GameData::Zone::OnlyKeptAttribute>()) text += " (only kept)";
  // Looked up under the class that declares the field, so an inherited field brings the remark of
  // its base.
  return text + RemarkOn(std::string(field.DeclaringType->Name()) + "." + std::string(name));
}

std::string EnumValuesText(const Type& type) {
  std::string text;
  for (const EnumValueInfo& value : type.EnumValues()) {
    text += "- " + std::string(value.Name) + " = " + std::to_string(value.Value) + "\n";
  }
  return text;
}

}  // namespace Reference
