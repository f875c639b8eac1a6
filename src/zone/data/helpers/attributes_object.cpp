/*
 * Turns lines of text into named values through SetAttribute, the one place that adds to the map,
 * and tells plain values from those that could lead to an object.
 */
#include "zone/data/helpers/attributes_object.h"

#include <algorithm>

#include "core/text/text_utils.h"
#include "reflection/type.h"

namespace QuarnCore::Game3D::Helper {

void DropObject(Any& value) {
  if (!value) return;
  const auto holdsNoObject = [](const Type* element) { return element->IsValueType() || element->IsString(); };
  const Type& type = *value.GetType();
  // all_of is true for a type without arguments, so a plain data value stays, while a list of
  // units becomes none.
  if (!type.IsData() || !std::ranges::all_of(type.Arguments(), holdsNoObject)) value = nullptr;
}

void AttributesObject::SetAttribute(const Text& key, Any value) {
  if (!key) throw ArgumentNullError("key");
  mAttributes.Put(*key, std::move(value));
}

void AttributesObject::BindAttributes(const Ref<Array<Text>>& attrs) {
  if (!attrs) return;
  for (const Text& attribute : *attrs) {
    if (!attribute) continue;
    const std::string_view text = *attribute;
    const size_t split = text.find('=');
    // Only the first '=' splits: "a = b = c" gives the key "a" and the text "b = c".
    SetAttribute(Text(CUtils::Trim(text.substr(0, split))),
                 split == std::string_view::npos ? Any() : Any(CUtils::Trim(text.substr(split + 1))));
  }
}

}  // namespace QuarnCore::Game3D::Helper
