/*
 * Compares a manifest of base resource parts with the cache and writes out those still to be
 * fetched. Pending parses the text, has IsSoundPart test each entry, and then looks for the part's
 * marker both on the local file list and on disk. One unsound part refuses the whole manifest,
 * even if it is installed.
 */
#include "resources/hotupdate/android_base_resource_plan.h"

#include "core/text/utf16.h"
#include "io/files/cfiles.h"
#include "reflection/type.h"
#include "resources/assets/asset_config.h"
#include "resources/assets/json_record.h"
#include "resources/assets/local_file_list.h"
#include "resources/http/uri.h"

namespace AssetMgr::HotUpdate {

namespace {

bool IsSoundPart(const JsonRecord& part) {
  const std::optional<Http::Uri> url = Http::Uri::TryParse(part.TextOf("path"));
  const std::string marker = part.TextOf("marker");
  // The marker is joined to the cache root, so it must not lead out of it: ".base/a" passes,
  // ".base/../a" does not.
  return url && url->IsHttpOrHttps() && part.IntegerOf("size") >= 1 && Utf16::Length(part.TextOf("md5Hash")) == 32 &&
         marker.starts_with(".base/") && marker.find("..") == std::string::npos &&
         marker.find('\\') == std::string::npos;
}

}  // namespace

std::string AndroidBaseResourcePlan::Pending(std::string_view json, const std::string& cacheRoot) {
  // Text that does not parse becomes an empty record, which the test below refuses for its lack of
  // parts.
  const JsonRecord plan = JsonRecord::Parse(json).value_or(JsonRecord());
  const JsonRecord::List parts = plan.ListOf("parts").value_or(JsonRecord::List());
  if (plan.IntegerOf("schema") != 1 || parts.empty()) throw InvalidDataError("Invalid Android base resource manifest");

  const LocalFileList::Names listed = LocalFileList::ReadIfPresent(cacheRoot + "/" + AssetConfig::FILE_LIST_NAME);
  std::vector<JsonRecord> missing;
  for (const std::optional<JsonRecord>& part : parts) {
    if (!part || !IsSoundPart(*part)) throw InvalidDataError("Invalid Android base resource part");
    const std::string marker = part->TextOf("marker");
    if (listed.contains(marker) && IO::CFiles::FileExists(cacheRoot + "/" + marker)) continue;
    missing.emplace_back()
        .Put("path", part->TextOf("path"))
        .Put("md5Hash", part->TextOf("md5Hash"))
        .Put("size", part->IntegerOf("size"))
        .Put("marker", marker);
  }
  return JsonRecord::Write(missing);
}

}  // namespace AssetMgr::HotUpdate
