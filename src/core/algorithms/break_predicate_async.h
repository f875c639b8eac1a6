#pragma once

#include <functional>
#include <future>

namespace QuarnCore {

// A BreakPredicate whose answer comes later. It is kept while its visit goes on, so it owns its callable.
template <class T, class... Extra>
using BreakPredicateAsync = std::function<std::future<bool>(T, Extra...)>;

}  // namespace QuarnCore
