#include "resources/archives/updater/version_list.h"

#include <optional>

#include "core/collections/array.h"
#include "core/text/strict_numbers.h"
#include "core/text/text_utils.h"
#include "data/xml/xml_nodes.h"
#include "data/xml/xml_util.h"
#include "resources/http/web_client.h"

namespace QuarnCore::MPQ::Updater {
namespace {

std::string KeyOf(std::string_view listed) {
  return CUtils::ReplaceAll(std::string(listed), '\\', VersionList::Separator);
}

void ReadListLine(std::string_view line, const VersionList::VersionTextEntryAction& action) {
  const std::vector<std::string_view> fields = CUtils::Split(line, ':');
  if (fields.size() < 3) return;
  const Text userdata = fields.size() > 3 ? Text(std::string(fields[3].begin(), line.end())) : Text();
  action(KeyOf(CUtils::Trim(fields[2])), std::string(CUtils::Trim(fields[0])),
         ParseNumber<int64_t>(CUtils::Trim(fields[1])), userdata);
}

struct XmlEntry {
  std::string key;
  std::string md5;
  int64_t size = 0;
  Text user;
};

std::optional<XmlEntry> ReadXmlEntry(const pugi::xml_node& element) {
  const auto required = [&](std::string_view name) { return Xml::XmlUtil::GetAttribute(element, name, true, true); };
  const Text key = required("key"), md5 = required("md5"), size_text = required("size");
  int64_t size = 0;
  if (!key || !md5 || !size_text || ReadNumber(*size_text, size) != NumberReading::Done) return std::nullopt;
  return XmlEntry{KeyOf(*key), *md5, size, Xml::XmlUtil::GetAttribute(element, "user", false, true)};
}

bool ReadXmlList(std::string_view text, const VersionList::VersionTextEntryAction& action,
                 const VersionList::VersionTextSubEntryAction& subaction) {
  Xml::XmlDocument document;
  if (!Xml::XmlUtil::TryFromString(text, document)) return false;
  const pugi::xml_node entries = document->document_element().child("Entries");
  for (const pugi::xml_node& element : entries.children("Entry")) {
    const std::optional<XmlEntry> entry = ReadXmlEntry(element);
    if (!entry) continue;
    const pugi::xml_node parts = element.child("SubEntries");
    if (!parts) action(entry->key, entry->md5, entry->size, entry->user);
    for (const pugi::xml_node& part : parts.children("SubEntry")) {
      const std::optional<XmlEntry> sub = ReadXmlEntry(part);
      if (sub && subaction) subaction(entry->key, sub->key, sub->md5, sub->size, sub->user);
    }
  }
  return !entries.empty();
}

}  // namespace

std::string VersionList::FetchVersionText(const Http::Uri& url) {
  Http::WebClient client(url);
  client.Request.Referer = url.AbsoluteUri();
  if (!client.Connect()) std::rethrow_exception(client.Error());
  if (!client.Response()->IsSuccess()) throw IOError(client.Response()->Status + " : " + url.ToString());
  return std::string(CUtils::Trim(CUtils::UTF8.GetString(*client.Response()->ReadContentToEnd())));
}

bool VersionList::IsLineForm(std::string_view text) {
  return text.starts_with(VERSION_TEXT_BEGIN) && text.ends_with(VERSION_TEXT_END);
}

bool VersionList::TryForEachVersionTextEntrys(std::string_view text, const VersionTextEntryAction& action,
                                              const VersionTextSubEntryAction& subaction) {
  if (!IsLineForm(text)) return ReadXmlList(text, action, subaction);
  for (const std::string_view line : CUtils::Split(text, '\n')) ReadListLine(line, action);
  return true;
}

}  // namespace QuarnCore::MPQ::Updater
