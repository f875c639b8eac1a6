#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/collections/hash_map.h"
#include "engine/ui/widgets/widget.h"

namespace QuarnCore::Engine::Ui {

// A text in one colour.
class Label : public Widget {
 public:
  // Its font comes from `SetFontName`.
  TextLook Look{.Wrap = true};
  // Only kept: the width of an outline, and the URLs of pictures that stand for code points.
  float Outline = 0;
  HashMap<uint32_t, std::string> Emojis;

  const std::string& Content() const { return content_; }
  virtual void SetContent(std::string text) { content_ = std::move(text); }
  // A name that is registered with the Language, or the URL of a package's font; empty for the default one.
  const std::string& FontName() const { return fontName_; }
  void SetFontName(std::string name);

  QUARN_DESCRIBED(Label);

 protected:
  virtual std::vector<TextRun> Runs() const { return {{content_}}; }
  void DrawContent(const Pen& pen) const override;
  void Disposing() override { fontItem_.Set(nullptr); }

 private:
  std::string content_;
  std::string fontName_;
  ItemUse fontItem_;
};

// A text with pictures in it: `<img src ='ui://package/item'/>`. `<br/>` ends a line; the tags of styles, such as
// `<b>` and `<color=#ff0000>`, are left out. Everything else is text.
class RichLabel final : public Label {
 public:
  void SetContent(std::string text) override;
  // Of the pictures that were found, in order.
  std::vector<std::string> PictureUrls() const;
  // Of the highest one.
  float PictureHeight() const;

  QUARN_DESCRIBED(RichLabel);

 private:
  struct Piece {
    std::string letters;
    ItemUse picture;  // behind the letters
  };

  std::vector<TextRun> Runs() const override;
  void Disposing() override;

  std::vector<Piece> pieces_;
};

// A text that the player types, after a click on it.
class TextBox final : public Label {
 public:
  // The text was edited; `SetContent` doesn't raise it.
  Event<> OnEdited;

  // Puts the caret at the end.
  void SetContent(std::string text) override;
  // In UTF-16 units, cut to the text. Without a length it is the caret.
  void Select(int32_t start, int32_t length);
  // The caret ends up behind the new text.
  void ReplaceSelection(std::string_view text);
  // The selection, or else the character before the caret.
  void EraseBackward();

  void EachEvent(const VisitEvent& visit) override;

  QUARN_DESCRIBED(TextBox);

 private:
  size_t start_ = 0;
  size_t length_ = 0;
};

}  // namespace QuarnCore::Engine::Ui
