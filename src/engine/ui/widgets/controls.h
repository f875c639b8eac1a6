#pragma once

#include <string>

#include "engine/ui/widgets/group.h"

namespace QuarnCore::Engine::Ui {

// A group that is hit all over. Its title shows in its label "title" and its icon in its image "icon", if it has them.
class Button final : public Group {
 public:
  Button() { Opaque = true; }

  const std::string& Title() const { return title_; }
  void SetTitle(std::string title);
  const std::string& Icon() const { return icon_; }
  void SetIcon(std::string url);

  QUARN_DESCRIBED(Button);

 private:
  std::string title_;
  std::string icon_;
};

// A group whose child "fill" is as much of its width as the value is of the maximum.
class Bar final : public Group {
 public:
  double Value = 0;
  double Max = 100;

  QUARN_DESCRIBED(Bar);

 private:
  Vector2 SizeOf(const Widget& child, Vector2 wanted) const override;
};

}  // namespace QuarnCore::Engine::Ui
