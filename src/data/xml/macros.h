#pragma once

#include <functional>
#include <string>
#include <vector>

#include "data/xml/walk.h"
#include "data/xml/xml_util.h"

namespace QuarnCore::Xml {

// What macros may add to a document: a few lines can ask for more than any memory holds.
class MacroRoom {
 public:
  // False when there is not that much left; nothing is granted from then on.
  bool Take(int64_t size) { return left_ >= 0 && (left_ -= size) >= 0; }
  bool IsUsedUp() const { return left_ < 0; }

 private:
  int64_t left_ = int64_t{1} << 24;  // bytes of text, and some for each node
};

void ApplyDefines(pugi::xml_document& doc, MacroRoom& room);
void ApplyParameters(pugi::xml_node function, const pugi::xml_node& invoker, MacroRoom& room);
// Appends copies of what `from` holds to the parent, which lies `depth` deep. Null when there is no room for them, else
// the first copy, or the parent when there was nothing to copy.
pugi::xml_node AppendContent(pugi::xml_node parent, int32_t depth, const pugi::xml_node& from, MacroRoom& room);

// Puts included documents in their places, files inside files.
class Includer {
 public:
  // The document for an element and the name of its file, or null for an element that is to stay.
  using Load = std::function<XmlDocument(const pugi::xml_node& include, std::string& file)>;

  explicit Includer(MacroRoom& room) : room_(room) {}

  void Run(pugi::xml_document& doc, const Load& load) { Walk(doc.document_element(), 1, load); }

  // Whether the current element already comes from that file.
  bool IsInside(const std::string& file) const;
  // The files around the current element.
  std::vector<std::string> Files;

 private:
  void Walk(pugi::xml_node parent, int32_t depth, const Load& load);

  MacroRoom& room_;
  int32_t levels_ = 0;  // of elements and of the files around them
};

}  // namespace QuarnCore::Xml
