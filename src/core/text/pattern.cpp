/*
 * Runs regular expressions with ICU over UTF-8 text. The constructor compiles the expression once;
 * Search does the matching and returns byte offsets and captured groups, from which Find, Split
 * and Replace build their results. ICU calls do nothing once their status holds a failure, so one
 * CheckPattern after several calls is enough.
 */
#include "core/text/pattern.h"

#include <unicode/regex.h>

#include "core/errors.h"
#include "core/values.h"

namespace QuarnCore {
namespace {

// Also serves failures during a search, which is why Compiled keeps the expression's text.
void CheckPattern(UErrorCode status, std::string_view pattern) {
  if (U_FAILURE(status)) {
    throw ArgumentError("Not a regular expression: \"" + std::string(pattern) + "\" (" + u_errorName(status) + ")");
  }
}

void AppendReplacement(std::string& out, std::string_view replacement, const std::vector<Text>& groups) {
  for (size_t at = 0; at < replacement.size(); ++at) {
    const char next = replacement[at] == '$' && at + 1 < replacement.size() ? replacement[at + 1] : '\0';
    // Characters below '0', the '\0' for "no next" among them, wrap to a huge number and fail the
    // test for 9. A single digit counts: "$12" is group 1 followed by "2", and "$0" is the whole
    // match.
    const size_t group = next == '&' ? 0 : static_cast<size_t>(next - '0');
    if (next == '$') {
      out += replacement[at++];
    } else if (group <= 9 && group < groups.size()) {
      // A group that took no part in the match adds nothing.
      out += groups[group].value_or("");
      ++at;
    } else {
      // A "$" before an unknown group stays, and the next round copies its digit.
      out += replacement[at];
    }
  }
}

}  // namespace

struct Pattern::Compiled {
  std::string text;
  std::unique_ptr<icu::RegexPattern> regex;
};

struct Pattern::Match {
  size_t begin, end;         // in bytes
  // Text holds no value for a group that took no part, unlike one that matched an empty piece.
  std::vector<Text> groups;  // the first is the whole match
};

Pattern::Pattern(std::string_view pattern) {
  UErrorCode status = U_ZERO_ERROR;
  UParseError where;
  const auto units = icu::UnicodeString::fromUTF8({pattern.data(), static_cast<int32_t>(pattern.size())});
  std::unique_ptr<icu::RegexPattern> regex(icu::RegexPattern::compile(units, where, status));
  CheckPattern(status, pattern);
  compiled_.reset(new Compiled{std::string(pattern), std::move(regex)});
}

// Defined here because the unique_ptr needs the complete Compiled to delete it.
Pattern::~Pattern() = default;

auto Pattern::Search(std::string_view text, size_t most) const -> std::vector<Match> {
  UErrorCode status = U_ZERO_ERROR;
  // Positions in this UText are byte offsets, so they can be used with substr. It is declared
  // before the matcher that reads from it and so outlives it.
  const icu::LocalUTextPointer input(utext_openUTF8(nullptr, text.data(), static_cast<int64_t>(text.size()), &status));
  // Each call has its own matcher, since that holds the state of a search; the shared compiled
  // expression does not change.
  const std::unique_ptr<icu::RegexMatcher> matcher(compiled_->regex->matcher(status));
  CheckPattern(status, compiled_->text);
  matcher->reset(input.getAlias());

  std::vector<Match> matches;
  // The count is tested first, so that Matches stops after one match. A failure also ends the
  // loop, and the check behind it tells that from "no more matches".
  while (matches.size() < most && matcher->find(status)) {
    Match match{static_cast<size_t>(matcher->start64(status)), static_cast<size_t>(matcher->end64(status)), {}};
    for (int32_t group = 0; group <= matcher->groupCount(); ++group) {
      const int64_t begin = matcher->start64(group, status);
      match.groups.push_back(begin < 0 ? Text() : Text(text.substr(begin, matcher->end64(group, status) - begin)));
    }
    matches.push_back(std::move(match));
  }
  CheckPattern(status, compiled_->text);
  return matches;
}

std::vector<std::string> Pattern::Find(std::string_view text, size_t most) const {
  std::vector<std::string> found;
  for (Match& match : Search(text, most)) found.push_back(std::move(*match.groups[0]));
  return found;
}

std::vector<std::string> Pattern::Split(std::string_view text) const {
  std::vector<std::string> pieces;
  size_t done = 0;
  for (const Match& match : Search(text, std::string_view::npos)) {
    // With "(\d)", "a1b" gives "a", "1", "b". Without a match the whole text is the one piece.
    pieces.emplace_back(text.substr(done, match.begin - done));
    for (size_t group = 1; group < match.groups.size(); ++group) {
      if (match.groups[group]) pieces.push_back(*match.groups[group]);
    }
    done = match.end;
  }
  pieces.emplace_back(text.substr(done));
  return pieces;
}

std::string Pattern::Replace(std::string_view text, std::string_view replacement) const {
  std::string out;
  size_t done = 0;
  for (const Match& match : Search(text, std::string_view::npos)) {
    out += text.substr(done, match.begin - done);
    AppendReplacement(out, replacement, match.groups);
    done = match.end;
  }
  return out += text.substr(done);
}

}  // namespace QuarnCore
