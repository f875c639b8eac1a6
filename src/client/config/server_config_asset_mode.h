#pragma once

#include <string>

namespace QuarnCore::Client {

// The setting `asset_mode` of "server_config.lua", found without running the file.
struct ServerConfigAssetMode {
  // True for "bundles", false for "source" or no setting, `fallback` without a file. The file lies two folders above
  // the data path in the editor, else three above it or beside it. A setting of any other form, or a second one, is a
  // FormatError.
  static bool Read(const std::string& dataPath, bool isEditor, bool fallback);
};

}  // namespace QuarnCore::Client
