#pragma once

#include <atomic>
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <type_traits>
#include <typeinfo>
#include <utility>
#include <vector>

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

  bool Empty() const { return (list_.load(std::memory_order_relaxed) & ~kTaken) == 0; }
  void Clear();
  // False when there is no such subscription. A call under way still reaches the handler.
  bool Unsubscribe(EventToken token);

 protected:
  friend class Subscription;

  struct Handler {
    virtual ~Handler() = default;
    virtual bool SameAs(const Handler&) const { return false; }

    EventToken token = EventToken::None;
    std::atomic<bool> ended{false};
  };
  using Handlers = std::vector<std::shared_ptr<Handler>>;

  struct List {
    std::atomic<int> holders{1};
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

  // The lowest bit of the list's address is set while a thread has taken the list to change or to hold it.
  static constexpr std::uintptr_t kTaken = 1;
  mutable std::atomic<std::uintptr_t> list_{0};
};

// A subscription that ends with this object. Once it has ended, even a call under way passes the handler by: the way
// to subscribe for objects that may be destroyed by another handler. The event may be destroyed first.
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

  void End() {
    if (handler_) handler_->ended = true;
    handler_.reset();
  }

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
    if constexpr (std::constructible_from<F, std::nullptr_t>) {
      if (!callback) return EventToken::None;
    }
    return Add(Make(std::move(callback)));
  }

  template <std::invocable<const Args&...> F>
  [[nodiscard]] Subscription Listen(F callback) {
    auto handler = Make(std::move(callback));
    Add(handler);
    return Subscription(std::move(handler));
  }

  using HandlerList::Unsubscribe;
  // Removes the latest subscription of an equal callback.
  template <std::equality_comparable F>
  requires std::invocable<F, const Args&...>
  bool Unsubscribe(const F& callback) { return RemoveSame(HandlerOf<F>(callback)); }

  // Calls every handler and gives each result to `visit`.
  template <class Visit>
  void Each(Visit visit, const Args&... args) const {
    if (Empty()) return;
    const Snapshot handlers(*this);
    for (std::size_t index = 0; index < handlers.Size(); ++index) {
      auto& handler = static_cast<Callable&>(*handlers[index]);
      if (handler.ended) continue;
      if constexpr (std::is_void_v<Result>) {
        handler.Call(args...);
      } else {
        visit(handler.Call(args...));
      }
    }
  }

 private:
  struct Callable : Handler {
    virtual Result Call(const Args&... args) = 0;
  };

  template <class F>
  struct HandlerOf final : Callable {
    explicit HandlerOf(F f) : callback(std::move(f)) {}
    Result Call(const Args&... args) override { return static_cast<Result>(callback(args...)); }
    bool SameAs(const Handler& other) const override {
      if constexpr (std::equality_comparable<F>) {
        return typeid(other) == typeid(HandlerOf) && static_cast<const HandlerOf&>(other).callback == callback;
      } else {
        return false;
      }
    }
    F callback;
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

}  // namespace QuarnCore
