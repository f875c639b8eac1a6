#pragma once

#include <functional>
#include <map>
#include <mutex>

#include "engine/platform/bridge.h"

namespace QuarnCore::Engine {

// The other side of the bridge for tests. It notes every call. Unless told otherwise it answers a construction with a
// new object, "currentActivity" with one of the class "Activity", and everything else with none.
class RecordingBridge final : public IBridge {
 public:
  // A new one, in the living engine.
  static Ref<RecordingBridge> Install();

  // `member` is "Class.member", or "Class" for its construction.
  void Answer(const std::string& member, Any value);
  void AnswerWith(const std::string& member, std::function<Any(const BridgeCall&)> answer);
  // With an IOError.
  void Fail(const std::string& member, const std::string& message);

  // Since the last call, as "new Class(1, a)", "Class.method(<Activity>, null)" and "Class.field".
  std::vector<std::string> TakeCalls();

  Any Invoke(const BridgeCall& call) override;

 private:
  std::mutex lock_;
  std::map<std::string, std::function<Any(const BridgeCall&)>> answers_;
  std::vector<std::string> calls_;
};

}  // namespace QuarnCore::Engine
