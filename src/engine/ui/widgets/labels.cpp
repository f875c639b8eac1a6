/*
 * Turns texts into runs for the pen and keeps the caret of typed text. A rich label parses its
 * content once, when it is set, into pieces of letters with a picture behind them, and Runs gives
 * one run for each piece. A text box counts its selection in UTF-16 units while the content stays
 * in the label, so each edit converts the text and back.
 */
#include "engine/ui/widgets/labels.h"

#include <algorithm>

#include "core/text/ascii_classes.h"
#include "core/text/text_utils.h"
#include "core/text/utf16.h"
#include "engine/ui/packages/language.h"
#include "engine/ui/packages/package.h"
#include "reflection/type.h"

namespace QuarnCore::Engine::Ui {

QUARN_DESCRIBE(Label) {
  d.Class("QuarnCore.Engine.Ui.Label", Base<Widget>);
}

QUARN_DESCRIBE(RichLabel) {
  d.Class("QuarnCore.Engine.Ui.RichLabel", Base<Label>);
}

QUARN_DESCRIBE(TextBox) {
  d.Class("QuarnCore.Engine.Ui.TextBox", Base<Label>);
}

namespace {

std::string_view TakeWord(std::string_view& text) {
  const auto end = std::ranges::find_if_not(text, [](char c) { return IsAsciiLetter(c) || IsAsciiDigit(c); });
  const std::string_view word(text.begin(), end);
  text.remove_prefix(word.size());
  return word;
}

void SkipSpaces(std::string_view& text) {
  text.remove_prefix(std::ranges::find_if_not(text, IsAsciiSpace) - text.begin());
}

// The length of the tag that the text begins with. "5 < 6" has none, nor has "a<b and c>d".
size_t TagLength(std::string_view text) {
  static constexpr std::string_view kNames[] = {"a",    "b",    "br",     "center", "color", "em",  "font", "h1", "h2",
                                                "h3",   "h4",   "h5",     "h6",     "i",     "img", "link", "p",  "s",
                                                "size", "span", "strike", "strong", "sub",   "sup", "u"};
  // The tag ends at the first '>', even one inside quotes.
  const size_t close = text.starts_with('<') ? text.find('>') : text.npos;
  if (close == text.npos) return 0;
  std::string_view inside = text.substr(1, close - 1);
  if (inside.starts_with('/')) inside.remove_prefix(1);
  const std::string_view name = TakeWord(inside);
  if (std::ranges::none_of(kNames, [&](auto known) { return CUtils::StringEqualsIgnoreCase(known, name); })) return 0;
  SkipSpaces(inside);
  // Tags without attributes end here, such as "b", "/b" and "br/".
  if (inside.empty() || inside == "/") return close + 1;
  TakeWord(inside);
  SkipSpaces(inside);
  // Anything more must be a value or an attribute: "<color=#ff0000>" leaves "=#ff0000" and has
  // length 15, while "<b and c>" leaves "c" and stays text.
  return inside.starts_with('=') ? close + 1 : 0;
}

std::string_view SourceInTag(std::string_view tag) {
  const size_t open = tag.find_first_of("'\"", tag.find("src"));
  if (open == tag.npos) return {};
  // The closing quote must be of the same kind as the opening one; if it is missing, the source
  // runs to the end of the tag.
  return tag.substr(open + 1, tag.find(tag[open], open + 1) - open - 1);
}

// Takes one character, or the entity that stands for one, off the front.
char TakeLetter(std::string_view& text) {
  static constexpr std::pair<std::string_view, char> kEntities[] = {{"&lt;", '<'}, {"&gt;", '>'}, {"&amp;", '&'}};
  // The text must not be empty. Characters of several bytes pass through byte by byte, unchanged.
  std::pair<std::string_view, char> taken{text.substr(0, 1), text.front()};
  for (const auto& entity : kEntities) {
    if (text.starts_with(entity.first)) taken = entity;
  }
  // Each entity is decoded once: "&amp;lt;" gives '&', and then "lt;" follows as plain letters.
  text.remove_prefix(taken.first.size());
  return taken.second;
}

}  // namespace

void Label::SetFontName(std::string name) {
  fontName_ = std::move(name);
  // Disposing runs only once, so an item set after it would not be let go of.
  if (!IsDisposed()) fontItem_.Set(Package::FindItem(fontName_));
}

void Label::DrawContent(const Pen& pen) const {
  TextLook look = Look;
  // A package font gives its family; without an item the name itself is looked up.
  look.Face = Language::Current().FontNamed(fontItem_.Get() ? fontItem_.Get()->Plan.Setting("family") : fontName_);
  pen.Write(Size(), Runs(), look);
}

void RichLabel::SetContent(std::string text) {
  Label::SetContent(std::move(text));
  if (IsDisposed()) return;
  // A picture closes its piece and opens the next, so "a<img src='u'/>b" makes two pieces: "a"
  // with the picture, and "b" with none.
  std::vector<Piece> pieces(1);
  for (std::string_view rest = Content(); !rest.empty();) {
    const size_t length = TagLength(rest);
    if (length == 0) {
      pieces.back().letters += TakeLetter(rest);
      continue;
    }
    const std::string_view tag = rest.substr(1, length - 2);
    rest.remove_prefix(length);
    // Cutting at a space or slash makes "br", "br/" and "br /" equal, while "/br" becomes empty
    // and breaks no line.
    if (tag.substr(0, tag.find_first_of(" /")) == "br") pieces.back().letters += '\n';
    if (!tag.starts_with("img ")) continue;
    pieces.back().picture.Set(Package::FindItem(SourceInTag(tag)));
    pieces.emplace_back();
  }
  // The old pieces go only at the end of the method, after the new ones have taken up their items.
  pieces_.swap(pieces);
}

std::vector<std::string> RichLabel::PictureUrls() const {
  std::vector<std::string> urls;
  for (const Piece& piece : pieces_) {
    if (piece.picture.Get()) urls.push_back(piece.picture.Url());
  }
  return urls;
}

float RichLabel::PictureHeight() const {
  float height = 0;
  for (const Piece& piece : pieces_) height = std::max(height, piece.picture.Picture().Area.Height);
  return height;
}

std::vector<TextRun> RichLabel::Runs() const {
  std::vector<TextRun> runs;
  for (const Piece& piece : pieces_) runs.push_back({piece.letters, piece.picture.Picture()});
  return runs;
}

void RichLabel::Disposing() {
  Label::Disposing();
  pieces_.clear();
}

void TextBox::SetContent(std::string text) {
  // Measured before the text is moved away.
  start_ = Utf16::Length(text);
  length_ = 0;
  Label::SetContent(std::move(text));
}

void TextBox::Select(int32_t start, int32_t length) {
  const size_t units = Utf16::Length(Content());
  start_ = std::min<size_t>(std::max(start, 0), units);
  // With 5 units, a start of 3 and a length of 9 become 3 and 2. The selection must stay within
  // the text, as ReplaceSelection relies on it.
  length_ = std::min<size_t>(std::max(length, 0), units - start_);
}

void TextBox::ReplaceSelection(std::string_view text) {
  const std::u16string inserted = Utf16::ToUnits(text);
  // The label's own version is called, since that of the text box would move the caret to the end.
  // Replacing 2 units at 1 in "abcd" by "XYZ" gives "aXYZd", with the caret at 4.
  Label::SetContent(Utf16::FromUnits(Utf16::ToUnits(Content()).replace(start_, length_, inserted)));
  start_ += inserted.size();
  length_ = 0;
  OnEdited();
}

void TextBox::EraseBackward() {
  if (length_ == 0) {
    if (start_ == 0) return;
    // A character above U+FFFF takes two units, the second from 0xDC00 to 0xDFFF. Both must go
    // together, or half a pair would stay behind.
    const bool endsPair = start_ > 1 && (Utf16::ToUnits(Content())[start_ - 1] & 0xFC00) == 0xDC00;
    length_ = endsPair ? 2 : 1;
    start_ -= length_;
  }
  ReplaceSelection("");
}

void TextBox::EachEvent(const VisitEvent& visit) {
  Label::EachEvent(visit);
  // Visited so that disposal closes this event too, and a new use can replace its handlers.
  visit(OnEdited);
}

}  // namespace QuarnCore::Engine::Ui
