#include "files/language_manager.h"

#include "files/resource.h"

namespace QuarnCore {

LanguageManager::LanguageManager() : log(Log::LoggerFactory::GetLogger("LanguageManager")) {}

void LanguageManager::Clear() {
  mLanguageMap.Clear();
}

void LanguageManager::InitWithPath(const std::string& path) {
  if (const Text text = IO::Resource::LoadAllText(path)) {
    InitWithText(*text);
  } else {
    log->Error("Can not load language texts : " + path);
  }
}

void LanguageManager::InitWithText(std::string_view text) {
  mLanguageMap.TryParseText(text);
}

bool LanguageManager::ContainsKey(std::string_view key) const {
  return mLanguageMap.ContainsKey(key);
}

std::string LanguageManager::GetString(std::string_view key) const {
  const Text* text = mLanguageMap.Find(key);
  return text ? text->value_or("") : std::string(key);
}

std::string LanguageManager::GetFormatString(std::string_view key, std::span<const TextArg> args) const {
  const Text* text = mLanguageMap.Find(key);
  return text ? FormatText(text->value_or(""), args) : std::string(key);
}

}  // namespace QuarnCore
