/*
 * Reads and writes XML text, with more checks than pugixml makes by itself. FromString and both
 * LoadXML methods end in Parse, which loads the text, then checks the root, the nesting, repeated
 * attributes and references, and throws an XmlError with a line number at the first fault. Writing
 * gathers the whole text in a TextWriter, which is then returned or put on a stream in one piece.
 * CheckName is for code that makes elements from names it was given.
 */
#include <algorithm>
#include <charconv>
#include <pugixml.hpp>
#include <vector>

#include "core/collections/array.h"
#include "core/text/text_bytes.h"
#include "core/text/text_utils.h"
#include "data/xml/limits.h"
#include "data/xml/walk.h"
#include "data/xml/xml_util.h"
#include "io/files/file_stream.h"

// XML as text: parsing and writing.
namespace QuarnCore::Xml {
namespace {

// The default options of pugixml drop comments and processing instructions. FromString keeps both;
// LoadXML keeps only the instructions.
constexpr unsigned int kKeepsComments = pugi::parse_default | pugi::parse_pi | pugi::parse_comments;
constexpr unsigned int kDropsComments = pugi::parse_default | pugi::parse_pi;

bool IsNameStart(char c) {
  // The last test accepts each byte of a character beyond ASCII, since all bytes of its UTF-8 form
  // have the high bit set.
  return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_' || c == ':' || (c & 0x80);
}

[[noreturn]] void Fail(const std::string& what, std::string_view text, ptrdiff_t offset) {
  const auto line = 1 + std::count(text.begin(), text.begin() + std::clamp<ptrdiff_t>(offset, 0, text.size()), '\n');
  throw XmlError(what + " (line " + std::to_string(line) + ")");
}

// Whether there is a character of that number.
bool IsCharacterNumber(std::string_view digits, int base) {
  uint32_t number = 0;
  const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number, base);
  // The digits must be used up, so "12a" fails in base 10. Empty digits and numbers too big for 32
  // bits come back as errors, 0 is no character in XML, and 0x10FFFF is the last code point of
  // Unicode.
  return error == std::errc() && end == digits.data() + digits.size() && number > 0 && number <= 0x10FFFF;
}

// Whether every "&" of a text, as it stands in the document, begins a reference that XML knows.
bool HasOnlyKnownReferences(std::string_view raw) {
  for (size_t at; (at = raw.find('&')) != raw.npos;) {
    // What follows the "&" up to the next ";" is the name. In "a &amp; b & c" the first name is
    // "amp" and passes; the second "&" has no ";" after it and fails.
    raw.remove_prefix(at + 1);
    const size_t end = raw.find(';');
    if (end == raw.npos) return false;
    const std::string_view name = raw.substr(0, end);
    // "#x41" is read as 41 in base 16, and "#65" as 65 in base 10.
    const bool is_number = name.starts_with("#x") ? IsCharacterNumber(name.substr(2), 16)
                                                  : name.starts_with('#') && IsCharacterNumber(name.substr(1), 10);
    if (!is_number && name != "amp" && name != "lt" && name != "gt" && name != "quot" && name != "apos") return false;
  }
  return true;
}

bool RepeatsAnAttribute(const pugi::xml_node& node) {
  // Most of the work is saved here: fewer than two attributes can't repeat, and no list is built.
  if (!node.first_attribute().next_attribute()) return false;
  std::vector<std::string_view> names;
  for (const pugi::xml_attribute attribute : node.attributes()) names.push_back(attribute.name());
  // Sorting brings equal names side by side, which is the only place where adjacent_find looks.
  std::ranges::sort(names);
  return std::ranges::adjacent_find(names) != names.end();
}

// The parser lets unknown references pass, and once the known ones are resolved the two can't be told apart.
void CheckReferences(std::string_view text, pugi::xml_encoding encoding) {
  pugi::xml_document raw;
  // parse_minimal leaves references unresolved, so the values still show each "&" as written. It
  // also drops comments and CDATA sections, where a bare "&" is allowed.
  raw.load_buffer(text.data(), text.size(), pugi::parse_minimal, encoding);
  int32_t depth = 0;
  for (auto node = NextBelow(raw, raw, depth); node; node = NextBelow(node, raw, depth)) {
    bool known = HasOnlyKnownReferences(node.value());
    for (const auto attribute : node.attributes()) known = known && HasOnlyKnownReferences(attribute.value());
    if (!known) Fail("An \"&\" begins no known reference", text, node.offset_debug());
  }
}

// Read as a fragment, so that text outside the root shows.
void CheckRoot(pugi::xml_document& doc, std::string_view text) {
  const auto root = doc.document_element();
  if (!root) Fail("No document element found", text, 0);
  ForEachPresent(doc, [&](const pugi::xml_node& node) {
    if (node.type() == pugi::node_element && node != root)
      Fail("There are two root elements", text, node.offset_debug());
    if (node.type() != pugi::node_pcdata && node.type() != pugi::node_cdata) return;
    if (!CUtils::Trim(node.value()).empty()) Fail("There is text outside the root element", text, node.offset_debug());
    // Only blank text gets this far. It is taken out, so that none stays beside the root when
    // whitespace is preserved.
    doc.remove_child(node);
  });
}

XmlDocument Parse(std::string_view text, unsigned int options, pugi::xml_encoding encoding) {
  auto doc = New<pugi::xml_document>();
  const auto result = doc->load_buffer(text.data(), text.size(), options | pugi::parse_fragment, encoding);
  // Comes before the other checks, which need a tree that was read to its end.
  if (!result) Fail(result.description(), text, result.offset);
  CheckRoot(*doc, text);
  int32_t depth = 0;
  for (auto node = NextBelow(*doc, *doc, depth); node; node = NextBelow(node, *doc, depth)) {
    // A depth of exactly kMostNested still passes. The check runs in a loop, so a document that is
    // too deep is refused before recursive code walks it.
    if (depth > kMostNested) Fail("Elements nest too deep", text, node.offset_debug());
    if (RepeatsAnAttribute(node)) Fail("An attribute is repeated", text, node.offset_debug());
  }
  // A text without "&" is spared the second parse.
  if (text.find('&') != text.npos) CheckReferences(text, encoding);
  return doc;
}

// Disposes the stream when the scope ends, by an exception too. A null pointer leaves the stream
// to the caller.
struct Disposer {
  explicit Disposer(IO::Stream* stream) : stream(stream) {}
  ~Disposer() {
    if (stream) stream->Dispose();
  }
  IO::Stream* stream;
};

// A carriage return must be written as a reference, or it reads back as the end of a line.
struct TextWriter : pugi::xml_writer {
  std::string text;

