#pragma once

#include "reflection/type.h"

namespace QuarnCore::Protocol {

// On the code constants of a response: the code's text. A text with `Args` is a format whose placeholders {0}, {1}, ...
// are filled from those fields of the response.
struct MessageCodeAttribute : Attribute {
  std::string_view Message;
  std::span<const std::string_view> Args;

  constexpr explicit MessageCodeAttribute(std::string_view message, std::span<const std::string_view> args = {})
      : Message(message), Args(args) {}
  constexpr std::string_view AttributeName() const override { return "MessageCodeAttribute"; }
};

// Between which server tiers a message travels, such as "Logic -> Area".
struct ProtocolRouteAttribute : Attribute {
  std::string_view From;
  std::string_view To;

  constexpr ProtocolRouteAttribute(std::string_view from, std::string_view to) : From(from), To(to) {}
  constexpr std::string_view AttributeName() const override { return "ProtocolRouteAttribute"; }
};

}  // namespace QuarnCore::Protocol
