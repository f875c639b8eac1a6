#pragma once

#include "engine/assets/asset.h"
#include "reflection/described.h"

namespace QuarnCore::Client {

// Where the players of a build come from.
enum class UseSourceState : int32_t { Null = -1, Normal = 0, MiniGame = 1, MiniGame_NoGuide = 2 };
QUARN_DESCRIBED_ENUM(UseSourceState);

// The data asset that says how the program was built. The start-up object carries it, and scripts read it.
struct BuildParams final : Engine::Asset {
  static constexpr const char* AssetPath = "Assets/BuildParams.asset";

  bool isABMode = false;
  Text productLine;
  bool isDebug = false;
  bool development = false;
  Text version;
  Text bundleName;
  Text bundleID;
  bool enableMerlow = false;
  bool enableTindle = false;
  Text configID;
  bool clearAB = false;
  Text removeDefineSymbols;
  Text addDefineSymbols;
  int32_t accountID = 0;
  Text productName;
  Text keyStore;
  bool enableRask = false;
  bool isAAB = false;
  UseSourceState userSourceState = UseSourceState::Normal;
  int32_t miniGameType = 0;
  Text account_tjAppKey;
  Text account_tjAppScret;
  Text account_ttAppId;
  Text account_productCode;
  Text account_alpKey;

  QUARN_DESCRIBED(BuildParams);
};

}  // namespace QuarnCore::Client