  void write(const void* data, size_t size) override {
    std::string_view rest(static_cast<const char*>(data), size);
    // pugixml may hand over the text in several pieces, and each is appended here. "a\rb" becomes
    // "a&#13;b": the loop copies up to a carriage return, adds the reference and goes on behind
    // it, and the tail follows after the loop.
    for (size_t at; (at = rest.find('\r')) != std::string_view::npos; rest.remove_prefix(at + 1)) {
      text.append(rest.substr(0, at)) += "&#13;";
    }
    text.append(rest);
  }
};

unsigned int FlagsOf(const XmlUtil::XmlWriterSettings& settings) {
  return (settings.Indent ? pugi::format_indent : pugi::format_raw) |
         (settings.OmitXmlDeclaration ? pugi::format_no_declaration : 0);
}

void Save(IO::Stream& output, const pugi::xml_document& doc) {
  TextWriter writer;
  // Text for streams and files begins with a byte order mark, which the ToXmlString methods don't
  // write.
  doc.save(writer, "  ", pugi::format_indent | pugi::format_write_bom, pugi::encoding_utf8);
  output.Write(BytesOfText(writer.text));
}

}  // namespace

void CheckName(const std::string& name) {
  // Digits, "-" and "." are allowed after the first character only: "a.b-1" passes, "1a" does not.
  // An empty name and one with "<" or a blank are refused as well.
  const bool valid = !name.empty() && IsNameStart(name[0]) && std::all_of(name.begin(), name.end(), [](char c) {
    return IsNameStart(c) || (c >= '0' && c <= '9') || c == '-' || c == '.';
  });
  if (!valid) throw XmlError("\"" + name + "\" is no name of an element");
}

