#pragma once

#include <concepts>
#include <cstdint>
#include <exception>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>

namespace QuarnCore {

// Finds `NameOfEnum`, which the folder above offers for described enumerations.
struct EnumNameTag {};

// Any value with a text form, passed on without making the text: numbers, texts, flags, errors, enumerations (their
// name when they are described, else their number) and whatever has a `ToString()`, also behind a pointer. It refers to
// the value, so it lives no longer than the call it is an argument of.
class TextArg {
 public:
  TextArg(std::nullopt_t) {}
  TextArg(const char* text) : TextArg(text ? std::string_view(text) : std::string_view()) {
    if (!text) kind_ = Kind::None;
  }
  TextArg(std::string_view text) : kind_(Kind::Text), text_(text) {}
  TextArg(const std::string& text) : TextArg(std::string_view(text)) {}
  TextArg(const std::optional<std::string>& text) : TextArg(text ? std::string_view(*text) : std::string_view()) {
    if (!text) kind_ = Kind::None;
  }
  TextArg(char letter) : kind_(Kind::Letter), signed_(letter) {}
  TextArg(char16_t unit) : kind_(Kind::Unit), signed_(unit) {}
  TextArg(float number) : kind_(Kind::Single), real_(number) {}
  TextArg(double number) : kind_(Kind::Double), real_(number) {}
  TextArg(const std::exception& error) : kind_(Kind::Error), error_(&error) {}
  TextArg(const std::exception_ptr& error) : kind_(error ? Kind::CaughtError : Kind::None), caught_(&error) {}

  template <std::integral T>
  TextArg(T number) : bytes_(sizeof(T)) {
    if constexpr (std::same_as<T, bool>) {
      kind_ = Kind::Flag, signed_ = number;
    } else if constexpr (std::is_signed_v<T>) {
      kind_ = Kind::Signed, signed_ = number;
    } else {
      kind_ = Kind::Unsigned, unsigned_ = number;
    }
  }

  template <class T>
  requires std::is_enum_v<T> TextArg(const T& value) : TextArg(static_cast<std::underlying_type_t<T>>(value)) {
    if constexpr (requires { NameOfEnum(EnumNameTag(), value); }) {
      kind_ = Kind::Object;
      object_ = {&value, [](const void* it, std::string_view) {
                   return NameOfEnum(EnumNameTag(), *static_cast<const T*>(it));
                 }};
    }
  }

  template <class T>
  requires requires(const T& object) {
    { object.ToString() } -> std::convertible_to<std::string>;
  }
  TextArg(const T& object) : kind_(Kind::Object), object_{&object, &TextOf<T>} {}
  template <class T>
  requires std::constructible_from<TextArg, const T&> TextArg(const T* object) : TextArg(std::nullopt) {
    if (object) *this = TextArg(*object);
  }
  template <class T>
  TextArg(const std::shared_ptr<T>& object) : TextArg(static_cast<const T*>(object.get())) {}

  bool IsNone() const { return kind_ == Kind::None; }
  // The error this value is, if it is one, in whichever form it was given.
  const std::exception* Error() const { return kind_ == Kind::Error ? error_ : nullptr; }
  const std::exception_ptr* CaughtError() const { return kind_ == Kind::CaughtError ? caught_ : nullptr; }

  // Appends the text form; none appends nothing. A culture gives numbers its own decimal point.
  void AppendTo(std::string& text, const std::locale* culture = nullptr) const;
  std::string ToString() const;
  // Numbers take "F" and "N" with their decimals, whole ones "D" and "X" with their fewest digits, and zeros such as
  // "00.0"; objects take the formats of their own `ToString`. A format that the value does not know is ignored.
  std::string ToString(std::string_view format, const std::locale* culture = nullptr) const;

 private:
  template <class T>
  static std::string TextOf(const void* it, std::string_view format) {
    const T& object = *static_cast<const T*>(it);
    if constexpr (requires { std::string(object.ToString(format)); }) {
      if (!format.empty()) return object.ToString(format);
    }
    return object.ToString();
  }

  std::optional<std::string> FormattedNumber(std::string_view format) const;

  enum class Kind : uint8_t {
    None,
    Text,
    Letter,
    Unit,
    Flag,
    Signed,
    Unsigned,
    Single,
    Double,
    Error,
    CaughtError,
    Object
  };

  Kind kind_ = Kind::None;
  uint8_t bytes_ = 0;  // of an integer
  union {
    std::string_view text_{};
    int64_t signed_;
    uint64_t unsigned_;
    double real_;
    const std::exception* error_;
    const std::exception_ptr* caught_;
    struct {
      const void* it;
      std::string (*text)(const void*, std::string_view format);
    } object_;
  };
};

// Replaces "{0}", "{1}" ... by the arguments at those positions; "{{" and "}}" stand for one brace. "{0,8}" pads on
// the left, "{0,-8}" on the right, and "{0:F1}" gives the argument a format.
// Raises a FormatError for any other brace and for a position past the arguments.
std::string FormatText(std::string_view format, std::span<const TextArg> args, const std::locale* culture = nullptr);

template <class... Args>
std::string FormatText(std::string_view format, const Args&... args) {
  const TextArg list[] = {TextArg(args)..., TextArg(std::nullopt)};
  return FormatText(format, std::span<const TextArg>(list, sizeof...(args)));
}

}  // namespace QuarnCore
