#include "client/config/build_params.h"

#include "reflection/type.h"

namespace QuarnCore::Client {

QUARN_DESCRIBE_ENUM(UseSourceState) {
  d.Enum("DataMgr+UseSourceState");
  QUARN_VALUE(Null);
  QUARN_VALUE(Normal);
  QUARN_VALUE(MiniGame);
  QUARN_VALUE(MiniGame_NoGuide);
}

QUARN_DESCRIBE(BuildParams) {
  d.Class("BuildParams", Base<Engine::Asset>);
  QUARN_FIELD(isABMode);
  QUARN_FIELD(productLine);
  QUARN_FIELD(isDebug);
  QUARN_FIELD(development);
  QUARN_FIELD(version);
  QUARN_FIELD(bundleName);
  QUARN_FIELD(bundleID);
  QUARN_FIELD(enableMerlow);
  QUARN_FIELD(enableTindle);
  QUARN_FIELD(configID);
  QUARN_FIELD(clearAB);
  QUARN_FIELD(removeDefineSymbols);
  QUARN_FIELD(addDefineSymbols);
  QUARN_FIELD(accountID);
  QUARN_FIELD(productName);
  QUARN_FIELD(keyStore, Mark::Secret);
  QUARN_FIELD(enableRask);
  QUARN_FIELD(isAAB);
  QUARN_FIELD(userSourceState);
  QUARN_FIELD(miniGameType);
  QUARN_FIELD(account_tjAppKey, Mark::Secret);
  QUARN_FIELD(account_tjAppScret, Mark::Secret);
  QUARN_FIELD(account_ttAppId);
  QUARN_FIELD(account_productCode);
  QUARN_FIELD(account_alpKey, Mark::Secret);
}

}  // namespace QuarnCore::Client
