#pragma once

#include <span>
#include <string_view>

namespace QuarnCore {

// What is attached to a class or member. Marks are literal values, so that compile-time readers get them for nothing.
struct Attribute {
  // The short name of the attribute's class.
  constexpr virtual std::string_view AttributeName() const = 0;
};

namespace Mark {
// The class is plain data: bytes, files and scripts may name it to have it created. Derived classes are data too.
struct DataType final : Attribute {
  constexpr std::string_view AttributeName() const override { return "DataAttribute"; }
};
// The class is never made by itself, although C++ could make it. Derived classes are not abstract by this.
struct AbstractType final {};
// The field never travels on the wire and is not cloned.
struct NotWrittenType final : Attribute {
  constexpr std::string_view AttributeName() const override { return "NotWrittenAttribute"; }
};
// The field is a password, token or key: dumps and logs show that it is set, not what it holds.
struct SecretType final : Attribute {
  constexpr std::string_view AttributeName() const override { return "SecretAttribute"; }
};
inline constexpr DataType Data{};
inline constexpr AbstractType Abstract{};
inline constexpr NotWrittenType NotWritten{};
inline constexpr SecretType Secret{};
}  // namespace Mark

using Attributes = std::span<const Attribute* const>;

template <class A>
const A* FindAttribute(const Attributes& attributes) {
  for (const Attribute* attribute : attributes) {
    if (auto found = dynamic_cast<const A*>(attribute)) return found;
  }
  return nullptr;
}

}  // namespace QuarnCore
