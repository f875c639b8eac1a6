#pragma once

#include <span>
#include <string>
#include <string_view>

namespace QuarnCore::EventTrigger {

// Fills a designer's format: "{0}", "{0,8}" padded on the left, "{0,-8}" on the right; what follows a ":" has no effect
// on a text; "{{" and "}}" are one brace. A FormatError for any other brace and for a position past the arguments.
// Each run of the format's own text is put between `open` and `close`.
std::string FormatComposite(std::string_view format, std::span<const std::string> args, std::string_view open = {},
                            std::string_view close = {});

}  // namespace QuarnCore::EventTrigger
