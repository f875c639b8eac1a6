#include "core/event.h"

#include <algorithm>
#include <thread>

namespace QuarnCore {
namespace {

std::atomic<std::uint64_t> latest{0};

// Those that go, for the caller to let go of once the event is free again.
template <class Handlers, class Goes>
Handlers TakeOut(Handlers& handlers, const Goes& goes) {
  const auto first = std::stable_partition(handlers.begin(), handlers.end(), [&](auto& it) { return !goes(*it); });
  Handlers taken(std::make_move_iterator(first), std::make_move_iterator(handlers.end()));
  handlers.erase(first, handlers.end());
  return taken;
}

}  // namespace

// The list of an event while this thread alone may change or hold it. No handler is called, compared or destroyed
// meanwhile: its captures may lead back to the event.
class HandlerList::Taken {
 public:
  explicit Taken(const HandlerList& event) : event_(event) {
    std::uintptr_t seen = event.list_.load(std::memory_order_relaxed);
    for (;;) {
      if (seen & kTaken) {
        std::this_thread::yield();
        seen = event.list_.load(std::memory_order_relaxed);
      } else if (event.list_.compare_exchange_weak(seen, seen | kTaken, std::memory_order_acquire)) {
        break;
      }
    }
    list = reinterpret_cast<List*>(seen & ~kClosed);
    closed_ = seen & kClosed;
  }
  Taken(const Taken&) = delete;
  Taken& operator=(const Taken&) = delete;
  ~Taken() {
    event_.list_.store(reinterpret_cast<std::uintptr_t>(list) | (closed_ ? kClosed : 0), std::memory_order_release);
  }

  // The handlers to change: a copy while a call under way holds the present ones.
  Handlers& Own() {
    if (!list) {
      list = new List;
    } else if (list->holders.load(std::memory_order_acquire) > 1) {
      auto copy = std::make_unique<List>();
      copy->handlers = list->handlers;
      copy->hasReplaceable = list->hasReplaceable;
      Drop(list);
      list = copy.release();
    }
    return list->handlers;
  }

  void Close() { closed_ = true; }
  bool IsClosed() const { return closed_; }

  List* list;

 private:
  const HandlerList& event_;
  bool closed_;
};

bool HandlerList::Handler::Enter() {
  int seen = users.load();
  do {
    if (ended || seen == 0) return false;
  } while (!users.compare_exchange_weak(seen, seen + 1));
  return true;
}

void HandlerList::Handler::Leave() {
  if (--users == 0) DropCallback();
}

void Subscription::End() {
  if (const auto handler = std::move(handler_)) {
    handler->ended = true;
    handler->Leave();
  }
}

void HandlerList::Clear() {
  List* old = nullptr;
  if (!Empty()) {
    Taken taken(*this);
    std::swap(old, taken.list);
  }
  Drop(old);
}

void HandlerList::Close() {
  Taken(*this).Close();
  Clear();
}

EventToken HandlerList::Add(std::shared_ptr<Handler> handler) {
  const EventToken token = handler->token = EventToken{++latest};

  Handlers gone;
  Taken taken(*this);
  if (taken.IsClosed()) return EventToken::None;
  Handlers& handlers = taken.Own();
  const bool replaces = !handler->scoped && std::exchange(taken.list->hasReplaceable, false);
  if (replaces || handlers.size() == handlers.capacity()) {
    gone = TakeOut(handlers, [=](const Handler& it) { return it.ended || (replaces && it.replaceable); });
  }
  handlers.push_back(std::move(handler));
  return token;
}

bool HandlerList::Unsubscribe(EventToken token) {
  if (token == EventToken::None || Empty()) return false;
  std::shared_ptr<Handler> removed;
  Taken taken(*this);
  if (!taken.list) return false;
  const Handlers& present = taken.list->handlers;
  const auto found = std::find_if(present.begin(), present.end(), [&](auto& it) { return it->token == token; });
  if (found == present.end()) return false;

  const auto index = found - present.begin();
  Handlers& handlers = taken.Own();
  removed = std::move(handlers[index]);
  handlers.erase(handlers.begin() + index);
  if (handlers.empty()) Drop(std::exchange(taken.list, nullptr));
  return true;
}

EventToken HandlerList::Latest() {
  return EventToken{latest.load()};
}

void HandlerList::ReplaceFormer(EventToken since) {
  if (Empty()) return;
  Handlers gone;
  Taken taken(*this);
  const auto isNew = [&](const auto& handler) { return !handler->scoped && handler->token > since; };
  if (!taken.list || std::ranges::none_of(taken.list->handlers, isNew)) return;
  // A call may lie within another, as when a row's renderer fills a list in it: both have found what the inner one did.
  gone = TakeOut(taken.Own(), [=](const Handler& it) { return it.former && it.token <= since; });
  for (const auto& handler : taken.list->handlers) handler->former = isNew(handler);
}

void HandlerList::LetReplace(EventToken since) {
  if (Empty()) return;
  Taken taken(*this);
  if (!taken.list) return;
  for (const auto& handler : taken.list->handlers) {
    if (handler->scoped || handler->token <= since) continue;
    handler->replaceable = taken.list->hasReplaceable = true;
  }
}

bool HandlerList::RemoveSame(const Handler& handler) {
  const Snapshot present(*this);
  for (std::size_t index = present.Size(); index-- > 0;) {
    if (present[index]->SameAs(handler) && Unsubscribe(present[index]->token)) return true;
  }
  return false;
}

HandlerList::List* HandlerList::Hold() const {
  Taken taken(*this);
  if (taken.list) taken.list->holders.fetch_add(1, std::memory_order_relaxed);
  return taken.list;
}

void HandlerList::Drop(List* list) {
  if (list && list->holders.fetch_sub(1, std::memory_order_acq_rel) == 1) delete list;
}

}  // namespace QuarnCore
