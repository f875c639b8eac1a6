#pragma once

#include <atomic>
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <type_traits>
#include <typeinfo>
#include <utility>
#include <vector>

#include "core/values.h"

namespace QuarnCore {

// Names one subscription; a default one names none.
enum class EventToken : std::uint64_t { None = 0 };

// The subscriptions of an event, whatever its handlers take. Any thread may change them, also during a call.
class HandlerList {
 public:
  HandlerList() = default;
  HandlerList(const HandlerList&) = delete;
  HandlerList& operator=(const HandlerList&) = delete;
  ~HandlerList() { Clear(); }

  bool Empty() const { return (list_.load(std::memory_order_relaxed) & ~(kTaken | kClosed)) == 0; }
  void Clear();
  // Also drops each handler that comes later: who is gone keeps nothing alive.
  void Close();
  // False when there is no such subscription. A call under way still reaches the handler.
  bool Unsubscribe(EventToken token);

  // ---- For what is filled again and again, and belongs to who filled it last. A Subscription always stays. ----

  // The last token that any event has given. They only grow.
  static EventToken Latest();
  // If there are handlers since then, they take the place of those that earlier calls have found so.
  void ReplaceFormer(EventToken since);
  // The next handler takes the place of those since then.
  void LetReplace(EventToken since);

 protected:
  friend class Subscription;

  struct Handler {
    virtual ~Handler() = default;
    virtual bool SameAs(const Handler&) const { return false; }
    virtual void DropCallback() = 0;

    // The callback of a Subscription goes when that has ended and no call is inside it.
    bool Enter();
    void Leave();

    EventToken token = EventToken::None;
    bool scoped = false;
    bool former = false;       // goes when ReplaceFormer finds new ones
    bool replaceable = false;  // goes when the event gets the next one
    std::atomic<bool> ended{false};
    std::atomic<int> users{1};  // the Subscription, and the calls under way
  };
  class Entered {
   public:
    explicit Entered(Handler& handler) : handler_(handler), inside_(!handler.scoped || handler.Enter()) {}
    Entered(const Entered&) = delete;
    Entered& operator=(const Entered&) = delete;
    ~Entered() {
      if (inside_ && handler_.scoped) handler_.Leave();
    }
    explicit operator bool() const { return inside_; }

   private:
    Handler& handler_;
    const bool inside_;
  };
  using Handlers = std::vector<std::shared_ptr<Handler>>;

  struct List {
    std::atomic<int> holders{1};
    bool hasReplaceable = false;
    Handlers handlers;
  };

  // The handlers as they stood when it was made. It outlives the event, if need be.
  class Snapshot {
   public:
    explicit Snapshot(const HandlerList& event) : list_(event.Hold()) {}
    Snapshot(const Snapshot&) = delete;
    Snapshot& operator=(const Snapshot&) = delete;
    ~Snapshot() { Drop(list_); }

    std::size_t Size() const { return list_ ? list_->handlers.size() : 0; }
    const std::shared_ptr<Handler>& operator[](std::size_t index) const { return list_->handlers[index]; }

   private:
    List* const list_;
  };

  EventToken Add(std::shared_ptr<Handler> handler);
  bool RemoveSame(const Handler& handler);

 private:
  class Taken;

  List* Hold() const;
  static void Drop(List* list);

  // Bits of the list's address: a thread has taken the list to change or to hold it, and no handler is added any more.
  static constexpr std::uintptr_t kTaken = 1, kClosed = 2;
  mutable std::atomic<std::uintptr_t> list_{0};
};

// A subscription that ends with this object. Once it has ended, even a call under way passes the handler by: the way
// to subscribe for objects that may be destroyed by another handler. What the handler captured is let go. The event may
// be destroyed first.
class Subscription {
 public:
  Subscription() = default;
  explicit Subscription(std::shared_ptr<HandlerList::Handler> handler) : handler_(std::move(handler)) {}
  Subscription(Subscription&& other) noexcept = default;
  Subscription& operator=(Subscription&& other) noexcept {
    End();
    handler_ = std::move(other.handler_);
    return *this;
  }
  ~Subscription() { End(); }

  void End();

 private:
  std::shared_ptr<HandlerList::Handler> handler_;
};

// An event whose handlers return a Result. They are called in subscription order over a snapshot, so that a handler
// may subscribe, unsubscribe and dispose anything, the event included. An error of a handler ends the call.
template <class Result, class... Args>
class EventOf : public HandlerList {
 public:
  // An empty callback is not subscribed.
  template <std::invocable<const Args&...> F>
  EventToken Subscribe(F callback) {
    if constexpr (std::convertible_to<std::nullptr_t, F>) {
      if (!callback) return EventToken::None;
    }
    return Add(Make(std::move(callback)));
  }

