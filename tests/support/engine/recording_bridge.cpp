/*
 * Stands in for the platform bridge: it writes down each call as text and replies with what the
 * test has set. Answers are keyed by class and member, or by the class alone for a constructor.
 * One lock guards the answers and the calls, so both can be used from several threads.
 */
#include "support/engine/recording_bridge.h"

#include "reflection/text/parser.h"

namespace QuarnCore::Engine {
namespace {

// Tries the narrow cases first. Objects show only their class, as in "<Activity>", strings appear
// without quotes, and a value the parser cannot write becomes "?".
std::string ArgumentText(const Any& argument) {
  if (argument.IsNull()) return "null";
  if (Ref<BridgeObject> object; argument.TryGet(object)) return "<" + object->Class + ">";
  if (std::string text; argument.TryGet(text)) return text;
  return Parser::ObjectToString(argument).value_or("?");
}

// A method reads "Class.member(1, text)" and a constructor "new Class(1)". A field is its bare
// name, without arguments.
std::string CallText(const BridgeCall& call, const std::string& member) {
  if (call.What == BridgeCall::Kind::Field) return member;
  std::string text = (call.What == BridgeCall::Kind::Construct ? "new " : "") + member + "(";
  for (size_t i = 0; i < call.Arguments.size(); ++i) text += (i > 0 ? ", " : "") + ArgumentText(call.Arguments[i]);
  return text + ")";
}

}  // namespace

Ref<RecordingBridge> RecordingBridge::Install() {
  auto bridge = New<RecordingBridge>();
  // Set before the bridge is installed, so the first call already finds an activity.
  bridge->Answer(std::string(Bridge::PlayerClass) + ".currentActivity", New<BridgeObject>("Activity"));
  Bridge::Install(bridge);
  return bridge;
}

void RecordingBridge::Answer(const std::string& member, Any value) {
  AnswerWith(member, [value = std::move(value)](const BridgeCall&) { return value; });
}

void RecordingBridge::AnswerWith(const std::string& member, std::function<Any(const BridgeCall&)> answer) {
  const std::lock_guard guard(lock_);
  answers_[member] = std::move(answer);
}

void RecordingBridge::Fail(const std::string& member, const std::string& message) {
  // The error is thrown out of Invoke after the call was written down, so TakeCalls still shows
  // it.
  AnswerWith(member, [message](const BridgeCall&) -> Any { throw IOError(message); });
}

std::vector<std::string> RecordingBridge::TakeCalls() {
  const std::lock_guard guard(lock_);
  return std::exchange(calls_, {});
}

Any RecordingBridge::Invoke(const BridgeCall& call) {
  const bool constructs = call.What == BridgeCall::Kind::Construct;
  const std::string member = constructs ? call.Class : call.Class + "." + call.Member;
  std::unique_lock guard(lock_);
  calls_.push_back(CallText(call, member));
  // Copied so that it can run after the unlock, which lets an answer call this bridge again. For
  // an unknown member the lookup adds an empty function, which counts as no answer.
  const auto answer = answers_[member];
  guard.unlock();
  if (answer) return answer(call);
  // With no answer set, a constructor still yields an object of its class, and other calls yield
  // null.
  return constructs ? Any(New<BridgeObject>(call.Class)) : Any();
}

}  // namespace QuarnCore::Engine
