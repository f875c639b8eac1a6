/*
 * Stores preferences as a map in memory with a JSON file behind it. The first use in an engine
 * loads the file, so the application's settings must be there by then. Readers look in the map
 * alone; changes go through Replace, which writes the file before it touches the map. Without a
 * preferences folder the map is all there is.
 */
#include "engine/platform/preferences.h"

#include <utility>

#include "core/collections/hash_map.h"
#include "core/numbers/numbers.h"
#include "core/text/encoding.h"
#include "core/text/text_arg.h"
#include "engine/frame/per_engine.h"
#include "engine/log/engine_log.h"
#include "engine/platform/application.h"
#include "io/files/cfiles.h"
#include "io/json/mini_json.h"
#include "reflection/type.h"

namespace QuarnCore::Engine {
namespace {

// One JSON object, of texts and 64-bit integers.
class PreferenceFile {
 public:
  using Values = HashMap<std::string, Any>;

  // A missing file or folder leaves the map empty. So does an unreadable file, which stays on disk
  // until the next change overwrites it.
  PreferenceFile() {
    const std::string& folder = Application::Settings().PreferencesFolder;
    if (!folder.empty()) path_ = folder + "/preferences.json";
    if (path_.empty() || !IO::CFiles::FileExists(path_)) return;
    try {
      values_ = *Hollen3D::MiniJSON::Json::Deserialize(CUtils::ReadAllText(path_)).As<Ref<Values>>();
    } catch (const Exception&) {  // its message may quote a value
      EngineLog::Error("The preferences cannot be read : " + path_);
    }
  }

  Any Get(const std::string& key) const { return values_.Get(key); }

  // None removes the key.
  void Set(const std::string& key, const Any& value) {
    // Setting the value that is already there costs no write.
    if (Get(key) == value) return;
    // The change is made to a copy, so a write that throws leaves the values in memory as they
    // were.
    auto changed = New<Values>(values_);
    value ? changed->Put(key, value) : static_cast<void>(changed->Remove(key));
    Replace(changed);
  }

  void Replace(const Ref<Values>& values) {
    // The file comes first: if this throws, the map still holds the old values.
    if (!path_.empty()) IO::CFiles::WriteAllText(path_, Hollen3D::MiniJSON::Json::Serialize(values));
    values_ = std::move(*values);
  }

 private:
  std::string path_;
  Values values_;
};

}  // namespace

bool Preferences::Has(const std::string& key) {
  return !PerEngine<PreferenceFile>().Get(key).IsNull();
}

int32_t Preferences::GetInt(const std::string& key, int32_t otherwise) {
  int64_t value = 0;
  // A file can hold integers beyond 32 bits, and these are clamped: 3000000000 reads as
  // 2147483647.
  return PerEngine<PreferenceFile>().Get(key).TryGet(value) ? ClampToInt(value) : otherwise;
}

std::string Preferences::GetText(const std::string& key, std::string otherwise) {
  std::string value;
  return PerEngine<PreferenceFile>().Get(key).TryGet(value) ? value : otherwise;
}

void Preferences::SetInt(const std::string& key, int64_t value) {
  // Checked before anything is stored, so 3000000000 throws and the old value stays.
  if (!std::in_range<int32_t>(value)) throw OverflowError(FormatText("{0} is no 32-bit integer", value));
  PerEngine<PreferenceFile>().Set(key, value);
}

void Preferences::SetText(const std::string& key, std::string value) {
  PerEngine<PreferenceFile>().Set(key, std::move(value));
}

void Preferences::Remove(const std::string& key) {
  PerEngine<PreferenceFile>().Set(key, {});
}

void Preferences::Clear() {
  // Goes past the comparison in Set, so the file is written even when there was nothing to clear.
  PerEngine<PreferenceFile>().Replace(New<PreferenceFile::Values>());
}

}  // namespace QuarnCore::Engine
