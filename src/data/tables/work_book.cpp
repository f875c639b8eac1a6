/*
 * Builds a workbook from a parsed XML document by walking three levels: sheets, their rows, and
 * their cells. Each level passes through ElementsOf, which rejects stray nodes; a failure throws,
 * so no half-filled book is returned.
 */
#include "data/tables/work_book.h"

#include <pugixml.hpp>

#include "core/text/strict_numbers.h"
#include "data/xml/limits.h"
#include "data/xml/xml_nodes.h"

namespace QuarnCore::XCSV {

namespace {

auto ElementsOf(const pugi::xml_node& parent) {
  for (const pugi::xml_node& child : parent) {
    if (child.type() != pugi::node_element)
      throw Xml::XmlError("Only elements may stand in " + std::string(parent.name()));
  }
  return parent.children();
}

int32_t IndexOf(const pugi::xml_node& element, const char* attribute) {
  // pugixml gives an empty text for a missing attribute, so that case reaches the number parser
  // too.
  return ParseNumber<int32_t>(element.attribute(attribute).value());
}

Row LoadRow(Sheet& sheet, const pugi::xml_node& element) {
  Row row{&sheet, IndexOf(element, "r"), {}};
  for (const pugi::xml_node& cell : ElementsOf(element))
    row.Cells.Add({&sheet, IndexOf(cell, "r"), IndexOf(cell, "c"), Xml::XmlUtil::GetXmlNodeText(cell)});
  return row;
}

}  // namespace

Ref<WorkBook> WorkBook::LoadFromXML(const pugi::xml_document& doc) {
  auto book = New<WorkBook>();
  book->Name = doc.document_element().attribute("name").value();
  for (const pugi::xml_node& element : ElementsOf(doc.document_element())) {
    // The sheet exists before its rows because they and their cells keep its address; moving the
    // Ref into the book later leaves the object in place.
    auto sheet = New<Sheet>(Sheet{book.get(), element.attribute("name").value(), {}});
    for (const pugi::xml_node& row : ElementsOf(element)) sheet->Rows.Add(LoadRow(*sheet, row));
    book->Sheets.Add(std::move(sheet));
  }
  return book;
}

}  // namespace QuarnCore::XCSV
