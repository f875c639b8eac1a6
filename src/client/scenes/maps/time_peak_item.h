#pragma once

#include <string>

#include "client/scenes/vocabulary.h"

namespace QuarnCore::Client::Scenes {

// Marks an object of a map with its place in the grid, which the camera reports with a tap.
class TimePeakItem final : public Engine::Component {
 public:
  int32_t x = 0;
  int32_t y = 0;
  int32_t layerIndex = 0;
  int32_t type = -1;
  std::string uiName;
  std::function<void(int32_t, const std::string&, float, float, float)> mClickCallFunc;  // only kept

  void SetPosInfo(int32_t layer, int32_t column, int32_t row) { layerIndex = layer, x = column, y = row; }
  Vector3 GetPosInfo() const { return {static_cast<float>(x), static_cast<float>(y), static_cast<float>(layerIndex)}; }

  // Marks the planes "XSL_Plane0" of a loaded item, as type 1.
  static void Tag(const Place& item, int32_t layerIndex, int32_t x, int32_t y);
  static bool IsPlane(const Place& object);

  QUARN_DESCRIBED(TimePeakItem);

 private:
  void OnDestroy() override { mClickCallFunc = nullptr; }  // it may hold this item
};

}  // namespace QuarnCore::Client::Scenes
