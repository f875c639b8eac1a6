#pragma once

#include <functional>
#include <set>
#include <string>
#include <string_view>

#include "core/collections/hash_map.h"

namespace QuarnCore::Engine {
class Font;
}

namespace QuarnCore::Engine::Ui {

// What changes with the player's language. Texts and branches count for widgets made from now on, fonts at once.
class Language {
 public:
  static Language& Current();

  // Items of this branch stand in for the plain ones of their name.
  std::string Branch;
  // The name of the font of labels that choose none.
  std::string DefaultFont;
  bool StrongOutlines = false;  // only kept

  // Replaces the string table by `<strings><string key="bag.title">Bag</string>...</strings>`, or is a FormatError.
  void SetStrings(std::string_view xml);
  // `otherwise` when the table has no such key, which is told once.
  std::string StringFor(std::string_view key, const std::string& otherwise);

  void RegisterFont(const std::string& name, const Ref<Font>& font) { fonts_.Put(name, font); }
  // The default one for an unknown name. None stands for the built-in font.
  Ref<Font> FontNamed(std::string_view name) const;

 private:
  HashMap<std::string, std::string> strings_;
  std::set<std::string, std::less<>> missing_;  // told already
  HashMap<std::string, Ref<Font>> fonts_;
};

}  // namespace QuarnCore::Engine::Ui
