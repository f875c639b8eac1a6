#pragma once

#include <memory>
#include <typeinfo>
#include <utility>

namespace QuarnCore {

class PoolState;

// An element of a pool, whatever it holds.
class PoolElement {
 public:
  PoolElement() = default;
  PoolElement(const PoolElement&) = delete;
  PoolElement& operator=(const PoolElement&) = delete;
  virtual ~PoolElement() = default;
  virtual const std::type_info& Type() const = 0;

 private:
  friend class PoolState;
  friend class LoanBase;
  std::shared_ptr<PoolState> home_;  // where it goes back to; lives until its last element has come back
  PoolElement* below_ = nullptr;     // while it rests: the next one of its stack
};

// What every loan does, whatever it holds.
class LoanBase {
 public:
  LoanBase(const LoanBase&) = delete;
  LoanBase& operator=(const LoanBase&) = delete;

  // Gives the element back. A second call does nothing.
  void Dispose() {
    if (element_) GiveBack();
  }
  // False once it was given back or moved away.
  explicit operator bool() const { return element_ != nullptr; }

 protected:
  LoanBase() noexcept = default;
  explicit LoanBase(PoolElement* element) noexcept : element_(element) {}
  ~LoanBase() {
    if (element_) GiveBackQuietly();
  }
  void Swap(LoanBase& other) noexcept {
    std::swap(element_, other.element_);
    std::swap(given_back_, other.given_back_);
  }

  PoolElement* element_ = nullptr;

 private:
  friend class PoolState;
  void GiveBack();
  void GiveBackQuietly() noexcept;  // for destructors: logs what GiveBack throws

  bool given_back_ = false;
};

// Something borrowed from a pool: a list, a map, a buffer, a stream. It goes back exactly once: at `Dispose`, or at
// the end of the scope, also when an error leaves it. A loan may outlive its pool.
template <class T>
class Loan : public LoanBase {
 public:
  class Element final : public PoolElement {
   public:
    template <class Make>
    explicit Element(const Make& make) : value(make()) {}
    const std::type_info& Type() const override { return typeid(T); }

    T value;
  };

  Loan() noexcept = default;
  explicit Loan(PoolElement* element) noexcept : LoanBase(element) {}  // of a pool whose elements are T
  Loan(Loan&& other) noexcept { Swap(other); }
  Loan& operator=(Loan&& other) noexcept {
    Loan taken(std::move(other));
    Swap(taken);
    return *this;
  }

  T& operator*() const { return static_cast<Element*>(element_)->value; }
  T* operator->() const { return &**this; }
};

}  // namespace QuarnCore
