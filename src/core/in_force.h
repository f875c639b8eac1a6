#pragma once

#include <atomic>
#include <utility>

namespace QuarnCore {

// Base of what the whole process has one of and a game may replace, such as a factory. The one made last is in force
// while it lives; without one the usual is. Any thread may ask for it.
//
// A game makes its own as `InForce<Own> own(arguments);`, since others may see it only while it is complete: a base
// class would show it before the rest of it is there.
template <class Kind>
class Replaceable {
 public:
  Replaceable(const Replaceable&) = delete;
  Replaceable& operator=(const Replaceable&) = delete;
  virtual ~Replaceable() = default;

  static void SetInstance(Kind& instance) { current_ = &instance; }

 protected:
  Replaceable() = default;

  // The usual one is made when it is first needed, and lives until the process ends.
  template <class Usual, class... Args>
  static Kind& CurrentOr(const Args&... arguments);

 private:
  template <class Own>
  friend class InForce;

  static void Withdraw(Kind& instance) {
    Kind* expected = &instance;
    current_.compare_exchange_strong(expected, nullptr);
  }
  virtual void MustBeMadeAsInForce() const = 0;

  static inline std::atomic<Kind*> current_{nullptr};
};

namespace Detail {

// What may be made of `Own`. By itself it is not in force.
template <class Own>
class Complete : public Own {
 public:
  template <class... Args>
  explicit Complete(Args&&... arguments) : Own(std::forward<Args>(arguments)...) {}

 private:
  void MustBeMadeAsInForce() const final {}
};

}  // namespace Detail

template <class Own>
class InForce final : public Detail::Complete<Own> {
 public:
  template <class... Args>
  explicit InForce(Args&&... arguments) : Detail::Complete<Own>(std::forward<Args>(arguments)...) {
    Own::SetInstance(*this);
  }
  ~InForce() override { Own::Withdraw(*this); }
};

template <class Kind>
template <class Usual, class... Args>
Kind& Replaceable<Kind>::CurrentOr(const Args&... arguments) {
  if (Kind* instance = current_) return *instance;
  static Kind& usual = *new Detail::Complete<Usual>(arguments...);
  return usual;
}

}  // namespace QuarnCore
