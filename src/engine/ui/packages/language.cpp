/*
 * Looks up a text by key and a font by name, with a fallback for each. Both tables belong to the
 * one object that PerEngine holds, so a new string table counts for all later lookups.
 */
#include "engine/ui/packages/language.h"

#include "core/errors.h"
#include "engine/frame/per_engine.h"
#include "engine/log/engine_log.h"
#include "engine/ui/packages/descriptor.h"

namespace QuarnCore::Engine::Ui {

Language& Language::Current() {
  return PerEngine<Language>();
}

void Language::SetStrings(std::string_view xml) {
  const Blueprint table = ReadDescriptor(xml);
  if (table.Kind != "strings") throw FormatError("<" + table.Kind + "> is no string table");
  // Cleared only after the new table was read and its kind checked, so a refused one leaves the
  // old texts in place.
  strings_.Clear();
  missing_.clear();
  for (const Blueprint& entry : table.Parts) {
    strings_.Put(std::string(entry.Setting("key")), std::string(entry.Setting("text")));
  }
}

std::string Language::StringFor(std::string_view key, const std::string& otherwise) {
  if (const std::string* text = strings_.Find(key)) return *text;
  // The set takes a key once, so the second miss of "bag.title" logs nothing until SetStrings
  // empties the set.
  if (missing_.emplace(key).second) {
    EngineLog::Warning("There is no text for '" + std::string(key) + "'" + (Branch.empty() ? "" : " in " + Branch));
  }
  return otherwise;
}

Ref<Font> Language::FontNamed(std::string_view name) const {
  return fonts_.Get(fonts_.ContainsKey(name) ? name : DefaultFont);
}

}  // namespace QuarnCore::Engine::Ui
