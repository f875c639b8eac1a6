#include "resources/http/uri.h"

#include <algorithm>
#include <charconv>

#include "core/errors.h"
#include "core/text/encoding.h"

namespace QuarnCore::Http {

namespace {

bool IsControl(unsigned char letter) {
  return letter < ' ' || letter == 0x7f;
}

// The text in lower case, when it holds nothing but ASCII letters, digits and the given marks.
bool TryTakeName(std::string_view text, std::string_view marks, std::string& name) {
  for (const char letter : text) {
    const char lower = letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter + ('a' - 'A')) : letter;
    const bool plain = (lower >= 'a' && lower <= 'z') || (lower >= '0' && lower <= '9');
    if (!plain && marks.find(lower) == std::string_view::npos) return false;
    name += lower;
  }
  return !name.empty();
}

}  // namespace

Uri::Uri(std::string_view text) {
  if (Parse(text)) return;
  const auto shown = std::find_if(text.begin(), text.end(), [](char it) { return it == '?' || IsControl(it); });
  throw FormatError("Invalid URI : " + std::string(text.begin(), shown));
}

std::optional<Uri> Uri::TryParse(std::string_view text) {
  Uri uri;
  return uri.Parse(text) ? std::optional(uri) : std::nullopt;
}

bool Uri::Parse(std::string_view text) {
  if (std::any_of(text.begin(), text.end(), IsControl)) return false;
  text = text.substr(0, text.find('#'));
  const size_t scheme_end = text.find("://");
  if (scheme_end == std::string_view::npos || !TryTakeName(text.substr(0, scheme_end), "+-.", scheme_)) return false;
  text.remove_prefix(scheme_end + 3);

  const size_t query = std::min(text.find('?'), text.size());
  const size_t path = std::min(text.find('/'), query);
  path_ = path < query ? CUtils::EscapeAsUri(text.substr(path, query - path)) : "/";
  query_ = CUtils::EscapeAsUri(text.substr(query));
  return ParseAuthority(text.substr(0, path));
}

bool Uri::ParseAuthority(std::string_view authority) {
  authority.remove_prefix(authority.rfind('@') + 1);
  const size_t colon = authority.ends_with(']') ? std::string_view::npos : authority.rfind(':');
  if (colon != std::string_view::npos && colon + 1 < authority.size()) {
    const char* end = authority.data() + authority.size();
    if (std::from_chars(authority.data() + colon + 1, end, port_).ptr != end || port_ < 1 || port_ > 65535) {
      return false;
    }
  }
  const std::string_view host = authority.substr(0, colon);
  return TryTakeName(host, host.starts_with('[') && host.ends_with(']') ? "[]:." : "-._", host_);
}

std::string Uri::BareHost() const {
  return host_.starts_with('[') ? host_.substr(1, host_.size() - 2) : host_;
}

std::string Uri::ToString() const {
  return scheme_ + "://" + host_ + (Port() == DefaultPort() ? "" : ":" + std::to_string(port_)) + path_;
}

}  // namespace QuarnCore::Http
