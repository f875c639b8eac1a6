#pragma once

#include <string>

#include "core/collections/array_list.h"

namespace pugi {
class xml_document;
}

// A spreadsheet that was saved as XML.
namespace QuarnCore::XCSV {

struct Sheet;
struct WorkBook;

// The indexes are those of the file, unchecked. Owners outlive their parts.
struct Cell {
  Sheet* OwnSheet;
  int32_t RowIndex;
  int32_t ColumnIndex;
  std::string Text;

  std::string ToString() const { return Text; }
};

struct Row {
  Sheet* OwnSheet;
  int32_t RowIndex;
  ArrayList<Cell> Cells;
};

struct Sheet {
  WorkBook* OwnWorkBook;
  std::string Name;
  ArrayList<Row> Rows;
};

struct WorkBook {
  ArrayList<Ref<Sheet>> Sheets;
  std::string Name;

  // <book name=""><sheet name=""><row r="0"><cell r="0" c="0">text</cell></row></sheet></book>, whatever the elements
  // are called. Anything but elements above the cells, and an index that is no number, fail.
  static Ref<WorkBook> LoadFromXML(const pugi::xml_document& doc);
};

}  // namespace QuarnCore::XCSV
