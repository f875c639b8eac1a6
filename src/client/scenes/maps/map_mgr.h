#pragma once

#include "client/scenes/scripted_scene.h"

namespace QuarnCore::Engine::Ui {
class Image;
}

namespace QuarnCore::Client::Scenes {

class MapCamera;

// The root of a map. A load calls back at once when its template is loaded already, else in a later frame, and only
// while the map exists.
class MapMgr : public ScriptedScene {
 public:
  // How the maps' managers differ.
  struct Manner {
    const char* Root;          // the packaged template
    bool ClampsCamera = true;  // it places the rig through its camera, in the world; else freely, in its parent's space
    float WorldDistance = 5;   // that `SetCameraPosWorld` keeps from the point
    bool TagsItems = false;    // with a TimePeakItem
    bool LogsMoves = false;
  };
  // The second is always none.
  using OnModel = std::function<void(const Place& model, const Place& unused)>;

  // Of each map, the one created last; none once that is destroyed.
  template <class Map>
  static Ref<Map> Instance() {
    return StaticCast<Map>(Latest(Map::kManner));
  }
  // It destroys this map's root before. Its cameras join the stack of "BaseCamera", before "MiniGameCamera".
  template <class Map>
  static Ref<Map> LoadBattleRoot() {
    return Cast<Map>(LoadRoot(Map::kManner));
  }

  void LoadScene(const std::string& FileName, std::function<void(const Place& scene)> callback);
  // It has no parent.
  void LoadItem(const std::string& FileName, int32_t layerIndex, int32_t x, int32_t y, OnModel callback);
  void LoadHero(const std::string& FileName, OnModel callback);
  // None for an item that is no image.
  Ref<Engine::Ui::Image> LoadTexture(const std::string& package, const std::string& picName);

  // The camera on the rig, or none.
  Ref<MapCamera> RigControl() const;
  void SetCameraPos(float x, float y) override;
  void TweenCameraPos(float x, float y, float time, Completion callback) override;
  void SetCameraPosWorld(float x, float y, float z);
  // To a little before the point.
  void TweenFollow(const Vector3& pos, float time, Completion callback);
  // In the world.
  void TweenTransPos(const Place& transform, const Vector3& endPos, float time, Completion callback);
  // Turns `FightCamera`.
  void TweenLookAt(const Place& tartget, float time, Completion callback);

  QUARN_DESCRIBED(MapMgr);

 protected:
  explicit MapMgr(const Manner& manner) : manner_(manner) {}

 private:
  static Ref<MapMgr> Latest(const Manner& manner);
  static Ref<MapMgr> LoadRoot(const Manner& manner);

  void OnCreate() override;

  const Manner manner_;
};

class PortmapMgr final : public MapMgr {
 public:
  static constexpr Manner kManner{.Root = "Port/PortRoot"};
  PortmapMgr() : MapMgr(kManner) {}

  QUARN_DESCRIBED(PortmapMgr);
};

class WorldmapMgr final : public MapMgr {
 public:
  static constexpr Manner kManner{.Root = "Worldmap/WorldmapRoot", .LogsMoves = true};
  WorldmapMgr() : MapMgr(kManner) {}

  QUARN_DESCRIBED(WorldmapMgr);
};

class TimePeakMgr final : public MapMgr {
 public:
  static constexpr Manner kManner{
      .Root = "TimePeak/TimePeakRoot", .ClampsCamera = false, .WorldDistance = 0, .TagsItems = true};
  TimePeakMgr() : MapMgr(kManner) {}

  QUARN_DESCRIBED(TimePeakMgr);
};

}  // namespace QuarnCore::Client::Scenes
