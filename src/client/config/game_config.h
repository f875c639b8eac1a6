#pragma once

#include <string>

#include "core/collections/array_list.h"
#include "core/collections/hash_map.h"
#include "reflection/any.h"

namespace QuarnCore::Client {

// The installed "config.json". Its values become the active ones only when a scheme is applied.
class GameConfig {
 public:
  using Values = HashMap<std::string, Any>;
  static constexpr const char* GameConfigOption = "GameConfigOption";

  GameConfig();
  static GameConfig& Instance();

  // From the streaming folder, or else from inside the application's package; empty when neither has it.
  static std::string LoadBySteaming();
  // False for any text that is no JSON object.
  bool LoadFromJson(const std::string& js);

  void Set(const std::string& key, Any value) { data.Put(key, std::move(value)); }
  // Only a value of exactly that type.
  template <class T>
  T Get(std::string_view key, T defaultValue) const {
    const Any value = data.Get(key);
    return value.Is<T>() ? value.As<T>() : defaultValue;
  }
  Text GetString(std::string_view key) const { return Get<Text>(key, std::nullopt); }

  // The scheme of that name, or none.
  Ref<Values> GetTarget(const std::string& targetName) const;
  // The file's values with the scheme's over them. Without such a scheme they stay the file's, and it is an
  // ArgumentError.
  void ApplyTarget(const std::string& targetName);

  Values data;
  Ref<Values> orignData;
  ArrayList<Any> scheme;  // maps with a member "name"; the file fills none
  int32_t SelectedOption;
};

}  // namespace QuarnCore::Client
