/*
 * Registers the channel SDK, the store SDK and the reporting SDK with the Lua binder. Scripts
 * reach them under the strings given here, so a rename in C++ alone leaves the scripts' names as
 * they are.
 */
#include "client/bindings/script_classes.h"
#include "client/sdk/channel/tolva_sdk_mgr.h"
#include "client/sdk/sdk_helper.h"
#include "client/sdk/vessik_sdk.h"
#include "lua/binder.h"

namespace QuarnCore::Client {

void BindSdks(Lua::Binder& binder) {
  using sdkHelper::SdkHelper;
  // Only isInitSuccess is given a setter, so it is the one property of this class that a script
  // can assign.
  binder.Class<TolvaSDKMgr>("TolvaSDKMgr")
      .Constructor<>()
      .StaticProperty("Instance", &TolvaSDKMgr::Instance)
      .StaticProperty("isTolvaSDK", &TolvaSDKMgr::isTolvaSDK)
      .StaticProperty("isInitSuccess", &TolvaSDKMgr::isInitSuccess, &TolvaSDKMgr::SetIsInitSuccess)
      .Static("ReportRole", &TolvaSDKMgr::ReportRole);
  // The description of SdkHelper supplies the class name, so none is passed; the calls below add
  // the requests to it.
  binder
      .Described<SdkHelper>()  // with its message receivers
      .Static("getInstance", &SdkHelper::getInstance)
      .Method("init", &SdkHelper::init)
      .Method("Login", &SdkHelper::Login)
      .Method("LogOut", &SdkHelper::LogOut)
      .Method("LogChange", &SdkHelper::LogChange)
      .Method("saveAccountData", &SdkHelper::saveAccountData)
      .Method("BugReport", &SdkHelper::BugReport)
      .Method("UserCenter", &SdkHelper::UserCenter)
      .Method("evtTrack", &SdkHelper::evtTrack)
      .Method("AppReview", &SdkHelper::AppReview)
      .Method("QueryWithProducts", &SdkHelper::QueryWithProducts)
      .Method("QueryPendingTransaction", &SdkHelper::QueryPendingTransaction)
      .Method("PayWithProductID", &SdkHelper::PayWithProductID);
  // The property and the function share one setter: assigning permissionCallback and calling
  // requestPermission both replace the same stored callback, and the later one counts.
  binder.Class<VessikSdk>("VessikSdk")
      .StaticProperty("Instance", &VessikSdk::Instance)
      .StaticProperty("permissionCallback", &VessikSdk::permissionCallback, &VessikSdk::requestPermission)
      .Static("requestPermission", &VessikSdk::requestPermission)
      .Static("reportActive", &VessikSdk::reportActive)
      .Static("reportRegister", &VessikSdk::reportRegister)
      .Static("reportLogin", &VessikSdk::reportLogin)
      .Static("reportCreateRole", &VessikSdk::reportCreateRole)
      .Static("reportOrder", &VessikSdk::reportOrder)
      .Static("reportRecharge", &VessikSdk::reportRecharge)
      .Static("reportCustom", &VessikSdk::reportCustom);
}

}  // namespace QuarnCore::Client
