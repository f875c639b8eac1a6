#include "files/properties.h"

#include <filesystem>
#include <pugixml.hpp>

#include "core/nesting.h"
#include "core/text/encoding.h"
#include "core/text/utf16.h"
#include "files/resource.h"
#include "io/input_stream.h"
#include "io/output_stream.h"

namespace QuarnCore {

namespace {

std::string_view WithoutLastChar(std::string_view text) {
  size_t end = text.size() - 1;
  while (end > 0 && (text[end] & 0xC0) == 0x80) --end;
  return text.substr(0, end);
}

// Puts lines that go on in the next one together.
class LineJoiner {
 public:
  explicit LineJoiner(const PropertiesFormat& format) : marker_(format.LinkNextLine.value_or("")) {}

  // The whole line, or none while it goes on. Valid until the next call.
  std::optional<std::string_view> Next(std::string_view line, bool may_go_on) {
    if (pending_) line = held_.append(line);
    pending_ = may_go_on && !marker_.empty() && line.ends_with(marker_);
    if (!pending_) {
      whole_ = std::exchange(held_, {});
      return whole_.empty() ? line : std::string_view(whole_);
    }
    held_ = std::string(WithoutLastChar(line));
    return std::nullopt;
  }
  const std::string* Pending() const { return pending_ ? &held_ : nullptr; }

