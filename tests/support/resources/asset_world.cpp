/*
 * Runs the asset layer and the hot update inside a test engine. Sources are packed into the
 * streaming folder, the components are added to one scene object, and the test then loads texts or
 * starts updates. The callbacks of an update only append to `Outcomes`; `AwaitOutcome` steps the
 * engine until there is one and hands them out oldest first.
 */
#include "support/resources/asset_world.h"

#include "engine/assets/asset.h"
#include "engine/scene/scene_object.h"
#include "io/files/cfiles.h"
#include "resources/assets/loaders/loader_pool.h"
#include "resources/hotupdate/downloads/download_mgr.h"
#include "resources/hotupdate/thread_helper.h"
#include "resources/packing/game_packer.h"

namespace Support {

namespace CFiles = QuarnCore::IO::CFiles;
namespace Engine = QuarnCore::Engine;

FileTree ReadTree(const std::string& folder) {
  FileTree files;
  for (const std::string& file : CFiles::ListAllFiles(folder)) {
    files[CFiles::GetSuffixPath(folder, file, false)] = Engine::AsText(*CFiles::ReadAllBytes(file));
  }
  return files;
}

void WriteTree(const std::string& folder, const FileTree& files) {
  for (const auto& [name, content] : files) CFiles::WriteAllText(folder + "/" + name, content);
}

void AssetWorld::Install(const FileTree& sources) {
  const std::string folder = Folder + "/sources";
  // The sources of an earlier call go first, so the pack holds just the files given now.
  CFiles::Delete(folder);
  CFiles::CreateDir(folder);
  for (const auto& [name, content] : sources) Put("sources/" + name, content);
  AssetMgr::GamePacker::PackInstalled({folder, "1"}, Engine::Application::Settings().StreamingFolder);
}

void AssetWorld::Start(bool bundleMode) {
  AssetMgrBridge::Init("Dev", bundleMode, "1.2.3");
  const auto host = Engine::SceneObject::Create("Resources");
  host->Add<AssetMgr::AssetMgr>();
  host->Add<AssetMgr::LoaderPool>();
  host->Add<AssetMgr::HotUpdate::DownloadMgr>();
  host->Add<AssetMgr::HotUpdate::HotUpdateMgr>();
  // The wait below ends as soon as no ThreadHelper exists. This one frame comes before it, so that
  // the components can begin their work.
  Step();
  StepUntil([] { return !AssetMgr::SceneSingleton<AssetMgr::ThreadHelper>::instance(); });
}

std::string AssetWorld::LoadText(const std::string& subPath, uint16_t mask) const {
  const auto bytes = Assets().LoadBytes(subPath, mask);
  // A missing asset and one whose content is "none" look the same to the caller.
  return bytes ? std::string(Engine::AsText(*bytes)) : "none";
}

std::string AssetWorld::Recover() {
  Updates().DecompressLocalZip([this] { Outcomes.push_back("complete"); },
                               [this](const std::string& error) { Outcomes.push_back("error: " + error); });
  return AwaitOutcome();
}

std::string AssetWorld::Update(const std::string& packageList) {
  // An outcome left over from an earlier run would be returned in place of this one's, so await
  // those first.
  BeginUpdate(packageList);
  return AwaitOutcome();
}

void AssetWorld::BeginUpdate(const std::string& packageList) {
  Updates().DoActionForce(
      packageList, [this] { Outcomes.push_back("complete"); },
      [this](int64_t loaded, int64_t total, int64_t) {
        // Only the latest progress is kept, and its third number is dropped.
        LastProgress = {loaded, total};
      },
      [this] { ++ExtractionsBegun; }, [this](const std::string& error) { Outcomes.push_back("error: " + error); },
      [this](const std::string&, const std::string& error) { Outcomes.push_back("download error: " + error); });
}

std::string AssetWorld::AwaitOutcome() {
  // The text "no outcome" means that StepUntil has used up its frames. One run may leave several
  // outcomes, and each takes a call of its own.
  if (!StepUntil([this] { return !Outcomes.empty(); })) return "no outcome";
  const std::string first = Outcomes.front();
  Outcomes.erase(Outcomes.begin());
  return first;
}

}  // namespace Support
