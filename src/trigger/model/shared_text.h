#pragma once

#include <string>
#include <string_view>

#include "reflection/type.h"

namespace QuarnCore::EventTrigger {

// The text of a script: possibly none, never changed, and shared by its copies. It stays the same object on its way
// through an Any, which is how a variable tells a text that is set again from one that was built anew.
class SharedText {
 public:
  SharedText() = default;
  SharedText(std::nullptr_t) {}
  SharedText(const char* text) : SharedText(std::string(text)) {}
  SharedText(std::string text);
  SharedText(const Text& text);

  explicit operator bool() const { return text_ != nullptr; }
  // A NullReferenceError for none.
  const std::string& operator*() const { return *text_; }
  // Empty for none.
  std::string_view View() const { return text_ ? std::string_view(*text_) : std::string_view(); }
  Text AsText() const { return text_ ? Text(*text_) : std::nullopt; }

  // By content; none equals only none.
  bool operator==(const SharedText& other) const { return bool(*this) == bool(other) && View() == other.View(); }

 private:
  friend struct AnyTraits<SharedText>;
  Ref<std::string> text_;
};

// Empty for none.
inline std::string_view ViewOf(const Text& text) {
  return text ? std::string_view(*text) : std::string_view();
}

// Whether a variable that holds `held` stays unchanged when it is set to `value`: none again, or the very same text,
// unit, item or flag. A number, boolean or position is new at each evaluation.
inline bool IsSameValueObject(const Any& held, const Any& value) {
  return held.IsNull() ? value.IsNull() : held.Address() && held.Address() == value.Address();
}

}  // namespace QuarnCore::EventTrigger

// To descriptions, streams and XML it is a text like any other.
namespace QuarnCore {

template <>
struct AnyTraits<EventTrigger::SharedText> {
  static Any Put(EventTrigger::SharedText value);
  static bool Take(const Any& any, EventTrigger::SharedText& out);
};

template <>
struct Detail::TypeKey<EventTrigger::SharedText> : TypeKey<std::string> {};

template <>
struct Detail::SlotOf<EventTrigger::SharedText> {
  static constexpr SlotOps Make() {
    return {&TypeOf<std::string>, &GetValue<EventTrigger::SharedText>, &SetValue<EventTrigger::SharedText>, true};
  }
};

}  // namespace QuarnCore
