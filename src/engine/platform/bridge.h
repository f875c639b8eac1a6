#pragma once

#include <string>
#include <vector>

#include "reflection/any.h"
#include "reflection/described.h"

namespace QuarnCore::Engine {

// An object on the other side of the bridge. It is released with its last Ref.
class BridgeObject : public Object {
 public:
  explicit BridgeObject(std::string className) : Class(std::move(className)) {}

  const std::string Class;

  QUARN_DESCRIBED(BridgeObject);
};

struct BridgeCall {
  enum class Kind { Construct, Method, Field };

  Kind What = Kind::Method;
  std::string Class;
  Ref<BridgeObject> Target;  // none for a static member
  std::string Member;
  std::vector<Any> Arguments;
};

// The other side: Java classes, native libraries and SDKs. It is called from any thread. Values are numbers, flags,
// texts, byte arrays and BridgeObjects; a failure is raised.
class IBridge {
 public:
  virtual ~IBridge() = default;
  virtual Any Invoke(const BridgeCall& call) = 0;
};

// The one way to the platform, from any thread. Until another side is installed, every call is a NotAvailableError.
struct Bridge {
  using Arguments = std::vector<Any>;

  // The engine's own Java class, whose static field "currentActivity" is the activity.
  static constexpr const char* PlayerClass = "com.quarncore.engine.Player";

  // For the life of the engine; none takes it away.
  static void Install(Ref<IBridge> side);

  static Ref<BridgeObject> Construct(std::string className, Arguments arguments = {});
  static Any CallStatic(std::string className, std::string method, Arguments arguments = {});
  static Any ReadStatic(std::string className, std::string field);
  // No target is a NullReferenceError.
  static Any Call(const Ref<BridgeObject>& target, std::string method, Arguments arguments = {});
  static Ref<BridgeObject> CurrentActivity();

  // From the other side: at the start of the next frame the scene object of that name gets the message.
  static void Post(std::string objectName, std::string method, std::string text);

  // ---- For the frame ----
  static void DeliverMessages();
};

}  // namespace QuarnCore::Engine
