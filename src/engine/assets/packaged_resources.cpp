/*
 * Serves assets from files below the data folder, reading each when first asked for and keeping it
 * in one map per engine, keyed by full path. Load takes the map's lock, lists the files that bear
 * the name and lets the slot of a fitting one supply the object. A template that is being read
 * comes back through FindPackaged to the same Load. The map's own reference keeps an asset until
 * UnloadUnused finds it to be the last.
 */
#include "engine/assets/packaged_resources.h"

#include <map>
#include <mutex>

#include "engine/assets/asset_kind.h"
#include "engine/frame/per_engine.h"
#include "engine/platform/application.h"
#include "io/files/cfiles.h"

namespace QuarnCore::Engine {
namespace {

struct Resource {
  AssetSlot slot;
  Ref<EngineObject> kept;
};

struct LoadedResources {
  ~LoadedResources() {
    for (const auto& [file, resource] : byFile) DestroyNow(resource.kept);
  }

  std::recursive_mutex lock;  // a template loads what it names
  std::map<std::string, Resource> byFile;
};

// The full paths of the files that bear the name. Since they are compared with it whole, no name leads out of the
// folder.
std::vector<std::string> FilesNamed(std::string_view name) {
  const std::string& data = Application::Settings().DataFolder;
  if (data.empty()) return {};
  const std::string wanted = IO::CFiles::FullPath(data + "/Resources") + "/" + std::string(name);
  const auto bearsName = [&](const std::string& file) { return WithoutExtension(file) == wanted; };
  return IO::CFiles::ListAllFiles(wanted.substr(0, wanted.rfind('/')), bearsName, false);
}

// Templates name assets with an extension, while Load expects none: "ui/icon.png" is looked up as
// "ui/icon".
Ref<EngineObject> FindPackaged(const std::string& name, const Type& type) {
  return PackagedResources::Load(WithoutExtension(name), type);
}

}  // namespace

Ref<EngineObject> PackagedResources::Load(std::string_view name, const Type& type) {
  LoadedResources& loaded = PerEngine<LoadedResources>();
  const std::lock_guard guard(loaded.lock);
  for (const std::string& file : FilesNamed(name)) {
    const AssetKind kind = AssetKindOf(file);
    if (!CanBe(kind, type)) continue;
    const auto read = [&] { return ReadAsset(kind, file, IO::CFiles::ReadAllBytes(file), FindPackaged); };
    // References into a std::map survive insertions, so this one stays valid while nested loads
    // add other files.
    Resource& resource = loaded.byFile[file];
    if (const Ref<EngineObject> asset = resource.slot.Get(file, type, read)) return resource.kept = asset;
  }
  return nullptr;
}

Ref<EngineObject> PackagedResources::Load(std::string_view name) {
  return Load(name, TypeOf<EngineObject>());
}

Ref<LoadRequest> PackagedResources::LoadAsync(std::string name, const Type& type) {
  // The type is held by reference and must outlive the request.
  return LoadRequest::Start([name = std::move(name), &type] { return Load(name, type); });
}

void PackagedResources::UnloadUnused() {
  LoadedResources& loaded = PerEngine<LoadedResources>();
  const std::lock_guard guard(loaded.lock);
  // A count of 1 is the map's own reference, and 0 an entry whose read gave nothing. An entry
  // being read is spared, because a Load further up the stack still uses its slot.
  const auto unused = [](const auto& it) { return !it.second.slot.IsBeingRead && it.second.kept.use_count() <= 1; };
  while (std::erase_if(loaded.byFile, unused) > 0) {  // a template may have been the last to hold another asset
  }
}

}  // namespace QuarnCore::Engine
