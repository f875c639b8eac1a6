#include <algorithm>
#include <filesystem>

#include "core/text/text_utils.h"
#include "data/xml/limits.h"
#include "data/xml/macros.h"
#include "data/xml/xml_nodes.h"
#include "files/resource.h"

// Files that include files.
namespace QuarnCore::Xml {
namespace {

constexpr int64_t kFileSize = 4096;  // what an included file counts, however little it holds

// Loads a file with its macros and everything it includes.
class MacroLoader {
 public:
  // Where the text of an include may lead, seen from the file it stands in.
  using Places = std::vector<std::string> (*)(const std::string& text, const std::string& from);

  explicit MacroLoader(Places places, XmlUtil::ReadVisitor onRead = nullptr)
      : places_(places), onRead_(std::move(onRead)) {}

  XmlDocument Load(const std::string& path, IO::Stream& stream) {
    auto doc = XmlUtil::LoadXML(stream);
    if (onRead_) onRead_(path, *doc);
    ApplyDefines(*doc, room_);
    const size_t around = includer_.Files.size();
    includer_.Files.push_back(path);
    includer_.Run(*doc, [&](const pugi::xml_node& include, std::string& file) { return Open(include, path, file); });
    includer_.Files.resize(around);
    return doc;
  }

 private:
  XmlDocument Open(const pugi::xml_node& include, const std::string& from, std::string& file) {
    const size_t around = includer_.Files.size();
    try {
      for (const std::string& place : places_(XmlUtil::GetXmlNodeText(include), from)) {
        if (includer_.IsInside(place)) return nullptr;
        IO::OpenStream stream;
        if (!IO::Resource::TryOpenStream(place, stream)) continue;
        file = place;
        return room_.Take(kFileSize) ? Load(place, *stream) : nullptr;
      }
    } catch (const std::exception&) {  // a damaged file leaves its element in place
      includer_.Files.resize(around);
    }
    return nullptr;
  }

  const Places places_;
  const XmlUtil::ReadVisitor onRead_;
  MacroRoom room_;
  Includer includer_{room_};
};

std::vector<std::string> ResourcePlaces(const std::string& text, const std::string& from) {
  return {text, IO::Resource::ParentPath(from) + "/" + text};
}

std::vector<std::string> FilePlaces(const std::string& text, const std::string& from) {
  std::vector<std::string> files;
  const std::filesystem::path name(CUtils::Trim(text));
  for (const auto& path : {name, std::filesystem::path(from).parent_path() / name}) {
    std::error_code error;
    const auto whole = std::filesystem::canonical(path, error);
    if (!error && std::filesystem::is_regular_file(whole, error)) files.push_back(whole);
  }
  return files;
}

}  // namespace

bool Includer::IsInside(const std::string& file) const {
  const std::string path = IO::Resource::FormatPath(file);
  return std::any_of(Files.begin(), Files.end(),
                     [&](const std::string& each) { return IO::Resource::FormatPath(each) == path; });
}

void Includer::Walk(pugi::xml_node parent, int32_t depth, const Load& load) {
  const NestingLevel<XmlError> level(levels_, 2 * kMostNested);
  struct Added {
    pugi::xml_node first;
    std::string file;
  };
  std::vector<Added> added;
  ForEachPresent(parent, [&](const pugi::xml_node& child) {
    if (child.type() != pugi::node_element) return;
    if (!CUtils::StringEqualsIgnoreCase(std::string_view(child.name()), std::string_view("INCLUDE"))) return;
    std::string file;
    const auto doc = load(child, file);
    if (!doc) return;
    ApplyParameters(doc->document_element(), child, room_);
    const auto first = AppendContent(parent, depth, doc->document_element(), room_);
    if (!first) return;
    parent.remove_child(child);
    if (first != parent) added.push_back({first, file});
  });
  const size_t around = Files.size();
  auto next = added.begin();
  for (auto child = parent.first_child(); child; child = child.next_sibling()) {
    if (next != added.end() && child == next->first) {  // from here on, children come from that file
      Files.resize(around);
      Files.push_back(next++->file);
    }
    Walk(child, depth + 1, load);
  }
  Files.resize(around);
}

XmlDocument XmlUtil::LoadXML(const std::string& path, bool macro) {
  IO::OpenStream stream;
  if (!IO::Resource::TryOpenStream(path, stream)) return nullptr;
  return LoadXML(path, macro, *stream);
}

XmlDocument XmlUtil::LoadXML(const std::string& path, bool macro, IO::Stream& stream) {
  return macro ? MacroLoader(&ResourcePlaces).Load(path, stream) : LoadXML(stream);
}

XmlDocument XmlUtil::LoadXMLFile(const std::string& path, bool macro, const ReadVisitor& onRead) {
  std::error_code error;
  const std::string whole = std::filesystem::canonical(path, error);
  const auto stream = error ? nullptr : IO::Resource::LoadDataAsStream(whole);
  if (!stream) return nullptr;
  return macro ? MacroLoader(&FilePlaces, onRead).Load(whole, *stream) : LoadXML(*stream);
}

XmlDocument XmlUtil::IncludeXML(const XmlDocument& document, const LoadInclude& loadInclude) {
  if (!document) return nullptr;
  MacroRoom room;
  Includer includer(room);
  includer.Run(*document, [&](const pugi::xml_node& include, std::string& file) {
    file = GetXmlNodeText(include);
    return includer.IsInside(file) ? nullptr : loadInclude(include);
  });
  return document;
}

XmlDocument XmlUtil::IncludeXML(const XmlDocument& document) {
  return IncludeXML(document, [](const pugi::xml_node& include) {
    try {
      return LoadXML(GetXmlNodeText(include));
    } catch (const std::exception&) {  // a damaged file leaves its element in place
      return XmlDocument();
    }
  });
}

}  // namespace QuarnCore::Xml