 private:
  const std::string marker_;
  std::string held_;
  std::string whole_;
  bool pending_ = false;
};

std::string InnerText(const pugi::xml_node& xml) {
  std::string text;
  struct Walker : pugi::xml_tree_walker {
    explicit Walker(std::string& text) : text(text) {}
    bool for_each(pugi::xml_node& node) override {
      if (node.type() == pugi::node_pcdata || node.type() == pugi::node_cdata) text += node.value();
      return true;
    }
    std::string& text;
  } walker(text);
  pugi::xml_node(xml).traverse(walker);
  return text;
}

void AddElements(const pugi::xml_node& xml, bool attributes, std::string_view split, const std::string& prefix,
                 Properties& found, int depth) {
  CheckNesting<IOError>(depth);
  if (attributes) {
    for (const pugi::xml_attribute& attribute : xml.attributes())
      found.Put(prefix + attribute.name(), attribute.value());
  }
  for (const pugi::xml_node& child : xml.children()) {
    if (child.type() != pugi::node_element) continue;
    const std::string name = prefix + child.name();
    found.Put(name, InnerText(child));
    if (child.first_child()) AddElements(child, attributes, split, name + std::string(split), found, depth + 1);
  }
}

}  // namespace

const PropertiesFormat& PropertiesFormat::Default() {
  static const PropertiesFormat format;
  return format;
}
const PropertiesFormat& PropertiesFormat::HTTP() {
  static const PropertiesFormat format{":", std::nullopt, std::nullopt};
  return format;
}

// ---- Reading text ----

Properties Properties::ParseText(std::string_view text, const PropertiesFormat& format) {
  Properties parsed;
  parsed.TryParseText(text, format);
  return parsed;
}
Properties Properties::ParseLines(Lines lines, const PropertiesFormat& format) {
  return ParseLines(lines, 0, static_cast<int32_t>(lines.size()), format);
}
Properties Properties::ParseLines(Lines lines, int32_t index, int32_t count, const PropertiesFormat& format) {
  Properties parsed;
  parsed.TryParseLines(lines, index, count, format);
  return parsed;
}
Properties Properties::ParseArgs(Lines args, std::string_view separator) {
  return ParseArgs(args, 0, static_cast<int32_t>(args.size()), separator);
}
Properties Properties::ParseArgs(Lines args, int32_t index, int32_t count, std::string_view separator) {
  return ParseLines(args, index, count, {std::string(separator), std::nullopt, std::nullopt});
}

std::optional<Properties> Properties::LoadFromResource(const std::string& path, const PropertiesFormat& format) {
  const Text text = IO::Resource::LoadAllText(path);
  if (!text) return std::nullopt;
  return ParseText(*text, format);
}

Properties Properties::LoadFromCodeBase(const std::string& module, std::string_view extension) {
  return LoadFromCodeBase(module, PropertiesFormat::Default(), extension);
}
Properties Properties::LoadFromCodeBase(const std::string& module, const PropertiesFormat& format,
                                        std::string_view extension) {
  std::filesystem::path file(module);
  if (module.empty()) file = std::filesystem::read_symlink("/proc/self/exe");
  file.replace_extension();
  std::string text = CUtils::ReadAllText(file.string() + std::string(extension));
  std::vector<std::string> lines;
  for (std::string_view line : CUtils::Split(text, '\n')) {
    if (line.ends_with('\r')) line.remove_suffix(1);
    lines.emplace_back(line);
  }
  if (lines.back().empty()) lines.pop_back();
  return ParseLines(lines, format);
}

std::optional<Properties> Properties::LoadFromXML(const pugi::xml_node& xml, std::string_view sub_split) {
  return LoadFromXML(xml, false, sub_split);
}
std::optional<Properties> Properties::LoadFromXML(const pugi::xml_node& xml, bool includeAttribute,
                                                  std::string_view sub_split) {
  if (!xml) return std::nullopt;
  Properties found;
  AddElements(xml, includeAttribute, sub_split, "", found, 1);
  return found;
}

int32_t Properties::TryParseText(std::string_view text, const PropertiesFormat& format) {
  LineJoiner joiner(format);
  int32_t stored = 0;
  while (!text.empty()) {
    const size_t end = std::min(text.find('\n'), text.size());
    if (const auto line = joiner.Next(text.substr(0, end), true)) stored += TryParseLine(*line, format);
    text.remove_prefix(std::min(end + 1, text.size()));
  }
  return joiner.Pending() ? stored + TryParseLine(*joiner.Pending(), format) : stored;
}

int32_t Properties::TryParseLines(Lines lines, int32_t index, int32_t count, const PropertiesFormat& format) {
  const auto size = static_cast<int32_t>(lines.size());
  if (index < 0 || count < 0 || index > size - count) ContainerErrors::IndexOutOfRange();
  LineJoiner joiner(format);
  int32_t stored = 0;
  for (int32_t i = index; i < index + count; ++i) {
    const auto line = joiner.Next(lines[static_cast<size_t>(i)], i + 1 < index + count);
    if (line) stored += TryParseLine(*line, format);
  }
  return stored;
}

int32_t Properties::TryParseLine(std::string_view line, const PropertiesFormat& format) {
  line = CUtils::Trim(line);
  if (format.CommentChar && line.starts_with(*format.CommentChar)) return 0;
  if (format.SeparatorChar.value_or("").empty()) throw ArgumentNullError("SeparatorChar");
  const size_t at = line.find(*format.SeparatorChar);
  if (at == std::string_view::npos) return 0;
  const size_t value = at + Utf16::ByteAtUnit(*format.SeparatorChar, 1);
  Put(std::string(CUtils::Trim(line.substr(0, at))), std::string(CUtils::Trim(line.substr(value))));
  return 1;
}

std::string Properties::ToString(std::string_view separator) const {
  std::string text;
  for (const Entry& entry : *this) {
    text.append(entry.Key).append(separator).append(entry.Value.value_or("")).append("\n");
  }
  return text;
}

// ---- Groups ----

void Properties::PutSub(std::string_view prefix, const Properties& sub) {
  for (const Entry& entry : sub) Put(std::string(prefix) + entry.Key, entry.Value);
}
void Properties::AddSub(std::string_view prefix, const Properties& sub) {
  for (const Entry& entry : sub) Add(std::string(prefix) + entry.Key, entry.Value);
}

Properties Properties::SubProperties(std::string_view prefix) const {
  Properties sub;
  for (const Entry& entry : *this) {
    if (entry.Key.starts_with(prefix)) sub.Put(entry.Key.substr(prefix.size()), entry.Value);
  }
  return sub;
}
Properties Properties::SubProperties(std::string_view prefix, std::string_view split) const {
  return SubProperties(std::string(prefix) + std::string(split));
}

HashMap<std::string, Properties> Properties::SplitSubProperties(std::string_view split) const {
  HashMap<std::string, Properties> groups;
  for (const Entry& entry : *this) {
    const size_t at = entry.Key.find(split);
    if (at == std::string::npos) continue;
    const std::string group = entry.Key.substr(0, at + split.size());
    groups.TryAdd(group, Properties());
    groups.At(group).Put(entry.Key.substr(group.size()), entry.Value);
  }
  return groups;
}

// ---- Binary form ----

void Properties::WriteExternal(IO::IOutputStream& output) const {
  output.PutCount(Count());
  for (const Entry& entry : *this) {
    output.PutUTF(entry.Key);
    output.PutUTF(entry.Value);
  }
}

void Properties::ReadExternal(IO::IInputStream& input) {
  constexpr int32_t kLeastPair = 4;  // the counts of two texts
  const int32_t count = input.GetCount(kLeastPair);
  for (int32_t i = 0; i < count; ++i) {
    Text key = input.GetUTF();
    if (!key) ContainerErrors::MissingKey();
    Put(std::move(*key), input.GetUTF());
  }
}

}  // namespace QuarnCore
