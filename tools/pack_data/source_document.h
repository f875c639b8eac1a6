#pragma once

#include <pugixml.hpp>
#include <string>
#include <unordered_map>
#include <vector>

#include "data/xml/xml_util.h"
#include "tools/pack_data/mistakes.h"

// An XML source with its macros and includes worked out, which still knows where each element was written.
class SourceDocument {
 public:
  // An error for a file that is no XML. Files that it includes may be: their elements stay.
  explicit SourceDocument(const std::string& file);

  pugi::xml_node Root() const { return document_->document_element(); }
  // With all that it includes.
  const std::vector<std::string>& Files() const { return files_; }
  // "file:line"
  std::string PlaceOf(const pugi::xml_node& element) const;
  // Tells why a macro or an include was left in its place. False for other elements.
  bool TellUnresolved(const pugi::xml_node& element, Mistakes& mistakes) const;

 private:
  void Mark(const std::string& file, pugi::xml_document& read);
  void TakeMarks();
  bool TellDamage(const pugi::xml_node& include, Mistakes& mistakes) const;
  const std::string& FileOf(const pugi::xml_node& element) const { return files_.at(std::stoul(MarkOf(element))); }
  const std::string& MarkOf(const pugi::xml_node& element) const { return marks_.at(element.hash_value()); }

  std::vector<std::string> files_;
  std::unordered_map<size_t, std::string> marks_;  // by the elements' hash values
  QuarnCore::Xml::XmlDocument document_;
};
