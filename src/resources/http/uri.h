#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace QuarnCore::Http {

// An absolute URL: scheme://host[:port][/path][?query]. Scheme and host are in lower case; blanks and letters outside
// ASCII in path and query are escaped. A user name and a fragment are dropped.
class Uri {
 public:
  // A FormatError for any other text, and for one with a line break or another control character.
  Uri(std::string_view text);
  Uri(const std::string& text) : Uri(std::string_view(text)) {}
  Uri(const char* text) : Uri(std::string_view(text)) {}
  static std::optional<Uri> TryParse(std::string_view text);

  const std::string& Scheme() const { return scheme_; }
  bool IsHttpOrHttps() const { return scheme_ == "http" || scheme_ == "https"; }
  // An IPv6 address stands in its brackets in the first, without them in the second.
  const std::string& Host() const { return host_; }
  std::string BareHost() const;
  // That of the scheme when the URL names none.
  int32_t Port() const { return port_ ? port_ : DefaultPort(); }
  const std::string& AbsolutePath() const { return path_; }
  // With its "?", or empty.
  const std::string& Query() const { return query_; }
  std::string PathAndQuery() const { return path_ + query_; }

  std::string AbsoluteUri() const { return ToString() + query_; }
  // Without the query, which may hold a token: the form for logs.
  std::string ToString() const;

 private:
  Uri() = default;
  bool Parse(std::string_view text);
  bool ParseAuthority(std::string_view authority);
  int32_t DefaultPort() const { return scheme_ == "https" ? 443 : 80; }

  std::string scheme_;
  std::string host_;
  int32_t port_ = 0;
  std::string path_;
  std::string query_;
};

}  // namespace QuarnCore::Http
