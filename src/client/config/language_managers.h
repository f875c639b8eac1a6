#pragma once

#include <string>

#include "files/language_manager.h"

namespace QuarnCore::Client {

// Display texts from the asset "lua/data/lang/<code>/<file>". Each language adds to those loaded before, and none is
// ever dropped. Asking before any was loaded loads the default one. Main thread only.
class ClientLanguageManager : public LanguageManager {
 public:
  static constexpr const char* DefaultLang = "zh_CN";
  static constexpr const char* EnglishLang = "en_US";

  Text LangCode;

  // Nothing happens without a code. With one that has no asset, only `LangCode` changes.
  void InitLanguage(const Text& lang);

  std::string GetString(std::string_view key) const override;
  using LanguageManager::GetFormatString;
  std::string GetFormatString(std::string_view key, std::span<const TextArg> args) const override;

 protected:
  explicit ClientLanguageManager(const char* fileName) : fileName_(fileName) {}

 private:
  void LoadDefaultIfNone() const;

  const char* const fileName_;
};

// The texts of the update screen.
class HotUpdateLanguageManager final : public ClientLanguageManager {
 public:
  HotUpdateLanguageManager() : ClientLanguageManager("lang_hotupdate.properties") {}
  static HotUpdateLanguageManager& Instance();
};

// The texts of the game.
class XJLanguageManager final : public ClientLanguageManager {
 public:
  XJLanguageManager() : ClientLanguageManager("lang.properties") {}
  static XJLanguageManager& Instance();

  // The packaged texts for the device's language. A NullReferenceError when the program has none.
  void InitLanguageLoc();
};

}  // namespace QuarnCore::Client
