#pragma once

#include <deque>
#include <string>

#include "engine/scene/component.h"
#include "reflection/described.h"
#include "resources/assets/names.h"

namespace QuarnCore::Engine {
class CanvasImage;
}

namespace AssetMgr {

// A panel for developers: buttons that load and release effects and textures under chosen masks.
class AssetMgrTest final : public Engine::Component {
 public:
  void UnloadMask(uint16_t mask);

  uint16_t mask1 = 0;
  uint16_t mask2 = 0;
  uint16_t mask3 = 0;
  // They show the loaded textures.
  Ref<Engine::CanvasImage> _rawImage1;
  Ref<Engine::CanvasImage> _rawImage2;

  QUARN_DESCRIBED(AssetMgrTest);

 private:
  void OnStart() override;
  void OnGui() override;

  void LoadEff(uint16_t index, bool isAsync);
  void LoadTexture(const std::string& subPath);
  void LoadTextureSucc(const std::string& assetName, const Any& userData, const Ref<Engine::EngineObject>& assetObject);

  std::deque<uint16_t> _maskQ;
};

}  // namespace AssetMgr