  template <std::invocable<const Args&...> F>
  [[nodiscard]] Subscription Listen(F callback) {
    auto handler = Make(std::move(callback));
    handler->scoped = true;
    Add(handler);
    return Subscription(std::move(handler));
  }

  using HandlerList::Unsubscribe;
  // Removes the latest subscription of an equal callback, such as one made by Bind.
  template <std::equality_comparable F>
  requires std::invocable<F, const Args&...>
  bool Unsubscribe(const F& callback) { return RemoveSame(HandlerOf<F>(callback)); }

  // Calls every handler and gives each result to `visit`.
  template <class Visit>
  void Each(Visit visit, const Args&... args) const {
    if (!Empty()) CallAll(visit, args...);
  }

 private:
  // A handler may reset the very reference that was raised; the next one still gets the object.
  template <class T>
  using Held = std::conditional_t<kIsRef<T>, const T, const T&>;

  template <class Visit>
  void CallAll(Visit& visit, Held<Args>... args) const {
    const Snapshot handlers(*this);
    for (std::size_t index = 0; index < handlers.Size(); ++index) {
      auto& handler = static_cast<Callable&>(*handlers[index]);
      const Entered entered(handler);
      if (!entered) continue;
      if constexpr (std::is_void_v<Result>) {
        handler.Call(args...);
      } else {
        visit(handler.Call(args...));
      }
    }
  }

  struct Callable : Handler {
    virtual Result Call(const Args&... args) = 0;
  };

  template <class F>
  struct HandlerOf final : Callable {
    explicit HandlerOf(F f) : callback(std::in_place, std::move(f)) {}
    Result Call(const Args&... args) override { return static_cast<Result>((*callback)(args...)); }
    void DropCallback() override { callback.reset(); }
    bool SameAs(const Handler& other) const override {
      if constexpr (std::equality_comparable<F>) {
        return !this->scoped && typeid(other) == typeid(HandlerOf) &&
               *static_cast<const HandlerOf&>(other).callback == *callback;
      } else {
        return false;
      }
    }
    std::optional<F> callback;
  };

  template <class F>
  static std::shared_ptr<Handler> Make(F callback) {
    return std::shared_ptr<Handler>(static_cast<Handler*>(new HandlerOf<F>(std::move(callback))));
  }
};

// The multicast event: `event(args...)` calls its handlers.
template <class... Args>
class Event : public EventOf<void, Args...> {
 public:
  void operator()(const Args&... args) const {
    this->Each([] {}, args...);
  }
};

// An event that asks its handlers for leave: all are asked, also after a refusal, and all must agree.
template <class... Args>
class VetoEvent : public EventOf<bool, Args...> {
 public:
  bool operator()(const Args&... args) const {
    bool agreed = true;
    this->Each([&](bool answer) { agreed = agreed && answer; }, args...);
    return agreed;
  }
};

// An event that asks its handlers in turn, and takes the last one's answer; none when nobody listens.
template <class Result, class... Args>
class AskEvent : public EventOf<Result, Args...> {
 public:
  std::optional<Result> operator()(const Args&... args) const {
    std::optional<Result> last;
    this->Each([&](Result answer) { last.emplace(std::move(answer)); }, args...);
    return last;
  }
};

// Drops the subscribers of each.
template <class... Events>
void ClearAll(Events&... events) {
  (events.Clear(), ...);
}

// For a struct that holds nothing but events: one that is left out does not compile, for its handlers would keep alive
// what they captured.
template <class Owner, class... Events>
void ClearAllOf(const Owner&, Events&... events) {
  static_assert(sizeof(Owner) == (sizeof(Events) + ...), "The list must name every event of the struct");
  ClearAll(events...);
}

// A handler made of an object and one of its methods. Two of the same object and method are equal, so that
// `event.Unsubscribe(Bind(this, &View::OnHit))` undoes `event.Subscribe(Bind(this, &View::OnHit))`.
// Given a pointer, the object must outlive the subscription; given a Ref, the handler keeps it.
template <class Pointer, class Method>
struct BoundMethod {
  Pointer object;
  Method method;

  template <class... Args>
  auto operator()(Args&&... args) const -> decltype(((*object).*method)(std::forward<Args>(args)...)) {
    return ((*object).*method)(std::forward<Args>(args)...);
  }
  bool operator==(const BoundMethod&) const = default;
};

template <class Class, class Signature>
BoundMethod<Class*, Signature Class::*> Bind(std::type_identity_t<Class>* object, Signature Class::*method) {
  return {object, method};
}
template <class T, class Class, class Signature>
BoundMethod<Ref<Class>, Signature Class::*> Bind(Ref<T> object, Signature Class::*method) {
  return {std::move(object), method};
}

}  // namespace QuarnCore
