#pragma once

#include <cstddef>
#include <cstring>
#include <span>
#include <tuple>

#include "core/event.h"
#include "lua/arguments.h"
#include "lua/callback.h"

// One function, property or event of a bound class, and the code that calls it for a script.
namespace QuarnCore::Lua {

struct Member {
  // Reads the arguments from the bottom of the stack, the object first; answers how many results it pushed.
  int (*Run)(lua_State* L, const Member& member) = nullptr;
  std::span<const Parameter> Parameters;
  alignas(void*) std::byte Target[2 * sizeof(void*)] = {};  // a function or member pointer
  const ClassInfo* Class = nullptr;                         // for members that come from a description
  const Parameter* Result = nullptr;                        // for listings; null when the code does not tell

  template <class F>
  F As() const {
    F target;
    std::memcpy(&target, Target, sizeof(F));
    return target;
  }
};

template <class... A>
inline constexpr Parameter kParameters[] = {Argument<A>::kParameter..., Parameter{}};

template <class... A>
constexpr std::span<const Parameter> ParametersOf() {
  return {kParameters<A...>, sizeof...(A)};
}

// Holds an argument, or the room for an extra result.
template <class A>
struct Slot {
  decltype(Argument<A>::Read(nullptr, 0)) value;
  Slot(lua_State* L, int& next) : value(Argument<A>::Read(L, next++)) {}
  decltype(auto) Get() { return static_cast<decltype(value)&&>(value); }
  int Push(lua_State*) { return 0; }
};
template <class A>
requires Argument<A>::kIsOut struct Slot<A> {
  std::remove_reference_t<A> value{};
  Slot(lua_State*, int&) {}
  A Get() { return value; }
  int Push(lua_State* L) {
    PushResult(L, value);
    return 1;
  }
};

template <class R, class... A, class F>
int RunWithOuts(lua_State* L, const F& call) {
  int next = 1;
  std::tuple<Slot<A>...> slots{Slot<A>(L, next)...};
  return std::apply(
      [&](auto&... slot) {
        int results = 0;
        if constexpr (std::is_void_v<R>) {
          call(slot.Get()...);
        } else {
          PushResult<R>(L, call(slot.Get()...));
          results = 1;
        }
        return (results + ... + slot.Push(L));
      },
      slots);
}

// Every kind of function as a member. `Self` is the class it is bound to, which a method of a base class becomes part
// of.
template <class F>
Member MakeMember(F target, int (*run)(lua_State*, const Member&), std::span<const Parameter> parameters,
                  const Parameter* result = nullptr) {
  static_assert(sizeof(F) <= sizeof(Member::Target));
  Member member;
  member.Run = run;
  member.Parameters = parameters;
  member.Result = result;
  std::memcpy(member.Target, &target, sizeof(F));
  return member;
}

template <class... A>
inline constexpr bool kHasOuts = (Argument<A>::kIsOut || ...);

// The code that calls a method or a function of type F for a script.
template <class F, class R, class Self, class... A>
struct MethodCode {
  static int Run(lua_State* L, const Member& member) {
    const Owner kept = OwnerAt(L, 1);  // the call may run a script that lets go of the object
    if constexpr (kHasOuts<A...>) {
      return RunWithOuts<R, Self&, A...>(L, [target = member.As<F>()](Self& self, auto&&... a) -> R {
        return (self.*target)(std::forward<decltype(a)>(a)...);
      });
    } else {
      return Call(L, member.As<F>(), std::index_sequence_for<A...>());
    }
  }
  template <size_t... I>
  static int Call(lua_State* L, F target, std::index_sequence<I...>) {
    Self& self = Argument<Self&>::Read(L, 1);
    if constexpr (std::is_void_v<R>) {
      (self.*target)(Argument<A>::Read(L, static_cast<int>(I) + 2)...);
      return 0;
    } else {
      PushResult<R>(L, (self.*target)(Argument<A>::Read(L, static_cast<int>(I) + 2)...));
      return 1;
    }
  }
};

template <class R, class... A>
struct FunctionCode {
  using F = R (*)(A...);
  static int Run(lua_State* L, const Member& member) {
    constexpr bool kTakesObjects = ((Argument<A>::kParameter.Kind == Shape::Object) || ...);
    const Owner kept = kTakesObjects ? OwnerAt(L, 1) : nullptr;
    if constexpr (kHasOuts<A...>) {
      return RunWithOuts<R, A...>(L, member.As<F>());
    } else {
      return Call(L, member.As<F>(), std::index_sequence_for<A...>());
    }
  }
  template <size_t... I>
  static int Call(lua_State* L, F target, std::index_sequence<I...>) {
    if constexpr (std::is_void_v<R>) {
      target(Argument<A>::Read(L, static_cast<int>(I) + 1)...);
      return 0;
    } else {
      PushResult<R>(L, target(Argument<A>::Read(L, static_cast<int>(I) + 1)...));
      return 1;
    }
  }
};

template <class Self, class R, class C, class... A>
Member MemberOf(R (C::*method)(A...)) {
  using F = R (Self::*)(A...);
  return MakeMember<F>(method, &MethodCode<F, R, Self, A...>::Run, ParametersOf<Self&, A...>(), &kResult<R>);
}
template <class Self, class R, class C, class... A>
Member MemberOf(R (C::*method)(A...) const) {
  using F = R (Self::*)(A...) const;
  return MakeMember<F>(method, &MethodCode<F, R, Self, A...>::Run, ParametersOf<Self&, A...>(), &kResult<R>);
}
template <class Self, class R, class... A>
Member MemberOf(R (*function)(A...)) {
  return MakeMember(function, &FunctionCode<R, A...>::Run, ParametersOf<A...>(), &kResult<R>);
}
// A function that looks at its arguments itself.
template <class Self>
Member MemberOf(void (*function)(Arguments&)) {
  return MakeMember(
      function,
      [](lua_State* L, const Member& member) {
        Arguments arguments(L);
        member.As<void (*)(Arguments&)>()(arguments);
        return arguments.Results();
      },
      ParametersOf<Rest>());
}
template <class Self, class F>
requires std::is_class_v<F> Member MemberOf(F lambda) {
  return MemberOf<Self>(+lambda);
}

// ---- fields ----

template <class Self, class F, class C>
Member GetterOf(F C::*field) {
  using Target = F Self::*;
  return MakeMember(
      static_cast<Target>(field),
      [](lua_State* L, const Member& member) {
        const Owner* owner = nullptr;
        Self* self = ReadPointer<Self>(L, 1, &owner);
        if (!self) ThrowWrongClass(L, 1, ClassOf<Self>());
        const F& value = self->*member.As<Target>();
        if constexpr (BoundObject<F> && !std::is_copy_constructible_v<F>) {
          // A part keeps its whole alive, which may lie in the script's value itself.
          PushShared(L, owner ? *owner : Owner(New<Reference>(L, 1)), const_cast<F*>(&value));
        } else {
          PushResult(L, value);
        }
        return 1;
      },
      ParametersOf<Self&>(), &kResult<F>);
}

template <class Self, class F, class C>
Member SetterOf(F C::*field) {
  using Target = F Self::*;
  return MakeMember(
      static_cast<Target>(field),
      [](lua_State* L, const Member& member) {
        Argument<Self&>::Read(L, 1).*member.As<Target>() = Argument<F>::Read(L, 2);
        return 0;
      },
      ParametersOf<Self&, F>());
}

template <class F>
Member GetterOf(F* variable) {
  return MakeMember(
      variable,
      [](lua_State* L, const Member& member) {
        PushResult<const F&>(L, *member.As<F*>());
        return 1;
      },
      {}, &kResult<F>);
}

template <class F>
Member SetterOf(F* variable) {
  return MakeMember(
      variable,
      [](lua_State* L, const Member& member) {
        *member.As<F*>() = Argument<F>::Read(L, 1);
        return 0;
      },
      ParametersOf<F>());
}

// Equality of structures; one of another class is just unequal.
template <class T>
Member EqualityMember() {
  return MakeMember(
      0,
      [](lua_State* L, const Member&) {
        const auto* a = static_cast<const T*>(FindObject(L, 1, ClassOf<T>()));
        const auto* b = static_cast<const T*>(FindObject(L, 2, ClassOf<T>()));
        PushBoolean(L, a && b && *a == *b);
        return 1;
      },
      {}, &kResult<bool>);
}

// ---- events: a method that takes "+" or "-" and a function ----

// Whether "+" stands there, and not "-".
bool ReadSign(lua_State* L, int index);
// Fails without a function.
Ref<Function> ReadHandler(lua_State* L, int index);

template <class R, class... A>
void Subscribe(EventOf<R, A...>& event, bool adds, Ref<Function> handler) {
  Callback<R(const A&...)> callback(std::move(handler));
  if (adds) {
    event.Subscribe(std::move(callback));
  } else {
    event.Unsubscribe(callback);
  }
}

template <class R, class... A>
constexpr const Parameter* PartsOf(const EventOf<R, A...>*) {
  return kCallbackParts<R(A...)>;
}
template <class E>
inline constexpr Parameter kEvent{Shape::Event, false, nullptr, nullptr, PartsOf(static_cast<const E*>(nullptr))};

template <class Self, class E, class C>
Member EventMember(E C::*event) {
  using Target = E Self::*;
  return MakeMember(
      static_cast<Target>(event),
      [](lua_State* L, const Member& member) {
        const bool adds = ReadSign(L, 2);
        Subscribe(Argument<Self&>::Read(L, 1).*member.As<Target>(), adds, ReadHandler(L, 3));
        return 0;
      },
      {}, &kEvent<E>);
}

template <class E>
inline constexpr Parameter kHandler{Shape::Function, false, nullptr, nullptr, PartsOf(static_cast<const E*>(nullptr))};
template <class Self, class E>
inline constexpr Parameter kHandlerParameters[] = {Argument<Self&>::kParameter, kHandler<E>};

// A method that takes only the function, and always adds or always removes it.
template <bool kAdds, class Self, class E, class C>
Member HandlerMember(E C::*event) {
  using Target = E Self::*;
  return MakeMember(
      static_cast<Target>(event),
      [](lua_State* L, const Member& member) {
        Subscribe(Argument<Self&>::Read(L, 1).*member.As<Target>(), kAdds, ReadHandler(L, 2));
        return 0;
      },
      kHandlerParameters<Self, E>);
}

}  // namespace QuarnCore::Lua
