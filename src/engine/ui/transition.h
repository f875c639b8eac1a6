#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "core/values.h"
#include "engine/frame/frame_time.h"

namespace QuarnCore::Engine::Ui {

class Group;

// A named animation of a group and its children. It runs on game time, and ends with the group.
class Transition : public std::enable_shared_from_this<Transition> {
 public:
  enum class Channel { X, Y, Alpha, Scale, Angle };

  // One value of one widget, moving evenly. It has no effect before its start.
  struct Step {
    std::string Target;  // a path from the group
    Channel Value = Channel::X;
    float From = 0;
    float To = 0;
    float Start = 0;
    float Seconds = 0;
  };

  Transition(std::string name, const Ref<Group>& group) : Name(std::move(name)), group_(group) {}

  const std::string Name;
  std::vector<Step> Steps;
  bool Loops = false;
  // It stands still, and still counts as playing.
  bool Paused = false;

  // From the beginning. `done` is not called when it is stopped or played again before its end.
  void Play(std::function<void()> done = nullptr);
  // The widgets stay as they are.
  void Stop();
  bool IsPlaying() const { return playing_; }

  // ---- For the frame ----
  static void AdvanceAll();

 private:
  void Advance();
  void Apply(Group& group) const;

  const WeakRef<Group> group_;
  std::function<void()> done_;
  Beginning began_;
  float time_ = 0;
  bool playing_ = false;
  bool listed_ = false;
};

}  // namespace QuarnCore::Engine::Ui
