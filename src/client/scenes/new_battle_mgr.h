#pragma once

#include "client/scenes/scripted_scene.h"

namespace QuarnCore::Lua {
class ILuaFunction;
}

namespace QuarnCore::Client::Scenes {

// Shows a battle that the scripts fight themselves. Actors, bullets and loose effects each stand in a holder: a copy of
// `UnitPathGo`, whose "YRoot/Root" takes the model.
//
// Files are old-style paths of object templates. One that is loaded already calls back at once, any other in a later
// frame. Nothing is called back when a load fails, when its parent has gone, or ever again after `Clear`.
class NewBattleMgr final : public ScriptedScene {
 public:
  // The one created last; none once that is destroyed.
  static Ref<NewBattleMgr> Instance();
  // From the packaged template "Battle/BattleRoot". It destroys the root before. Its cameras join the stack of
  // "BaseCamera", around "MidBoxCamera".
  static Ref<NewBattleMgr> LoadBattleRoot();

  // From now on, the function that the script global "battleMainUpdate" is now is called in every frame.
  void LoadScene(const std::string& FileName, std::function<void(const Place& scene)> test);
  // These two make the holder at once.
  void LoadActor(const std::string& FileName, std::function<void(const Place& holder, const Place& yRoot)> callback);
  void LoadBullet(const std::string& FileName,
                  std::function<void(const Place& holder, const Place& yRoot, const Place& model)> callback);
  // Without a parent it gets a holder among the bullets.
  void LoadEffect(const std::string& FileName, const Place& parent, std::function<void(const Place& effect)> callback);
  void LoadSingleEffect(const std::string& FileName,
                        std::function<void(const Place& holder, const Place& effect)> callback, bool isBottom);

  Vector3 GetWorldPosByFightPoint(float x, float y) const;

  QUARN_DESCRIBED(NewBattleMgr);

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override { mUpdateFunc = nullptr; }  // it may hold this manager

  void Load(const std::string& fileName, std::function<void(const SceneObject& source)> arrive);
  // None without a parent.
  Place NewHolder(const Place& parent) const;

  Ref<Lua::ILuaFunction> mUpdateFunc;
};

}  // namespace QuarnCore::Client::Scenes
