#pragma once

#include <cstdint>
#include <string>

namespace QuarnCore::Engine {

// Integers and texts that outlast the program. Each change replaces their one file whole, or is an IOError; a damaged
// file is logged and counts as empty. A value of the other kind reads as missing.
struct Preferences {
  static bool Has(const std::string& key);
  static int32_t GetInt(const std::string& key, int32_t otherwise = 0);
  static std::string GetText(const std::string& key, std::string otherwise = {});
  static void SetInt(const std::string& key, int64_t value);  // one that GetInt can't give is an OverflowError
  static void SetText(const std::string& key, std::string value);
  static void Remove(const std::string& key);
  static void Clear();
};

}  // namespace QuarnCore::Engine
