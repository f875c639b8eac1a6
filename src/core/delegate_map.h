#pragma once

#include <algorithm>
#include <any>
#include <concepts>
#include <optional>
#include <vector>

#include "core/disposable.h"
#include "core/errors.h"
#include "core/values.h"

namespace QuarnCore {

// Remembers which callback was subscribed in place of a handler, so that knowing the handler is enough to unsubscribe.
// A handler is a callback that can be compared, such as one made by Bind. For one thread.
class DelegateMap : public Disposable {
 public:
  // Calls its handler, and equals only its own copies.
  template <class F>
  struct Wrapper {
    Ref<F> handler;

    template <class Arg>
    requires std::invocable<F&, Arg>
    auto operator()(Arg&& arg) const { return (*handler)(std::forward<Arg>(arg)); }
    bool operator==(const Wrapper& other) const { return handler == other.handler; }
  };

  // Gives `a_value`. A handler that is there already is a DuplicateKeyError.
  template <std::equality_comparable F, class Stored>
  Stored Add(F value, Stored a_value) {
    if (Find(value) != eventMap.end()) throw DuplicateKeyError("An item with the same key has already been added.");
    eventMap.push_back({std::move(value), a_value});
    return a_value;
  }
  template <std::equality_comparable F>
  Wrapper<F> AddWrap(F value) {
    return Add(value, Wrapper<F>{New<F>(value)});
  }

  // Forgets the handler, and gives its callback if that is a Stored; without one named, the wrapper of AddWrap.
  template <class Stored = void, std::equality_comparable F>
  auto Remove(F value) {
    using Wanted = std::conditional_t<std::is_void_v<Stored>, Wrapper<F>, Stored>;
    std::optional<Wanted> removed;
    if (const auto entry = Find(value); entry != eventMap.end()) {
      if (const auto* stored = std::any_cast<Wanted>(&entry->stored)) removed.emplace(*stored);
      eventMap.erase(entry);
    }
    return removed;
  }

 protected:
  void Disposing() override { eventMap.clear(); }

 private:
  struct Entry {
    std::any handler;
    std::any stored;
  };

  template <class F>
  std::vector<Entry>::iterator Find(const F& value) {
    return std::ranges::find_if(eventMap, [&](const Entry& entry) {
      const F* handler = std::any_cast<F>(&entry.handler);
      return handler && *handler == value;
    });
  }

  std::vector<Entry> eventMap;  // callbacks can be compared, but not hashed
};

}  // namespace QuarnCore
