#pragma once

#include "core/function_ref.h"

// The callbacks of the system's visits and searches. They are called once per element, in the visit's own order; the
// first true stops it. A visit that was never stopped reports false, or the default element.
namespace QuarnCore {

namespace Detail {

// Appends the types to a callback's arguments; the last one becomes its output.
template <class Signature, class... Rest>
struct WithOutput;
template <class... Args, class R>
struct WithOutput<bool(Args...), R> {
  using type = FunctionRef<bool(Args..., R&)>;
};
template <class... Args, class Next, class... Rest>
struct WithOutput<bool(Args...), Next, Rest...> : WithOutput<bool(Args..., Next), Rest...> {};

}  // namespace Detail

// (element, up to four further values): true stops at this element.
template <class T, class... Extra>
using BreakPredicate = FunctionRef<bool(T, Extra...)>;

// TryGetPredicate<T, R>, TryGetPredicate<T, A1, R> and so on: the same with an output that is filled when it stops.
template <class T, class... ExtraThenOutput>
using TryGetPredicate = typename Detail::WithOutput<bool(T), ExtraThenOutput...>::type;

}  // namespace QuarnCore
