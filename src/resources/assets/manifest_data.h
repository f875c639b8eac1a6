#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "core/collections/hash_map.h"
#include "resources/assets/names.h"

namespace AssetMgr {

// The index of which bundle holds which asset: "manifest.bin".
//
//   the time of creation; s32 count of bundles, each a text and its s32 index; s32 count of assets, each a text and the
//   s32 index of its bundle; then anything.  A text is its length in groups of seven bits, and as many bytes of UTF-8.
//
// The text form has lines that end with CR LF: the time, each bundle, then "asset,bundle" for each asset.
class ManifestData {
 public:
  static constexpr char SPLITER = ',';
  static constexpr std::string_view SPLITER_LINE = "\r\n";

  ManifestData();

  // These replace the content. A fault is logged and gives false; what came before it stays.
  bool FromBytes(const Ref<ByteArray>& bytes);
  bool FromString(std::string_view text);
  Ref<ByteArray> ToBytes() const;
  std::string ToString() const;
  // The text form goes beside the path, with "_editor" behind it. A failure is logged.
  void SaveFile(const std::string& path, bool saveBin = true, bool saveText = false) const;

  // A DuplicateKeyError for what is listed already, a KeyNotFoundError for an asset of a bundle that is not.
  void AddAB(const std::string& subPath);
  void AddAsset(const std::string& assetSubPath, const std::string& abSubPath);
  // The same without a line in the log for each.
  void PutAB(const std::string& subPath) { PutAB(subPath, abDic.Count()); }
  void PutAsset(const std::string& assetSubPath, std::string_view abSubPath);
  void Clear();

  bool ContainsAB(std::string_view subPath) const { return abDic.ContainsKey(subPath); }
  bool ContainsAsset(std::string_view subPath) const { return assetDic.ContainsKey(subPath); }
  // A bundle is its own. A miss is logged and gives none.
  Text GetABPathByAssetPath(const std::string& assetSubPath) const;

  std::string creatTime;
  HashMap<std::string, int32_t> abDic;
  HashMap<int32_t, std::string> abRevertDic;
  HashMap<std::string, int32_t> assetDic;

 private:
  void PutAB(const std::string& subPath, int32_t index);
  void TakeLine(std::string_view line);
};

}  // namespace AssetMgr
