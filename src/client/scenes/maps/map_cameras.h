#pragma once

#include "client/scenes/maps/map_camera.h"

// The cameras of the three maps.
namespace QuarnCore::Client::Scenes {

struct PanBounds {
  float xMin = 0;
  float xMax = 0;
  float yMin = 0;
  float yMax = 0;

  QUARN_DESCRIBED(PanBounds);
};

// One whose bounds follow the field of view of the rig's camera "Terrain".
class ZoomingMapCamera : public MapCamera {
 public:
  bool isClickEnable = true;  // without it, it does not pan
  float scaleMin = 1;         // the fields of view at which these bounds hold
  float scaleMax = 0;
  PanBounds scaleMinRect;
  PanBounds scaleMaxRect;
  float startDis = 0;  // between the fingers when a pinch began; 0 outside one
  float lastScale = 1;

  void SetCameraField(float field);

  QUARN_DESCRIBED(ZoomingMapCamera);

 protected:
  using MapCamera::MapCamera;

  Camera& TerrainCamera() const;

 private:
  bool MayPan() const override { return isClickEnable; }
};

class PortmapCamera final : public ZoomingMapCamera {
 public:
  PortmapCamera();

  QUARN_DESCRIBED(PortmapCamera);
};

// Two fingers zoom it, and so do the keys D and E. A plane swells while it is pressed.
class WorldmapCamera final : public ZoomingMapCamera {
 public:
  WorldmapCamera();

  void OnGUI() override;

  QUARN_DESCRIBED(WorldmapCamera);

 private:
  void ShowPressed(bool pressed) override;
  // The fingers, which began `start` apart unless a pinch is under way, are now `distance` apart.
  void Pinch(float start, float distance);

  Place swollen_;
};

class TimePeakCamera final : public MapCamera {
 public:
  TimePeakCamera();

  bool banMove = false;  // it neither pans nor aims
  Vector3 clickPos;      // where the last ray hit
  int32_t oldType = 0;   // the kind of the last press, drag or release

  void Update() override;
  void OnGUI() override;

  QUARN_DESCRIBED(TimePeakCamera);

 private:
  bool MayAim() const override { return !banMove; }
  void OnAimed(const Vector3& point) override { clickPos = point; }
};

}  // namespace QuarnCore::Client::Scenes