XmlDocument XmlUtil::FromString(std::string_view xmltext, bool preserveWhitespace) {
  return Parse(xmltext, kKeepsComments | (preserveWhitespace ? pugi::parse_ws_pcdata : 0), pugi::encoding_utf8);
}

bool XmlUtil::TryFromString(std::string_view xmltext, XmlDocument& doc, bool preserveWhitespace) {
  try {
    doc = FromString(xmltext, preserveWhitespace);
  } catch (const std::exception&) {
    // Every error ends here and its message is lost; `doc` is null even if it held a document
    // before.
    doc = nullptr;
  }
  return doc != nullptr;
}

XmlDocument XmlUtil::LoadXML(const Ref<IO::ByteArray>& data) {
  if (!data) throw ArgumentNullError("There are no bytes to read XML from");
  // The encoding is detected from the bytes themselves, while FromString takes its text as UTF-8.
  return Parse(TextOfBytes(*data), kDropsComments, pugi::encoding_auto);
}

XmlDocument XmlUtil::LoadXML(IO::Stream& input, bool autoDisposeStream) {
  // Made before the first read, so the stream is disposed even when reading or parsing throws.
  const Disposer disposer(autoDisposeStream ? &input : nullptr);
  std::string text;
  for (;;) {
    const size_t size = text.size();
    const auto left = static_cast<size_t>(std::max<int64_t>(input.BytesLeft(), 0));
    // BytesLeft is a hint for the size, and the room of at least 4096 lets Read be asked again
    // until it gives 0. With 10000 left and 6000 read, the text is cut to 6000, and the next round
    // offers 4096 for the remaining 4000.
    text.resize(size + std::max<size_t>(left, 4096));
    const int32_t count = input.Read({reinterpret_cast<uint8_t*>(text.data()) + size, text.size() - size});
    text.resize(size + static_cast<size_t>(count));
    if (count == 0) return Parse(text, kDropsComments, pugi::encoding_auto);
  }
}

std::string XmlUtil::ToXmlString(const pugi::xml_document& doc, const XmlWriterSettings& settings) {
  TextWriter writer;
  doc.save(writer, settings.IndentChars.c_str(), FlagsOf(settings), pugi::encoding_utf8);
  // Without the move the text would be copied, as a member of a local object is not moved on
  // return by itself.
  return std::move(writer.text);
}

std::string XmlUtil::ToXmlString(const pugi::xml_node& element, const XmlWriterSettings& settings) {
  TextWriter writer;
  // print writes just the node, so the declaration has to be put in front by hand.
  if (!settings.OmitXmlDeclaration) writer.text = "<?xml version=\"1.0\"?>\n";
  element.print(writer, settings.IndentChars.c_str(), FlagsOf(settings), pugi::encoding_utf8);
  return std::move(writer.text);
}

void XmlUtil::SaveXML(IO::Stream& output, const pugi::xml_document& doc, bool autoDisposeStream) {
  const Disposer disposer(autoDisposeStream ? &output : nullptr);
  Save(output, doc);
}

void XmlUtil::SaveXML(const std::string& path, const pugi::xml_document& xml) {
  // The file gets the same bytes as a stream would, byte order mark included.
  IO::ReplaceFile(path, [&](IO::Stream& output) { Save(output, xml); });
}

}  // namespace QuarnCore::Xml
