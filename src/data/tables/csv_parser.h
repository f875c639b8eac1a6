#pragma once

#include "core/collections/array_list.h"
#include "core/collections/hash_map.h"
#include "core/function_ref.h"
#include "reflection/type.h"

namespace QuarnCore::XCSV {

// Objects from a CSV text, one for each row that is not blank below the header row `row_index`. From `column_index` on,
// a column fills the field that its header names. Inside a cell `f_split` parts plain values and `o_split` objects,
// whose fields are parted by commas.
//
// A cell that can't be read is logged on the logger "CsvParser" and skipped. One without a header fails the load.
struct CsvParser {
  template <class T>
  static ArrayList<Ref<T>> LoadCSVObjectList(std::string_view csv_text, int32_t row_index, int32_t column_index,
                                             char f_split, char o_split) {
    ArrayList<Ref<T>> list;
    LoadObjects(csv_text, TypeOf<T>(), std::nullopt, {row_index, column_index, f_split, o_split},
                [&](const Any&, const Any& object) { list.Add(object.As<Ref<T>>()); });
    return list;
  }
  // By the field `keyName`, which must exist. A row without a key is dropped; a repeated key fails the load.
  template <class K, class T>
  static HashMap<K, Ref<T>> LoadCSVObjectMap(std::string_view csv_text, const std::string& keyName, int32_t row_index,
                                             int32_t column_index, char f_split, char o_split) {
    HashMap<K, Ref<T>> map;
    LoadObjects(csv_text, TypeOf<T>(), keyName, {row_index, column_index, f_split, o_split},
                [&](const Any& key, const Any& object) {
                  if (key) map.Add(key.As<K>(), object.As<Ref<T>>());
                });
    return map;
  }

  // These give none for a type that they don't read, such as a map.
  static Any TextStreamToAny(std::string_view ftext, const Type& type, char f_split, char o_split);
  static Any TextStreamToList(std::string_view text, const Type& type, char f_split, char o_split);
  // A plain value, or an object with a part for each of its fields.
  static Any TextStreamToObject(std::string_view text, const Type& type, char f_split);
  static bool IsTypePrimitive(const Type& type) { return type.IsPrimitive() || type.IsEnum() || type.IsString(); }

 private:
  struct Layout {
    int32_t headerRow;
    int32_t firstColumn;
    char valueSplit;
    char objectSplit;
  };
  static void LoadObjects(std::string_view csv_text, const Type& type, const Text& keyName, const Layout& layout,
                          FunctionRef<void(const Any& key, const Any& object)> add);
};

}  // namespace QuarnCore::XCSV
