#pragma once

#include <cstdint>

namespace QuarnCore::Game3D::Host {

// How often moving bodies may push others in one step. In a crowd each push starts others, nearly without end. It is
// counted and not timed, so that every machine ends at the same push.
//
// Each object has a few pushes of its own. What it needs beyond them comes from a stock that all share, so a heap in
// one place does not hold up the others.
class PushBudget {
 public:
  void BeginStep() { *this = {}; }
  void BeginObject() { own_ = kOwn; }
  // False when there is none left.
  bool Take() {
    int32_t& left = own_ > 0 ? own_ : shared_;
    return left > 0 && left-- > 0;
  }

 private:
  // Fights of thousands in the open stay below them. A dense melee takes all there are: with more, its bodies part a
  // little sooner, but its steps take longer than they last.
  static constexpr int32_t kOwn = 50;
  static constexpr int32_t kShared = 2'000;

  int32_t own_ = kOwn;
  int32_t shared_ = kShared;
};

}  // namespace QuarnCore::Game3D::Host
