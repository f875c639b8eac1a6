#pragma once

#include <span>
#include <string>
#include <string_view>

#include "core/log/logger.h"
#include "files/properties.h"

namespace QuarnCore {

// Display texts by key. A later load adds to the earlier ones and replaces equal keys. A key without a text stands for
// itself.
class LanguageManager {
 public:
  LanguageManager();
  virtual ~LanguageManager() = default;

  virtual void Clear();
  // Properties text: "key=value" lines.
  virtual void InitWithPath(const std::string& path);
  virtual void InitWithText(std::string_view text);
  virtual bool ContainsKey(std::string_view key) const;
  virtual std::string GetString(std::string_view key) const;
  // Puts the arguments in place of "{0}", "{1}" ... A FormatError when the text asks for others.
  virtual std::string GetFormatString(std::string_view key, std::span<const TextArg> args) const;
  template <class... Args>
  std::string GetFormatString(std::string_view key, const Args&... args) const {
    const TextArg list[] = {TextArg(args)..., TextArg(std::nullopt)};
    return GetFormatString(key, std::span<const TextArg>(list, sizeof...(args)));
  }

 protected:
  Properties mLanguageMap;
  const Ref<Log::Logger> log;
};

}  // namespace QuarnCore
