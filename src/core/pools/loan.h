#pragma once

#include <memory>
#include <typeinfo>
#include <utility>

namespace QuarnCore {

class PoolState;

// What a pool knows of an element of any type.
class PoolElement {
 public:
  PoolElement() = default;
  PoolElement(const PoolElement&) = delete;
  PoolElement& operator=(const PoolElement&) = delete;
  virtual ~PoolElement() = default;
  virtual const std::type_info& Type() const = 0;

  // Ends the loan of `element`. The second form is for destructors: it logs what the first would throw.
  static void GiveBack(PoolElement* element);
  static void GiveBackQuietly(PoolElement* element) noexcept;

 private:
  friend class PoolState;
  std::shared_ptr<PoolState> home_;  // outlives the pool's owner until its last element has come back
  PoolElement* below_ = nullptr;     // while resting: the next one of its stack
};

template <class T>
class PoolElementOf final : public PoolElement {
 public:
  template <class Make>
  explicit PoolElementOf(const Make& make) : value(make()) {}
  const std::type_info& Type() const override { return typeid(T); }

  T value;
};

// Something borrowed from a pool: a list, a map, a buffer, a stream. It goes back exactly once: at `Dispose`, or at
// the end of the scope, also when an error leaves it. A second `Dispose` does nothing. A loan may outlive its pool.
template <class T>
class Loan {
 public:
  Loan() noexcept = default;
  explicit Loan(std::unique_ptr<PoolElementOf<T>> element) noexcept : element_(element.release()) {}
  Loan(Loan&& other) noexcept : element_(std::exchange(other.element_, nullptr)) {}
  Loan& operator=(Loan&& other) noexcept {
    Loan old = std::move(*this);
    element_ = std::exchange(other.element_, nullptr);
    return *this;
  }
  ~Loan() {
    if (element_) PoolElement::GiveBackQuietly(element_);
  }

  void Dispose() {
    if (element_) PoolElement::GiveBack(std::exchange(element_, nullptr));
  }

  // False once it was disposed or moved away.
  explicit operator bool() const { return element_ != nullptr; }
  T& operator*() const { return element_->value; }
  T* operator->() const { return &element_->value; }

 private:
  PoolElementOf<T>* element_ = nullptr;
};

}  // namespace QuarnCore
