/*
 * Turns CSV text into objects by reflection. LoadObjects matches the header of each column to a
 * field, creates one object per data row and hands it with its key to the callback, which collects
 * a list or a map. Cells pass through TextStreamToAny, which sends list types on to be split and
 * leaves plain values to the Parser. An object inside a list cell is filled by position, not by
 * name.
 */
#include "data/tables/csv_parser.h"

#include "core/log/logger.h"
#include "data/tables/csv_table.h"
#include "reflection/access/instance_fields.h"
#include "reflection/access/reflection_util.h"
#include "reflection/text/parser.h"

namespace QuarnCore::XCSV {

using Reflection::ReflectionUtil;

void CsvParser::LoadObjects(std::string_view csv_text, const Type& type, const Text& keyName, const Layout& layout,
                            FunctionRef<void(const Any& key, const Any& object)> add) {
  HashMap<std::string_view, const FieldInfo*> fieldsByName;
  // The keys only view the names in the field records, which must outlive this map. Of two fields
  // with one name the first is kept.
  for (const FieldInfo& field : Reflection::InstanceFieldsOf(type)) fieldsByName.TryAdd(field.Name, &field);
  // Tested before loading because columns without a matching field are passed over silently, and a
  // misspelled key would leave all rows without one.
  if (keyName && !fieldsByName.ContainsKey(*keyName))
    throw ArgumentError(FormatText("keyName[{0}] not found !", keyName));

  CsvTable table;
  table.LoadFromText(csv_text);
  for (int32_t row = 0; row < table.MaxRow; ++row) {
    // Rows above the header are skipped too: with headerRow 1, data starts at row 2.
    if (row <= layout.headerRow || table.IsEmptyRow(row)) continue;
    const Any object = ReflectionUtil::CreateInstance(type);
    Any key;
    for (int32_t column = std::max(layout.firstColumn, 0); column < table.GetColumnCount(row); ++column) {
      const Text header = table.GetCell(column, layout.headerRow);
      // Thrown outside the try below, so it ends the load instead of being logged like a bad cell.
      if (!header) throw ArgumentNullError(FormatText("Column {0} has no header", column));
      const FieldInfo* field = fieldsByName.Get(*header);
      if (!field) continue;
      try {
        const Any value =
            TextStreamToAny(table.Cells[row][column], field->FieldType(), layout.valueSplit, layout.objectSplit);
        // An empty result leaves the field as CreateInstance made it.
        if (value) field->SetValue(object.Address(), value);
        // Without a keyName this is never true, since the header is present here. If the cell
        // can't be read or stored, the key stays empty.
        if (header == keyName) key = value;
      } catch (const std::exception& error) {
        Log::LoggerFactory::GetLogger("CsvParser")->Error(error.what(), error);
      }
    }
    // The row is handed over even if some of its cells failed, with those fields unset.
    add(key, object);
  }
}

Any CsvParser::TextStreamToAny(std::string_view ftext, const Type& type, char f_split, char o_split) {
  if (type.List()) return TextStreamToList(ftext, type, f_split, o_split);
  return type.Map() ? Any() : Parser::StringToObject(Text(ftext), type);
}

Any CsvParser::TextStreamToList(std::string_view text, const Type& type, char f_split, char o_split) {
  const ListOps* ops = type.List();
  if (!ops) return {};
  // With '|' for values and ';' for objects, "1|2|3" gives three numbers, and "1,a;2,b" gives two
  // objects of two fields each.
  const auto parts = CUtils::Split(text, IsTypePrimitive(ops->element()) ? f_split : o_split);
  const auto count = static_cast<int32_t>(parts.size());
  Any list = ops->create(count);
  for (int32_t i = 0; i < count; ++i) {
    const Any element = TextStreamToObject(parts[i], ops->element(), ',');
    // A growing list takes each element, even an empty one, so positions are kept. A fixed array
    // already has its length, and an empty element leaves its place as created.
    if (ops->grows()) {
      ops->add(list.Address(), element);
    } else if (element) {
      ops->set(list.Address(), i, element);
    }
  }
  return list;
}

Any CsvParser::TextStreamToObject(std::string_view text, const Type& type, char f_split) {
  if (IsTypePrimitive(type)) return Parser::StringToObject(Text(text), type);
  if (type.IsValueType()) return {};
  Any object = ReflectionUtil::CreateInstance(type);
  const Reflection::InstanceFieldsOf fields(type);
  const auto parts = CUtils::Split(text, f_split);
  // The loop below takes one part for each field without looking for the end, so there must be
  // enough. For three fields "4,5" is refused, while in "4,5,6,7" the last part is ignored.
  if (std::ssize(parts) < std::ranges::distance(fields))
    throw FormatError(FormatText("Too few fields for {0} : {1}", type.FullName(), text));
  auto part = parts.begin();
  for (const FieldInfo& field : fields) {
    const Any value = Parser::StringToObject(Text(*part++), field.FieldType());
    if (value) field.SetValue(object.Address(), value);
  }
  return object;
}

}  // namespace QuarnCore::XCSV
