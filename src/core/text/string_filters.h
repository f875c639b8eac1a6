#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace QuarnCore {

class Pattern;

// Decides by include and exclude patterns, "+pattern;-pattern;...", whether a text passes. Patterns are regular
// expressions that match anywhere in the text; no sign means include. Exclusion wins; without an include pattern
// everything not excluded passes. Usable from several threads.
class StringFilters {
 public:
  // The pattern syntax explained, in the language of the tools that show it.
  static const std::string_view USAGE;

  // An ArgumentError for a piece that is no regular expression.
  explicit StringFilters(std::string_view pattern);

  bool Accept(std::string_view text) const;
  static std::string Usage();  // USAGE without the line breaks around it

 private:
  using Patterns = std::vector<std::shared_ptr<const Pattern>>;

  Patterns filters_add;
  Patterns filters_dec;
};

}  // namespace QuarnCore
