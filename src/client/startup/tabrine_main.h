#pragma once

#include <string>

#include "client/adapter/log/game_log.h"
#include "client/config/build_params.h"
#include "engine/frame/routine.h"
#include "engine/scene/component.h"
#include "reflection/described.h"

namespace QuarnCore::GameEvent {
class EventManager;
}

namespace QuarnCore::Client {

// The start-up object, the root of everything the client does. Its creation brings up the log, the paths and the
// scripts' host. At its start it waits for the asset manager and runs "HotUpdate/HotUpdateCtrl.lua"; when that script
// calls `StartGameContinue`, the game starts. In every frame it pumps the network.
class TabrineMain final : public Engine::Component {
 public:
  static constexpr const char* PLAYERPREFS_LANGUAGE_VALUE = "languageValue";

  // None until the engine has created it.
  static Ref<TabrineMain> Instance();

  // Set in the first scene.
  ELogLevel logLevel = ELogLevel::All;
  bool writeLog2File = false;
  Ref<Client::BuildParams> _buildParams = New<Client::BuildParams>();

  bool IsFileResType = true;
  // Of the kind "Client"; none until the game has started.
  Ref<QuarnCore::GameEvent::EventManager> mEventManager;

  const Ref<Client::BuildParams>& BuildParams() const { return _buildParams; }

  void StartGame();
  void CheckAssetUpdate();
  // Once; later calls do nothing. Without new resources the game starts inside this call.
  void StartGameContinue();
  Engine::Routine StartGameWithUpdatedResources();

  // A missing string table or font is logged, and the rest still changes.
  void ChangeLang(const std::string& langCode);
  static std::string GetLanguageCode() { return "zh_CN"; }
  // None is started in test mode.
  void InitializeProjectSdks();

  QUARN_DESCRIBED(TabrineMain);

 private:
  void OnCreate() override;
  void OnStart() override { StartRoutine(WaitForAssets()); }
  void OnUpdate() override;
  void OnPause(bool paused) override;
  void OnFocus(bool focused) override;
  void OnQuit() override;
  void OnDestroy() override;

  Engine::Routine WaitForAssets();

  bool _gameStartRequested = false;
};

}  // namespace QuarnCore::Client
