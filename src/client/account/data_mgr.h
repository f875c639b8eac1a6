#pragma once

#include <string>

#include "client/account/server_data.h"
#include "client/account/user_data.h"
#include "client/config/build_params.h"

namespace Tabrine::Core::Data {
struct ClientRoleData;
}

namespace QuarnCore::Client {

// The logged-in account. The login road keeps the first four, to come back with them.
struct AccountData {
  Text ServerAddress, Token, ServerID, Account;
  Text Password, Sign;
  uint64_t TimeStamp = 0;
  Text CheckCode;
  int32_t LoginType = 0;
  Text SdkExpansion, SdkVersion, SdkToken, ApnsID;
  Ref<ServerInfo> CurSrvInfo;
  Text CurPlayerId;
};

struct LoginData {
  static inline Text NoticeBoard;

  LoginData() { NoticeBoard = "NoticeBoard Content"; }
  void Update(float /*delta*/) {}
};

struct ClientInfo {
  Text userAgent, network, deviceId, deviceType, deviceModel, region, channel, subChannel;
  Text clientVersion, sdkVersion, sdkName, userSource1, userSource2, platformAcount;
};

// The shop's classification table: its key, and its path among the data tables.
struct UserDataKey {
  static constexpr const char* ShopClassificationKey = "shopclassificationName";
  static constexpr const char* ShopClassificationPath = "shop/shopclassification";
};

struct PlayerData {
  static PlayerData& Instance();

  Ref<Tabrine::Core::Data::ClientRoleData> s2c_role;
};

// What the client knows between screens of the account and the role. Each record is made at its first use. Main thread
// only; it lasts as long as the engine.
class DataMgr {
 public:
  using UseSourceState = Client::UseSourceState;

  static DataMgr& Instance();
  static std::string AbbreviationUseSourceState(UseSourceState state);

  Text UseSource = "MiniGame";

  const Ref<Client::AccountData>& AccountData() { return Made(account_); }
  const Ref<Client::LoginData>& LoginData() { return Made(login_); }
  const Ref<Client::UserData>& UserData() { return Made(user_); }

  void InitNetWork() { UserData(); }
  void Update(float /*deltaTime*/) {}
  // For a new login the role's data is emptied and dropped.
  void Clear(bool reLogin, bool reConnect);

 private:
  template <class Record>
  static const Ref<Record>& Made(Ref<Record>& record) {
    if (!record) record = New<Record>();
    return record;
  }

  Ref<Client::AccountData> account_;
  Ref<Client::LoginData> login_;
  Ref<Client::UserData> user_;
};

}  // namespace QuarnCore::Client
