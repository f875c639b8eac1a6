#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/load_request.h"
#include "engine/bundles/bundle_format.h"
#include "engine/bundles/bundle_manifest.h"
#include "reflection/type.h"

namespace QuarnCore::IO {
class Stream;
}

namespace QuarnCore::Engine {

// An open bundle: assets by name, whose letter case doesn't count. It stays open until it is unloaded. A template finds
// the assets it names in its own bundle or any other open one, so its dependencies are opened first.
class Bundle final : public EngineObject {
 public:
  // What cannot be read, or is no bundle, is logged and gives none.
  static Ref<Bundle> FromFile(const std::string& path);
  static Ref<Bundle> FromMemory(Ref<ByteArray> bytes);
  // A stream is read to its end inside the call, in either form.
  static Ref<Bundle> FromStream(IO::Stream& stream);
  static Ref<LoadRequest> FromFileAsync(std::string path);
  static Ref<LoadRequest> FromMemoryAsync(Ref<ByteArray> bytes);
  static Ref<LoadRequest> FromStreamAsync(IO::Stream& stream);

  // A FormatError for bytes that are no bundle.
  explicit Bundle(Ref<ByteArray> bytes);

  // In the order they were packed.
  std::vector<std::string> AssetNames() const;
  bool Contains(std::string_view name) const;
  // None when there is no such asset of that class, or the bundle is unloaded; a damaged one is logged as well. Asked
  // again, it gives the same object if anybody still holds it, and reads it anew if not.
  Ref<EngineObject> Load(std::string_view name, const Type& type);
  template <class T>
  Ref<T> Load(std::string_view name) {
    return As<T>(Load(name, TypeOf<T>()));
  }
  Ref<LoadRequest> LoadAsync(std::string name, const Type& type);
  // Of a root bundle; none for others.
  Ref<BundleManifest> Manifest();

  // Destroys the bundle, and if asked the assets loaded from it. Copies of its templates stay.
  void Unload(bool withAssets);

  QUARN_DESCRIBED(Bundle);

 private:
  struct Slot {
    BundleEntry entry;
    AssetSlot asset;
  };

  void Dismantle() override;

  Ref<ByteArray> bytes_;
  HashMap<std::string, Slot> slots_;
};

}  // namespace QuarnCore::Engine
