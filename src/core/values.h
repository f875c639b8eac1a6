#pragma once

#include <memory>
#include <optional>
#include <string>

namespace QuarnCore {

// Text is UTF-8 in a std::string. `Text` is used where none and empty differ: on the wire, in records, in files.
// An unpaired surrogate is kept as its own three bytes, so that it survives a round trip.
using Text = std::optional<std::string>;

// Class objects, lists, maps and arrays held by records are shared, counted and may be none.
// A copy of the holder shares them; only a clone makes new ones.
template <class T>
using Ref = std::shared_ptr<T>;
template <class T>
using WeakRef = std::weak_ptr<T>;

template <class T, class... Args>
Ref<T> New(Args&&... args) {
  return std::make_shared<T>(std::forward<Args>(args)...);
}

}  // namespace QuarnCore
