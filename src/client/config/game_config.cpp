/*
 * Loads a JSON object and lays a chosen scheme over it. The constructor reads the stored option
 * and parses the file into `orignData`, while `Get` and `Set` work on `data` alone. `ApplyTarget`
 * joins the two: it refills `data` from `orignData` and puts the scheme's entries on top.
 */
#include "client/config/game_config.h"

#include "core/text/encoding.h"
#include "engine/assets/asset.h"
#include "engine/frame/per_engine.h"
#include "engine/log/debugger.h"
#include "engine/not_available.h"
#include "engine/platform/application.h"
#include "engine/platform/preferences.h"
#include "engine/platform/www_helper.h"
#include "io/files/cfiles.h"
#include "io/json/mini_json.h"
#include "reflection/type.h"

namespace QuarnCore::Client {
namespace {

constexpr const char* kConfigFile = "config.json";

Ref<Array<uint8_t>> ReadConfigFile() {
  try {
    return IO::CFiles::ReadAllBytes(Engine::Application::Settings().StreamingFolder + "/" + kConfigFile);
  } catch (const IOError&) {
    Hollen3D::Debugger::LogError("___ load config.json error");
    Hollen3D::Debugger::Log("try again ==========");
  }
  // Reached only after an IOError from the streaming folder; a file that was read, even an empty
  // one, ends the search above.
  try {
    return Hollen3D_Android::WWWHelper::getJavaData(kConfigFile);
  } catch (const Engine::NotAvailableError&) {  // this platform has no package
    return nullptr;
  }
}

// An entry that is no map, or a null one, gives an empty Any instead of an error.
Any NameOfScheme(const Any& scheme) {
  Ref<GameConfig::Values> values;
  return scheme.TryGet(values) && values ? values->Get("name") : Any();
}

}  // namespace

GameConfig::GameConfig() : SelectedOption(Engine::Preferences::GetInt(GameConfigOption)) {
  LoadFromJson(LoadBySteaming());
}

GameConfig& GameConfig::Instance() {
  return Engine::PerEngine<GameConfig>();
}

std::string GameConfig::LoadBySteaming() {
  const auto bytes = ReadConfigFile();
  return bytes ? CUtils::DecodeUTF8(Engine::AsSpan(*bytes)) : "";
}

bool GameConfig::LoadFromJson(const std::string& js) {
  Ref<Values> values;
  try {
    Hollen3D::MiniJSON::Json::Deserialize(js).TryGet(values);
  } catch (const FormatError&) {
    return false;
  }
  // Text that parses to something else, such as an array, leaves the values loaded before in
  // place.
  if (values) orignData = values;
  return values != nullptr;
}

Ref<GameConfig::Values> GameConfig::GetTarget(const std::string& targetName) const {
  for (const Any& each : scheme) {
    if (NameOfScheme(each) == Any(targetName)) return each.As<Ref<Values>>();
  }
  return nullptr;
}

void GameConfig::ApplyTarget(const std::string& targetName) {
  // Comes before the lookup, so the last scheme's entries and earlier `Set` values are gone even
  // when the name is unknown.
  data = Values(orignData);
  if (const Ref<Values> target = GetTarget(targetName)) return data.PutAll(target);
  for (const Any& each : scheme) Hollen3D::Debugger::Log("scheme :" + NameOfScheme(each).ToString());
  throw ArgumentError("No such scheme: " + targetName);
}

}  // namespace QuarnCore::Client
