/*
 * Turns a component's callbacks into short strings for one listener, so a test can record their
 * order or act inside them. The listener gets the probe itself and can reach its object. Near
 * compares positions with a small tolerance.
 */
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/physics/physics.h"
#include "engine/scene/scene_object.h"

namespace QuarnCore::Engine {

using Texts = std::vector<std::string>;

// Hands each notification to a function, by its name in lower case without "On".
class Probe final : public Component {
 public:
  using Listener = std::function<void(Probe& probe, const std::string& call)>;

  // `order` is what ExecutionOrder reports, so several probes can be given different places in the
  // engine's order.
  explicit Probe(Listener listener, int32_t order = 0) : listener_(std::move(listener)), order_(order) {}
  int32_t ExecutionOrder() const override { return order_; }

 private:
  void OnCreate() override { listener_(*this, "create"); }
  void OnEnable() override { listener_(*this, "enable"); }
  void OnStart() override { listener_(*this, "start"); }
  void OnFixedStep() override { listener_(*this, "fixed"); }
  void OnUpdate() override { listener_(*this, "update"); }
  void OnLateUpdate() override { listener_(*this, "late"); }
  void OnGui() override { listener_(*this, "gui"); }
  void OnDisable() override { listener_(*this, "disable"); }
  void OnDestroy() override { listener_(*this, "destroy"); }
  void OnPause(bool paused) override { listener_(*this, paused ? "pause" : "resume"); }
  void OnFocus(bool focused) override { listener_(*this, focused ? "focus" : "blur"); }
  void OnQuit() override { listener_(*this, "quit"); }
  // "trigger enter Other".
  void OnOverlap(const Overlap& overlap) override {
    // Indexed by the value of `When`, so the order must be that of its enum: enter, stay, exit. A
    // lasting touch that is no trigger, with an object named Wall, gives "contact stay Wall".
    constexpr const char* kStages[] = {" enter ", " stay ", " exit "};
    // The inner parentheses join the stage to the name first, which makes a std::string; two plain
    // C strings could not be added.
    listener_(*this, (overlap.IsTrigger ? "trigger" : "contact") +
                         (kStages[static_cast<int>(overlap.When)] + overlap.Other->Name()));
  }
  // Stays arrive through a callback of their own and are sent on, so they take the same text form.
  void OnOverlapStay(const Overlap& overlap) override { OnOverlap(overlap); }

  const Listener listener_;
  const int32_t order_;
};

// For EXPECT_PRED2.
inline bool Near(const Vector3& a, const Vector3& b) {
  // The limit itself is excluded: a distance of 0.001 passes and 0.002 does not.
  return Vector3::Distance(a, b) < 0.002f;
}

}  // namespace QuarnCore::Engine
