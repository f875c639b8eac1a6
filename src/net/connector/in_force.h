#pragma once

#include <atomic>

namespace QuarnCore::Net {

// Base of a factory of which the one made last is in force, until it ends. Any thread may ask for it.
template <class Factory>
class InForce {
 public:
  InForce(const InForce&) = delete;
  InForce& operator=(const InForce&) = delete;

  static void SetInstance(Factory& factory) { current_ = &factory; }

 protected:
  InForce() { current_ = this; }
  ~InForce() {
    InForce* self = this;
    current_.compare_exchange_strong(self, nullptr);
  }

  template <class Usual>
  static Factory& CurrentOr() {
    if (InForce* factory = current_) return static_cast<Factory&>(*factory);
    static Factory& usual = *new Usual;  // threads may use it until the process ends
    return usual;
  }

 private:
  static inline std::atomic<InForce*> current_{nullptr};
};

}  // namespace QuarnCore::Net
