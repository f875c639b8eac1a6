#pragma once

#include <string>
#include <string_view>

#include "core/collections/array_list.h"

namespace QuarnCore::XCSV {

// A CSV text as a grid of trimmed cells. Commas between double quotes belong to the cell, and a quote has no escape. A
// line feed ends the row, also between quotes; what follows the last one is a row too.
class CsvTable {
 public:
  ArrayList<ArrayList<std::string>> Cells;  // by row
  int32_t MaxRow = 0;
  int32_t MaxColumn = 0;  // of the longest row

  void LoadFromText(std::string_view csv_text);

  // None outside the table, and behind the end of a short row.
  Text GetCell(int32_t column, int32_t row) const;
  // -1 outside the table.
  int32_t GetColumnCount(int32_t row) const;
  // Also true outside the table.
  bool IsEmptyRow(int32_t row) const;
};

}  // namespace QuarnCore::XCSV
