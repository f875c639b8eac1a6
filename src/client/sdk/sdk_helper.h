#pragma once

#include <string>

#include "client/sdk/platform_values.h"
#include "engine/scene/component.h"
#include "reflection/described.h"

namespace QuarnCore::Client::sdkHelper {

// The store SDK, used while the channel SDK is off. Requests are static calls on one Java class, whose errors are the
// caller's; results come as messages to whichever scene object carries the component. All instances share the
// callbacks, and each request replaces those of its kind. In test mode no request leaves.
class SdkHelper final : public Engine::Component {
 public:
  // The Java side. It doesn't ask for test mode.
  struct SdkHollenSupportAndroid {
    static constexpr const char* JavaClass = "sdk.sdkHelper";

    static void init() {}
    // Logs out.
    static void exit();
  };

  // It is on no scene object.
  static Ref<SdkHelper> getInstance();
  void init() {}

  // In test mode these three answer at once: with an error, with "{}", and by cancelling.
  void Login(TextAction listener, TextAction errListener);
  void QueryWithProducts(const Any& skus, TextAction listener);
  void PayWithProductID(const Text& productId, const Text& tip, TextAction listener, TextAction errListener,
                        TextAction cancelListener);

  void LogOut();
  void LogChange();
  void saveAccountData(const Text& serverID, const Text& roleId, const Text& roleName, int32_t level,
                       const Text& version);
  void BugReport(const Text& serverID, const Text& roleId, const Text& roleName, int32_t level, const Text& version);
  void UserCenter(const Text& serverID, const Text& roleId, const Text& roleName, int32_t level, const Text& version);
  void AppReview(const Text& serverID, const Text& roleId, const Text& roleName, int32_t level, const Text& version);
  void evtTrack(const Text& eventName);
  void QueryPendingTransaction(const Text& info);

  // ---- Messages ----
  void loginBack(const std::string& info);
  void logOutBack(const std::string& info);
  void paySucBack(const std::string& info);
  void payFailBack(const std::string& info);
  void QueryWithProductsBack(const std::string& info);

  QUARN_DESCRIBED(SdkHelper);
};

}  // namespace QuarnCore::Client::sdkHelper
