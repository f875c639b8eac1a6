#include "tools/pack_data/source_document.h"

#include <algorithm>
#include <filesystem>

#include "core/collections/array.h"
#include "core/text/text_arg.h"
#include "core/text/text_bytes.h"
#include "core/text/text_utils.h"
#include "data/xml/walk.h"
#include "data/xml/xml_nodes.h"
#include "io/files/cfiles.h"

using namespace QuarnCore;

namespace {

// Travels with an element through copies and macros, and is taken away behind them.
constexpr char kMark[] = "written-at";

template <class F>
void ForEachElement(const pugi::xml_document& document, const F& visit) {
  int32_t depth = 0;
  for (auto node = Xml::NextBelow(document, document, depth); node; node = Xml::NextBelow(node, document, depth)) {
    if (node.type() == pugi::node_element) visit(node);
  }
}

}  // namespace

SourceDocument::SourceDocument(const std::string& file)
    : document_(Xml::XmlUtil::LoadXMLFile(
          file, true, [this](const std::string& path, pugi::xml_document& read) { Mark(path, read); })) {
  if (!document_) throw IOError("The file can't be read");
  TakeMarks();
}

void SourceDocument::Mark(const std::string& file, pugi::xml_document& read) {
  const auto bytes = IO::CFiles::ReadAllBytes(file);
  const std::string_view text = TextOfBytes({bytes->begin(), bytes->end()});
  const std::string number = std::to_string(files_.size()) + ":";
  files_.push_back(file);
  size_t counted = 0;
  int64_t line = 1;
  ForEachElement(read, [&](pugi::xml_node element) {
    const size_t at = std::min(static_cast<size_t>(std::max<ptrdiff_t>(element.offset_debug(), 0)), text.size());
    if (at > counted) line += std::count(text.begin() + counted, text.begin() + at, '\n');
    counted = std::max(counted, at);
    element.append_attribute(kMark).set_value((number + std::to_string(line)).c_str());
  });
}

void SourceDocument::TakeMarks() {
  ForEachElement(*document_, [&](pugi::xml_node element) {
    marks_[element.hash_value()] = element.attribute(kMark).value();
    element.remove_attribute(kMark);
    // A list would take a processing instruction for an empty entry.
    Xml::ForEachPresent(element, [&](const pugi::xml_node& child) {
      if (child.type() == pugi::node_pi) element.remove_child(child);
    });
  });
}

std::string SourceDocument::PlaceOf(const pugi::xml_node& element) const {
  const std::string& mark = MarkOf(element);
  return FileOf(element) + mark.substr(mark.find(':'));
}

bool SourceDocument::TellUnresolved(const pugi::xml_node& element, Mistakes& mistakes) const {
  const auto isCalled = [&](std::string_view name) {
    return CUtils::StringEqualsIgnoreCase(std::string_view(element.name()), name);
  };
  const bool isInclude = isCalled("INCLUDE");
  if (!isInclude && !isCalled("define_ref") && !isCalled("define_call")) return false;
  if (isInclude && TellDamage(element, mistakes)) return true;
  const std::string name = element.attribute("name").value();
  mistakes.Tell(PlaceOf(element), FormatText("<{0}> finds no \"{1}\"", element.name(),
                                             name.empty() ? Xml::XmlUtil::GetXmlNodeText(element) : name));
  return true;
}

// Whether the file is there and can't be read.
bool SourceDocument::TellDamage(const pugi::xml_node& include, Mistakes& mistakes) const {
  const std::filesystem::path name(CUtils::Trim(Xml::XmlUtil::GetXmlNodeText(include)));
  for (const auto& file : {name, std::filesystem::path(FileOf(include)).parent_path() / name}) {
    if (!IO::CFiles::FileExists(file)) continue;
    try {
      if (Xml::XmlUtil::LoadXMLFile(file, false)) return false;
    } catch (const std::exception& error) {
      mistakes.Tell(std::filesystem::canonical(file), error.what());
      return true;
    }
  }
  return false;
}
