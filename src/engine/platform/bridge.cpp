/*
 * Carries calls to the installed side of the bridge and brings messages back. Construct,
 * CallStatic, ReadStatic and Call each fill in a BridgeCall and send it through Cross, which runs
 * it on the caller's thread. Messages go the other way: Post queues them, and DeliverMessages
 * hands them to scene objects by name. The side has a lock because Install can replace it while
 * others call.
 */
#include "engine/platform/bridge.h"

#include <mutex>

#include "core/threading/message_queue.h"
#include "engine/frame/per_engine.h"
#include "engine/frame_loop.h"
#include "engine/log/engine_log.h"
#include "engine/not_available.h"
#include "engine/scene/scene_object.h"
#include "reflection/type.h"

namespace QuarnCore::Engine {

QUARN_DESCRIBE(BridgeObject) {
  d.Class("QuarnCore.Engine.BridgeObject", Base<Object>);
}

namespace {

struct BridgeMessage {
  std::string objectName;
  std::string method;
  std::string text;
};

struct BridgeState {
  // Returns its own Ref, so the call runs outside the lock and the side stays alive even if
  // another is installed meanwhile.
  Ref<IBridge> Side() {
    const std::lock_guard guard(lock);
    return side;
  }

  std::mutex lock;
  Ref<IBridge> side;
  MessageQueue<BridgeMessage> messages;
};

Any Cross(const BridgeCall& call) {
  // The state is asked for only when a frame loop exists; without one, the caller gets the same
  // NotAvailableError as without a side.
  const Ref<IBridge> side = FrameLoop::Exists() ? PerEngine<BridgeState>().Side() : nullptr;
  if (!side) FailNotAvailable(call.Member.empty() ? call.Class : call.Class + "." + call.Member);
  return side->Invoke(call);
}

}  // namespace

void Bridge::Install(Ref<IBridge> side) {
  BridgeState& state = PerEngine<BridgeState>();
  const std::lock_guard guard(state.lock);
  // The former side ends up in the parameter, which outlives the guard, so it is released after
  // the lock is.
  state.side.swap(side);
}

Ref<BridgeObject> Bridge::Construct(std::string className, Arguments arguments) {
  // The member stays empty, so a failure names the class alone.
  return Cross({BridgeCall::Kind::Construct, std::move(className), nullptr, {}, std::move(arguments)})
      .As<Ref<BridgeObject>>();
}

Any Bridge::CallStatic(std::string className, std::string method, Arguments arguments) {
  return Cross({BridgeCall::Kind::Method, std::move(className), nullptr, std::move(method), std::move(arguments)});
}

Any Bridge::ReadStatic(std::string className, std::string field) {
  return Cross({BridgeCall::Kind::Field, std::move(className), nullptr, std::move(field), {}});
}

Any Bridge::Call(const Ref<BridgeObject>& target, std::string method, Arguments arguments) {
  const std::string& className = target->Class;
  return Cross({BridgeCall::Kind::Method, className, target, std::move(method), std::move(arguments)});
}

Ref<BridgeObject> Bridge::CurrentActivity() {
  return ReadStatic(PlayerClass, "currentActivity").As<Ref<BridgeObject>>();
}

void Bridge::Post(std::string objectName, std::string method, std::string text) {
  PerEngine<BridgeState>().messages.Enqueue({std::move(objectName), std::move(method), std::move(text)});
}

// The text may hold a token, so it stays out of the log.
void Bridge::DeliverMessages() {
  PerEngine<BridgeState>().messages.ProcessMessages([](const BridgeMessage& message) {
    const Ref<SceneObject> receiver = SceneObject::Find(message.objectName);
    // A message without a receiver, or one that the receiver does not take, is dropped with a
    // warning and not tried again.
    if (!receiver || !receiver->Send(message.method, message.text)) {
      EngineLog::Warning("Nobody takes the message " + message.method + " for " + message.objectName);
    }
  });
}

}  // namespace QuarnCore::Engine
