#pragma once

#include "engine/assets/asset.h"
#include "reflection/described.h"
#include "resources/assets/loaders/asset_loader.h"

namespace QuarnCore::Engine {
class WebRequest;
}

namespace AssetMgr {

// A text asset that was read from a raw file.
class BytesAsset final : public Engine::TextFile {
 public:
  explicit BytesAsset(Ref<ByteArray> bytes) : TextFile(std::move(bytes)) {}

  const Ref<ByteArray>& bytes() const { return Bytes(); }

  QUARN_DESCRIBED(BytesAsset);
};

namespace Loader {

// Makes an asset from its raw file, and destroys it when its last mask has gone. What is asked for as neither texture
// nor sound comes as a text.
class AssetLoaderEditorAgent final : public ILoaderAgent {
 public:
  explicit AssetLoaderEditorAgent(BaseLoader& loader) : ILoaderAgent(loader) {}

  void LoadAsync() override;
  Ref<Engine::EngineObject> Load() override;
  void Update() override;
  void Dispose() override;
  bool AddMask(uint16_t) override { return true; }
  bool RemoveMask(uint16_t mask) override;
  bool IsReading() const override { return _hollenWebRequest != nullptr; }

 private:
  void Finish(const Engine::WebRequest& request);

  Ref<Engine::WebRequest> _hollenWebRequest;
};

}  // namespace Loader
}  // namespace AssetMgr
