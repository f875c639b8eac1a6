/*
 * Gives each engine its own account and player records, and turns the source state into its short
 * name.
 */
#include "client/account/data_mgr.h"

#include "engine/frame/per_engine.h"

namespace QuarnCore::Client {

PlayerData& PlayerData::Instance() {
  return Engine::PerEngine<PlayerData>();
}

DataMgr& DataMgr::Instance() {
  return Engine::PerEngine<DataMgr>();
}

std::string DataMgr::AbbreviationUseSourceState(UseSourceState state) {
  switch (state) {
    case UseSourceState::Null:
      return "at";
    case UseSourceState::Normal:
      return "cd_nomg";
    case UseSourceState::MiniGame:
      return "mg";
    case UseSourceState::MiniGame_NoGuide:
      return "cd";
  }
  // Reached only by a value outside the four named states.
  return "errorusersource";
}

void DataMgr::Clear(bool reLogin, bool reConnect) {
  // Emptied before it is dropped, since others may still hold the record.
  if (user_) user_->Clear(reLogin, reConnect);
  if (reLogin) user_ = nullptr;
}

}  // namespace QuarnCore::Client
