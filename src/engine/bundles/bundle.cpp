/*
 * Opens bundles from files, memory or streams and loads their assets by name. All ways of opening
 * meet in OpenBundle, which logs failures and, while a frame loop exists, lists the bundle among
 * the engine's open ones. Load reads an entry through its slot and gives the reader a finder that
 * searches this bundle and then the listed ones. The slots' entries refer to bytes_, so both are
 * kept and dropped together.
 */
#include "engine/bundles/bundle.h"

#include "engine/frame/per_engine.h"
#include "engine/frame_loop.h"
#include "engine/log/engine_log.h"
#include "io/files/cfiles.h"
#include "io/io_util.h"

namespace QuarnCore::Engine {

QUARN_DESCRIBE(Bundle) {
  d.Class("QuarnCore.Engine.Bundle", Base<EngineObject>);
}

namespace {

struct OpenBundles {
  ~OpenBundles() {
    for (const Ref<Bundle>& bundle : all) bundle->Unload(true);
  }

  std::vector<Ref<Bundle>> all;
};

Ref<Bundle> OpenBundle(const std::string& name, FunctionRef<Ref<ByteArray>()> read) {
  Ref<Bundle> bundle;
  try {
    // The bytes are fetched inside the try, so a failed read is logged just like a damaged bundle.
    bundle = New<Bundle>(read());
  } catch (const Exception& error) {
    EngineLog::Error("Cannot open the bundle " + name + " : " + error.Message());
    return nullptr;
  }
  bundle->SetName(name);
  if (FrameLoop::Exists()) {
    auto& open = PerEngine<OpenBundles>().all;
    // Unloaded bundles leave the list only here, when the next one is opened; until then they stay
    // in it.
    std::erase_if(open, [](const Ref<Bundle>& other) { return other->IsDestroyed(); });
    open.push_back(bundle);
  }
  return bundle;
}

// The order of the keys outranks the bundle: the first key is sought in every open bundle before
// the second is tried in `own`. The first bundle that contains a key decides, even if its asset
// has the wrong class and the result is none.
Ref<EngineObject> FindNamedBy(Bundle& own, std::string_view from, const std::string& name, const Type& type) {
  for (const std::string& key : KeysNamedBy(from, name)) {
    if (own.Contains(key)) return own.Load(key, type);
    if (!FrameLoop::Exists()) continue;
    for (const Ref<Bundle>& other : PerEngine<OpenBundles>().all) {
      // The copied reference keeps the other bundle alive during the load, even if the list
      // changes meanwhile.
      if (other->Contains(key)) return Ref<Bundle>(other)->Load(key, type);
    }
  }
  return nullptr;
}

}  // namespace

Ref<Bundle> Bundle::FromFile(const std::string& path) {
  return OpenBundle(path, [&] { return IO::CFiles::ReadAllBytes(path); });
}

Ref<Bundle> Bundle::FromMemory(Ref<ByteArray> bytes) {
  return OpenBundle("in memory", [&] { return bytes; });
}

Ref<Bundle> Bundle::FromStream(IO::Stream& stream) {
  return OpenBundle("in a stream", [&] { return IO::IOUtil::ReadToEnd(stream); });
}

Ref<LoadRequest> Bundle::FromFileAsync(std::string path) {
  return LoadRequest::Start([path = std::move(path)] { return FromFile(path); });
}

Ref<LoadRequest> Bundle::FromMemoryAsync(Ref<ByteArray> bytes) {
  return LoadRequest::Start([bytes = std::move(bytes)] { return FromMemory(bytes); });
}

Ref<LoadRequest> Bundle::FromStreamAsync(IO::Stream& stream) {
  // The stream is drained before the request starts, so the caller needn't keep it for the
  // background work.
  return FromMemoryAsync(IO::IOUtil::ReadToEnd(stream));
}

Bundle::Bundle(Ref<ByteArray> bytes) : bytes_(std::move(bytes)) {
  for (const BundleEntry& entry : ReadBundleEntries(AsSpan(*bytes_))) slots_.Add(entry.Name, {entry, {}});
}

std::vector<std::string> Bundle::AssetNames() const {
  std::vector<std::string> names;
  for (const auto& slot : slots_) names.push_back(slot.Key);
  return names;
}

bool Bundle::Contains(std::string_view name) const {
  return slots_.ContainsKey(BundleKey(name));
}

Ref<EngineObject> Bundle::Load(std::string_view name, const Type& type) {
  Slot* slot = slots_.Find(BundleKey(name));
  if (!slot || !CanBe(slot->entry.Kind, type)) return nullptr;
  const BundleEntry& entry = slot->entry;
  const AssetFinder find = [&](const std::string& named, const Type& wanted) {
    return FindNamedBy(*this, entry.Name, named, wanted);
  };
  return slot->asset.Get(entry.Name, type,
                         [&] { return ReadAsset(entry.Kind, entry.Name, ToBytes(entry.Content), find); });
}

Ref<LoadRequest> Bundle::LoadAsync(std::string name, const Type& type) {
  // Holding a reference to itself keeps the bundle object alive until the request has run; the
  // type must outlive it too.
  return LoadRequest::Start([self = RefTo(this), name = std::move(name), &type] { return self->Load(name, type); });
}

Ref<BundleManifest> Bundle::Manifest() {
  return Load<BundleManifest>(BundleManifest::AssetName);
}

void Bundle::Unload(bool withAssets) {
  if (withAssets) {
    // Has to come before the bundle is destroyed, since Dismantle clears the slots through which
    // the assets are found. Slots hold them weakly, so an asset that nobody kept is already gone.
    for (const auto& slot : slots_) DestroyNow(slot.Value.asset.Loaded.lock());
  }
  DestroyNow(RefTo(this));
}

void Bundle::Dismantle() {
  slots_.Clear();
  bytes_ = nullptr;
}

}  // namespace QuarnCore::Engine
