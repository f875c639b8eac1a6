/*
 * Turns a CSV text into rows of cells in one pass over its characters and answers lookups with
 * bounds checks. LoadFromText replaces the former content; the other methods rely on
 * GetColumnCount, whose -1 for a bad row makes them stop before they touch Cells.
 */
#include "data/tables/csv_table.h"

#include <algorithm>

#include "core/text/text_utils.h"

namespace QuarnCore::XCSV {

void CsvTable::LoadFromText(std::string_view csv_text) {
  Cells.Clear();
  MaxColumn = 0;
  bool quoted = false;
  for (const std::string_view line : CUtils::Split(csv_text, '\n')) {
    // A row starts with one cell, so there is a last cell to append to, and an empty line counts
    // one column.
    ArrayList<std::string> row{""};
    for (const char letter : line) {
      if (letter == '"') {
        quoted = !quoted;
      } else if (letter == ',' && !quoted) {
        row.Add("");
      } else {
        row.end()[-1] += letter;
      }
    }
    for (std::string& cell : row) cell = std::string(CUtils::Trim(cell));
    MaxColumn = std::max(MaxColumn, row.Count());
    Cells.Add(std::move(row));
  }
  MaxRow = Cells.Count();
}

int32_t CsvTable::GetColumnCount(int32_t row) const {
  return row >= 0 && row < Cells.Count() ? Cells[row].Count() : -1;
}

Text CsvTable::GetCell(int32_t column, int32_t row) const {
  return column >= 0 && column < GetColumnCount(row) ? Text(Cells[row][column]) : std::nullopt;
}

bool CsvTable::IsEmptyRow(int32_t row) const {
  return GetColumnCount(row) < 0 ||
         std::ranges::all_of(Cells[row], [](const std::string& cell) { return cell.empty(); });
}

}  // namespace QuarnCore::XCSV
