#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace QuarnCore {

// A compiled regular expression, with look-ahead and look-behind. Usable from several threads.
class Pattern {
 public:
  // An ArgumentError for a text that is none.
  explicit Pattern(std::string_view pattern);
  ~Pattern();

  // Whether it matches anywhere in the text.
  bool Matches(std::string_view text) const { return !Find(text, 1).empty(); }
  // The texts of the first `most` matches.
  std::vector<std::string> Find(std::string_view text, size_t most = std::string_view::npos) const;
  // The pieces between the matches, empty ones too, and between them what the matches' groups captured.
  std::vector<std::string> Split(std::string_view text) const;
  // In the replacement "$1" stands for a group, "$&" for the match and "$$" for "$".
  std::string Replace(std::string_view text, std::string_view replacement) const;

 private:
  struct Compiled;
  struct Match;

  std::vector<Match> Search(std::string_view text, size_t most) const;

  std::unique_ptr<const Compiled> compiled_;
};

}  // namespace QuarnCore
