#pragma once

#include <atomic>
#include <utility>

namespace QuarnCore::Net {

// Base of a factory of which the one made last is in force, until it ends. Any thread may ask for it, but not while a
// game makes its own: that is in force before it is complete.
template <class Factory>
class InForce {
 public:
  InForce(const InForce&) = delete;
  InForce& operator=(const InForce&) = delete;

  static void SetInstance(Factory& factory) { current_ = &factory; }

 protected:
  InForce() {
    if (!std::exchange(is_making_usual_, false)) current_ = this;
  }
  ~InForce() {
    InForce* self = this;
    current_.compare_exchange_strong(self, nullptr);
  }

  template <class Usual>
  static Factory& CurrentOr() {
    if (InForce* factory = current_) return static_cast<Factory&>(*factory);
    static Factory& usual = []() -> Factory& {
      is_making_usual_ = true;  // other threads get it only through `usual`, when it is complete
      return *new Usual;        // and may use it until the process ends
    }();
    return usual;
  }

 private:
  static inline std::atomic<InForce*> current_{nullptr};
  static inline thread_local bool is_making_usual_ = false;
};

}  // namespace QuarnCore::Net
