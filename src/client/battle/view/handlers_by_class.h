#pragma once

#include <functional>
#include <vector>

#include "reflection/any.h"

namespace QuarnCore::Client::Battles {

// Handlers of messages, each for one exact class: none hears of a class derived from its own.
class HandlersByClass {
 public:
  // The first one for a class stays.
  template <class T>
  void Regist(std::function<void(const T&)> handler) {
    if (Find(TypeOf<T>())) return;
    entries_.push_back({&TypeOf<T>(), [handler = std::move(handler)](const Object& message) {
                          handler(static_cast<const T&>(message));
                        }});
  }

  void Handle(const Object& message) const {
    if (const Entry* entry = Find(message.RuntimeType())) entry->handle(message);
  }

 private:
  struct Entry {
    const Type* type;
    std::function<void(const Object&)> handle;
  };

  const Entry* Find(const Type& type) const {
    for (const Entry& entry : entries_) {
      if (entry.type == &type) return &entry;
    }
    return nullptr;
  }

  std::vector<Entry> entries_;  // few enough to be searched
};

}  // namespace QuarnCore::Client::Battles
