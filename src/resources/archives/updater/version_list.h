#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "core/values.h"
#include "resources/http/uri.h"

namespace QuarnCore::MPQ::Updater {

// The list of what a server publishes. Its line form:
//
//   BEGIN
//   md5 : size : key [:user text]
//   END
//
// Its XML form: <any><Entries><Entry key="" md5="" size="" user=""/></Entries></any>. An entry that holds <SubEntries>
// is told of only through each <SubEntry>.
struct VersionList {
  using VersionTextEntryAction =
      std::function<void(const std::string& key, const std::string& md5, int64_t fsize, const Text& userdata)>;
  using VersionTextSubEntryAction = std::function<void(const std::string& parent, const std::string& key,
                                                       const std::string& md5, int64_t fsize, const Text& userdata)>;

  static constexpr std::string_view VERSION_TEXT_BEGIN = "BEGIN";
  static constexpr std::string_view VERSION_TEXT_END = "END";
  static constexpr char Separator = '/';

  // Trimmed. An answer with an error status is an IOError.
  static std::string FetchVersionText(const Http::Uri& url);
  static bool IsLineForm(std::string_view text);
  // False for a text in neither form. A line with a size that is no number is an error; such an XML entry is skipped.
  static bool TryForEachVersionTextEntrys(std::string_view text, const VersionTextEntryAction& action,
                                          const VersionTextSubEntryAction& subaction = nullptr);
};

}  // namespace QuarnCore::MPQ::Updater
