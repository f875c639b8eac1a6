/*
 * Builds readable texts about types and objects for diagnostics. GetObjectFieldsInfo first gathers
 * a row for each field that has a value, then sorts the rows and measures them, and only then
 * writes, because the column widths depend on all rows.
 */
#include "reflection/text/reports.h"

#include <algorithm>
#include <vector>

#include "core/text/compare.h"
#include "core/text/text_utils.h"
#include "core/text/utf16.h"
#include "reflection/access/instance_fields.h"
#include "reflection/access/reflection_ext.h"
#include "reflection/desc_attributes.h"

namespace QuarnCore {
namespace {

// The description only refers to the text of the field's attribute, while name and value are
// copies.
struct Row {
  std::string name;
  std::string value;
  std::string_view desc;
};

std::string ValueText(const FieldInfo& field, const Any& value) {
  // Tested first, so that the value of a marked field is never turned into text.
  if (field.Get<Mark::SecretType>()) return "***";
  const Type& type = *value.GetType();
  // Containers show their type, not their elements.
  return type.List() || type.Map() ? ReflectionExt::ToTypeDefineFullName(type) : value.ToString();
}

int32_t ColumnWidth(const std::vector<Row>& rows, std::string Row::*column) {
  size_t width = 0;
  for (const Row& row : rows) {
    width = std::max(width, Utf16::Length(row.*column));
  }
  // Rounds up to a multiple of 8: a longest text of 5 gives 8, one of 9 gives 16, and no rows give
  // 0.
  return static_cast<int32_t>((width + 7) / 8 * 8);
}

}  // namespace

std::string Printer::ToVisibleName(const Type& type) {
  std::string name = ReflectionExt::ToTypeDefineName(type);
  std::string_view full = type.DefinitionName();
  size_t nested = full.rfind('+');
  if (nested == std::string_view::npos) {
    return name;
  }
  std::string_view outer = full.substr(0, nested);
  // For "Game.Outer`1+Inner" this leaves "Outer`1", and the cut at the backtick then gives
  // "Outer". Without a namespace nothing is found, and npos + 1 wraps to 0, which removes nothing.
  outer.remove_prefix(outer.find_last_of(".+") + 1);
  return std::string(outer.substr(0, outer.find('`'))) + "." + name;
}

std::string CUtils::GetObjectFieldsInfo(const Any& t) {
  if (t.IsNull()) return {};
  std::vector<Row> rows;
  for (const FieldInfo& field : Reflection::InstanceFieldsOf(*t.GetType())) {
    const Any value = field.GetValue(t.Address());
    if (!value.IsNull()) {
      const auto* desc = field.Get<Reflection::DescAttribute>();
      rows.push_back({std::string(field.Name), ValueText(field, value), desc ? desc->Desc : std::string_view()});
    }
  }
  // Stable, so fields of equal name keep the order in which they were gathered.
  std::stable_sort(rows.begin(), rows.end(), [](const Row& a, const Row& b) { return TextLess()(a.name, b.name); });
  int32_t name_width = ColumnWidth(rows, &Row::name);
  int32_t value_width = ColumnWidth(rows, &Row::value);
  std::string table;
  for (const Row& row : rows) {
    if (!table.empty()) {
      table += '\n';
    }
    table += FillPlaceHolder(row.name, name_width, ' ', 0) + FillPlaceHolder(row.value, value_width, ' ', 0);
    table += row.desc;
  }
  return table;
}

}  // namespace QuarnCore
