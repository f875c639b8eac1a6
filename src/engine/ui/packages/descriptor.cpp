/*
 * Turns the XML of a package into a tree of Blueprints, and the text of single settings into typed
 * values. ReadDescriptor parses the text and BlueprintOf copies it element by element into strings
 * of its own, so the result needs neither the parser's document nor the input afterwards. Settings
 * stay text in the tree; the small readers interpret one when it is asked for, and throw if it
 * does not fit.
 */
#include "engine/ui/packages/descriptor.h"

#include <algorithm>
#include <charconv>
#include <pugixml.hpp>

#include "core/nesting.h"
#include "core/text/strict_numbers.h"
#include "core/text/text_utils.h"

namespace QuarnCore::Engine::Ui {
namespace {

constexpr int32_t kMostLevels = 65;

[[noreturn]] void FailSetting(std::string_view text, const char* wanted) {
  throw FormatError("\"" + std::string(text) + "\" is no " + wanted);
}

// Of places that come in the order of the text.
class Lines {
 public:
  explicit Lines(std::string_view text) : text_(text) {}

  int32_t LineOf(ptrdiff_t place) {
    // The parser counts in UTF-8, in which a text of another encoding may be longer.
    const size_t end = std::min(static_cast<size_t>(place), text_.size());
    const std::string_view passed = text_.substr(place_, end - place_);
    place_ = end;
    return line_ += static_cast<int32_t>(std::ranges::count(passed, '\n'));
  }

 private:
  std::string_view text_;
  size_t place_ = 0;
  int32_t line_ = 1;
};

Blueprint BlueprintOf(const pugi::xml_node& element, int32_t depth, Lines& lines) {
  CheckNesting<FormatError>(depth, kMostLevels);
  // The line is taken before the children are visited, which keeps the places in the order of the
  // text, as Lines needs.
  Blueprint plan{element.name(), {}, {}, lines.LineOf(element.offset_debug())};
  for (const auto& attribute : element.attributes()) plan.Settings.emplace_back(attribute.name(), attribute.value());
  // Comes after the attributes, and Setting returns the first match, so an attribute named "text"
  // wins over the element's content.
  if (element.text()) plan.Settings.emplace_back("text", element.text().get());
  for (const auto& child : element.children()) {
    if (child.type() == pugi::node_element) plan.Parts.push_back(BlueprintOf(child, depth + 1, lines));
  }
  return plan;
}

std::vector<float> ReadFloats(std::string_view text, size_t count, const char* wanted) {
  std::vector<float> numbers;
  // A bad piece fails as a number, before the count is compared.
  for (const std::string_view piece : CUtils::Split(text, ',')) numbers.push_back(ReadFloat(piece));
  if (numbers.size() != count) FailSetting(text, wanted);
  return numbers;
}

}  // namespace

Blueprint ReadDescriptor(std::string_view xml) {
  pugi::xml_document document;
  const pugi::xml_parse_result result = document.load_buffer(xml.data(), xml.size());
  Lines lines(xml);
  if (!result) {
    throw FormatError(std::string(result.description()) + " in line " + std::to_string(lines.LineOf(result.offset)));
  }
  // There is a root element here, since pugixml reports a document without one as an error.
  return BlueprintOf(document.document_element(), 0, lines);
}

std::string ReadName(const Blueprint& plan, std::string_view setting) {
  const std::string name(plan.Setting(setting));
  // Setting gives the same empty text for a missing setting and an empty one, so both fail.
  if (name.empty()) throw FormatError("<" + plan.Kind + "> has no " + std::string(setting));
  return name;
}

Item ReadItem(const Blueprint& part, const std::string& package) {
  // Every element that is neither a font nor a picture stays a Component, whatever its name.
  Item item{Item::Kind::Component, ReadName(part, "name"), package, part, {}, {}};
  if (part.Kind == "font") item.What = Item::Kind::Font;
  if (part.Kind == "picture") {
    item.What = Item::Kind::Picture;
    // The results are dropped; reading them here makes a wrong picture fail with its descriptor
    // and not when it is first shown.
    ReadName(part, "texture");
    if (!part.Setting("area").empty()) ReadArea(part.Setting("area"));
  }
  return item;
}

float ReadFloat(std::string_view text) {
  float value = 0;
  const bool isRead = ReadNumber(text, value) == NumberReading::Done && std::isfinite(value);
  if (!isRead || text.find(',') != text.npos) FailSetting(text, "number");  // a pair would be read as one large number
  return value;
}

bool ReadFlag(std::string_view text) {
  // Only these two spellings count; "True", "1" and an empty text fail.
  if (text != "true" && text != "false") FailSetting(text, "flag");
  return text == "true";
}

Vector2 ReadPair(std::string_view text) {
  const auto numbers = ReadFloats(text, 2, "pair");
  return {numbers[0], numbers[1]};
}

RectangleF ReadArea(std::string_view text) {
  const auto numbers = ReadFloats(text, 4, "area");
  return {numbers[0], numbers[1], numbers[2], numbers[3]};
}

Color ReadColor(std::string_view text) {
  uint32_t bits = 0;
  const char* end = text.data() + text.size();
  const bool shaped = text.starts_with('#') && (text.size() == 7 || text.size() == 9);
  // Parsing has to reach the end, so a stray character fails wherever it stands. Eight hex digits
  // at most always fit into the 32 bits.
  if (!shaped || std::from_chars(text.data() + 1, end, bits, 16).ptr != end) FailSetting(text, "colour");
  // Without alpha the colour is opaque: "#336699" becomes 0x336699FF, and the channels 51, 102,
  // 153 and 255 give 0.2, 0.4, 0.6 and 1.
  if (text.size() == 7) bits = bits << 8 | 0xFF;
  const auto channel = [bits](int shift) { return static_cast<float>(bits >> shift & 0xFF) / 255; };
  return {channel(24), channel(16), channel(8), channel(0)};
}

}  // namespace QuarnCore::Engine::Ui
