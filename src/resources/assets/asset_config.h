#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

#include "resources/assets/names.h"

// What the client shell decides for the asset layer. `Init` comes before the first use of a local path, which fixes
// them all. Like everything of this layer, the values last as long as the engine.
struct AssetMgrBridge {
  static constexpr char PRODUCT_LINE_NAME_ERROR[] = "PRODUCT_LINE_NAME_ERROR";

  static void Init(std::string productLineName, bool isABMode, std::string appVersion);
  static const std::string& productLineName();
  static const std::string& appVersion();
};

namespace AssetMgr {

// The constants of the asset layer, and where its files lie: in the local cache, in the installed package, on the
// download server, or raw among the game's sources.
struct AssetConfig {
  static constexpr char TARGET_PLATFORM[] = "android";
  static constexpr char LOAD_PROTOCOL[] = "file:///";
  static constexpr char AB_SUBFIX[] = ".ab";
  static constexpr char AB_ROOT_FOLDER_CLIENT[] = "ab";
  static constexpr char AB_ROOT_FOLDER_ART[] = "ab_art";
  static constexpr char AB_ROOT_FOLDER_LOAD[] = "resource";
  static constexpr char GAME_ASSETS_ROOT[] = "Assets/GameAssets/";
  static constexpr char GAME_ASSETS_ROOT_LOWER[] = "assets/gameassets/";
  static constexpr int32_t TIME_OUT_DEFAULT = 0;
  static constexpr int32_t NUM_DOWNLOAD_MAX = 3;
  static constexpr int32_t NUM_LOADING_MAX = 100;
  static constexpr uint8_t MAX_TRY_LOAD_NUM_DEFAULT = 3;
  static constexpr char PREFAB_SUBFIX[] = ".prefab";
  static constexpr char SOUND_SUBFIX[] = ".ogg";
  static constexpr char MANIFEST_NAME[] = "manifest.bin";
  static constexpr char MANIFEST_NAME_TEST[] = "manifest.bin_2022_12_31_17_27_52_editor";
  static constexpr char VERSION_FILE_NAME[] = "version.json";
  static constexpr char COMING_VERSION_NAME[] = "version.json.coming";  // while an update replaces files
  static constexpr char TEMP_FILE_SUFFIX[] = ".kumtemp";
  static constexpr char FULL_PATH_PREFIX[] = "http";
  static constexpr char CLIENT_ROOT_BUNDLE[] = "ab.ab";
  static constexpr char ART_ROOT_BUNDLE[] = "ab_art.ab";
  static constexpr char FILE_LIST_NAME[] = "local_list.bin";
  static constexpr char DELETE_LIST_NAME[] = "delete_file.log";
  static constexpr char PENDING_PLAN_NAME[] = "pending-update.json";
  // The top folders of the client project's own assets.
  static constexpr std::array<std::string_view, 4> clientProjectMark = {"audio/", "lang/", "pavui/", "lua/"};

  // The password of script bundles, for the client and the packer alike. The environment variable TABRINE_SCRIPT_KEY
  // sets another than the built-in one. Never log it.
  static std::string ENCRYPT_KEY();

  static bool isABMode();
  // Whether this one comes from a bundle. The scripts of the hot update never do.
  static bool IsABMode(std::string_view subPath);
  static bool IsClientProjectAsset(std::string_view subPath);
  static bool IsHotUpdateScript(std::string_view subPath);

  // ---- The local cache; any thread ----

  // The parent of the caches of all application versions.
  static const std::string& localVersionPathRoot();
  static const std::string& localRootPath();
  static std::string localManifestPath() { return GetLocalFullPath(MANIFEST_NAME); }
  static std::string localVersionPath() { return GetLocalFullPath(VERSION_FILE_NAME); }
  static std::string localFileListPath() { return GetLocalFullPath(FILE_LIST_NAME); }
  static std::string pendingPlanPath() { return GetLocalFullPath(PENDING_PLAN_NAME); }
  // Of a URL only the file name counts. An ArgumentError for a sub path that leads out of the local root.
  static std::string GetLocalFullPath(std::string_view subPath);

  // ---- The installed package ----

  static std::string streamingAssetRootPath();
  static std::string streamingAssetManifestPath() { return GetStreamingAssetsFullPath(MANIFEST_NAME); }
  static std::string streamingAssetManifestPathTest() { return GetStreamingAssetsFullPath(MANIFEST_NAME_TEST); }
  static std::string streamingAssetVersionPath() { return GetStreamingAssetsFullPath(VERSION_FILE_NAME); }
  static std::string GetStreamingAssetsFullPath(const std::string& subPath);

  // ---- The download server ----

  // Logs an error while none is set.
  static const std::string& remoteRootPath();
  static void SetRemoteRootPath(std::string value);
  static std::string GetRemoteFullPath(const std::string& subPath);
  static std::string GetProtocolURL(const std::string& url) { return LOAD_PROTOCOL + url; }

  // ---- Raw files ----

  static std::string GetEditorFullPath(const std::string& subPath);
  static std::string editorManifestPath() { return GetEditorFullPath(MANIFEST_NAME); }
};

}  // namespace AssetMgr
