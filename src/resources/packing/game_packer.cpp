#include "resources/packing/game_packer.h"

#include <algorithm>
#include <iterator>
#include <map>

#include "core/text/encoding.h"
#include "engine/bundles/bundle_manifest.h"
#include "engine/bundles/bundle_packer.h"
#include "engine/ui/packages/descriptor_check.h"
#include "engine/ui/packages/language.h"
#include "io/files/cfiles.h"
#include "io/files/folder_replacement.h"
#include "lua/machine.h"
#include "lua/script_error.h"
#include "reflection/type.h"
#include "resources/assets/asset_util.h"
#include "resources/assets/json_record.h"
#include "resources/assets/m_encrypt.h"
#include "resources/assets/manifest_data.h"
#include "resources/hotupdate/pending_plan.h"
#include "resources/zip/zip_archive.h"

namespace AssetMgr::GamePacker {

namespace {

namespace CFiles = IO::CFiles;
using Engine::BundlePlan;
// By their paths below "ab/".
using PackageFiles = std::map<std::string, Ref<ByteArray>>;

constexpr std::string_view kAssetPrefix = AssetConfig::GAME_ASSETS_ROOT_LOWER;

// The bundle of the files directly in "lua/" must itself lie in that folder, to count as scripts; so for its kin.
std::string PlacedName(const std::string& bundle) {
  const std::string folder = bundle.substr(0, bundle.rfind('.')) + "/";
  const bool top = folder.find('/') + 1 == folder.size();
  return top && AssetConfig::IsClientProjectAsset(folder) ? folder + "_top" + AssetConfig::AB_SUBFIX : bundle;
}

// Each names its indirect dependencies too, as those may be listed in the other root bundle.
std::vector<BundlePlan> PlanGame(const std::string& source) {
  if (!CFiles::DirectoryExists(source)) throw IOError("There is no folder of game sources at " + source);
  std::vector<BundlePlan> bundles = Engine::PlanBundles(source, std::string(kAssetPrefix));
  std::erase_if(bundles, [](const BundlePlan& bundle) {
    return AssetConfig::IsHotUpdateScript(bundle.Files.at(0).Name.substr(kAssetPrefix.size()));
  });
  const auto all = New<Engine::BundleManifest>();
  for (const BundlePlan& bundle : bundles) all->Add(bundle.Name, bundle.Dependencies);
  for (BundlePlan& bundle : bundles) {
    bundle.Dependencies = all->AllDependencies(bundle.Name);
    for (std::string& dependency : bundle.Dependencies) dependency = PlacedName(dependency);
    bundle.Name = PlacedName(bundle.Name);
  }
  return bundles;
}

PackageFiles PackGame(const Release& release) {
  PackageFiles files;
  const auto add = [&](const std::string& name, Ref<ByteArray> bytes) {
    if (!files.emplace(name, std::move(bytes)).second) throw ArgumentError("Two files would be named " + name);
  };
  ManifestData index;
  std::vector<BundlePlan> client, art;
  for (BundlePlan& bundle : PlanGame(release.SourceFolder)) {
    const Ref<ByteArray> plain = Engine::PackBundle(bundle.Files);
    add(bundle.Name,
        AssetUtil::IsEncryptAB(bundle.Name) ? MEncrypt::Encrypt(plain, AssetConfig::ENCRYPT_KEY()) : plain);
    index.PutAB(bundle.Name);
    for (const Engine::PackedFile& file : bundle.Files)
      index.PutAsset(file.Name.substr(kAssetPrefix.size()), bundle.Name);
    (AssetConfig::IsClientProjectAsset(bundle.Name) ? client : art).push_back(std::move(bundle));
  }
  add(AssetConfig::CLIENT_ROOT_BUNDLE, Engine::PackRootBundle(client));
  add(AssetConfig::ART_ROOT_BUNDLE, Engine::PackRootBundle(art));
  add(AssetConfig::MANIFEST_NAME, index.ToBytes());
  add(AssetConfig::VERSION_FILE_NAME,
      Engine::ToBytes(JsonRecord().Put("version", release.Version).Put("platform", release.Platform).ToString()));
  return files;
}

}  // namespace

std::vector<std::string> MistakesIn(const std::string& sourceFolder) {
  std::vector<std::string> mistakes;
  Lua::Machine machine;
  Engine::Ui::DescriptorCheck windows;
  for (const std::string& file : CFiles::ListSources(sourceFolder)) {
    const std::string path = CFiles::GetSuffixPath(sourceFolder, file, false);
    const auto text = [&] { return std::string(Engine::AsText(*CFiles::ReadAllBytes(file))); };
    try {
      if (path.starts_with("lua/") && path.ends_with(".lua")) machine.Load(text(), "@");
      if (path.starts_with("lang/") && path.ends_with(".xml")) {
        Engine::Ui::Language().SetStrings(CUtils::ReadAllText(file));
      }
      if (path.starts_with("pavui/") && path.ends_with("_fui.bytes")) windows.Read(file, text());
    } catch (const Lua::ScriptError& error) {
      mistakes.push_back(file + error.what());  // which begins with ":line:"
    } catch (const FormatError& error) {
      mistakes.push_back(file + ": " + error.Message());
    }
  }
  std::ranges::move(windows.Mistakes(), std::back_inserter(mistakes));
  return mistakes;
}

void PackInstalled(const Release& release, const std::string& streamingFolder) {
  const std::string bundles = streamingFolder + "/ab", scripts = streamingFolder + "/ClientScript/HotUpdate";
  const std::string mark = bundles + "/" + AssetConfig::VERSION_FILE_NAME;
  const PackageFiles files = PackGame(release);
  for (const std::string& folder : {bundles, scripts}) IO::RequireApart(release.SourceFolder, folder);

  IO::FolderReplacement folders;
  const std::string newBundles = folders.Replace(bundles, mark) + "/",
                    newScripts = folders.Replace(scripts, mark) + "/";
  for (const auto& [name, bytes] : files) folders.Write(newBundles + name, *bytes);
  for (const std::string& file : CFiles::ListSources(release.SourceFolder)) {
    const std::string subPath = CFiles::GetSuffixPath(release.SourceFolder, file, false);
    if (AssetConfig::IsHotUpdateScript(subPath)) {
      CFiles::FileCopy(file, newScripts + subPath.substr(std::string_view("lua/HotUpdate/").size()), true);
    }
  }
  folders.Finish();
}

std::string PackUpdate(const Release& release, const std::string& baseFolder, const std::string& zipFile,
                       const std::string& url) {
  const std::string base = baseFolder + "/ab/";
  const std::string top = std::string(AssetConfig::AB_ROOT_FOLDER_LOAD) + "/";
  if (!CFiles::FileExists(base + AssetConfig::VERSION_FILE_NAME)) {
    throw IOError("There is no installed release in " + baseFolder);
  }
  const auto installed = AssetUtil::VersionFrom(CFiles::ReadAllBytes(base + AssetConfig::VERSION_FILE_NAME));
  if (installed && installed->version == release.Version) {  // clients would load it anew at each start
    throw ArgumentError("The release in " + baseFolder + " has the version " + release.Version + ", too");
  }
  AssetUtil::RequireScriptKey(base + "lua/startup.ab");  // the players have only that key
  const PackageFiles files = PackGame(release);
  CFiles::CreateFile(zipFile);
  IO::ZipWriter zip(zipFile);
  const auto add = [&](const std::string& name) { zip.Add(top + name, std::string(Engine::AsText(*files.at(name)))); };
  for (const auto& [name, bytes] : files) {
    const bool same = CFiles::FileExists(base + name) && *CFiles::ReadAllBytes(base + name) == *bytes;
    if (!same && name.ends_with(AssetConfig::AB_SUBFIX)) add(name);
  }
  std::string gone;
  for (const std::string& file : CFiles::ListAllFiles(base)) {
    const std::string name = CFiles::GetSuffixPath(base, file, false);
    if (!files.contains(name)) gone += top + name + "\n";
  }
  if (!gone.empty()) zip.Add(AssetConfig::DELETE_LIST_NAME, gone);
  // Last, so that a cache never claims a version whose files it lacks.
  add(AssetConfig::MANIFEST_NAME);
  add(AssetConfig::VERSION_FILE_NAME);
  zip.Finish();
  return HotUpdate::PendingPlan::WritePackageList(
      {{url, CFiles::FileLength(zipFile), AssetUtil::GetMD5FromFile(zipFile), 0}});
}

}  // namespace AssetMgr::GamePacker
