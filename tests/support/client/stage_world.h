#pragma once

#include <deque>

#include "client/events/event_manager.h"
#include "engine/scene/scene_object.h"
#include "support/client/screen_world.h"

namespace Support {

// A client for battles and scenes. It writes down the events that it is asked to hear. Scripts have `V2` and `V3`,
// which make vectors, and `fire(name, table)`.
class StageWorld : public ScreenWorld {
 public:
  // `assets` are installed beside the scripts.
  explicit StageWorld(const FileTree& assets = {});

  // A packaged template.
  void Package(const std::string& name, std::string_view xml);
  // A copy of the template in the scene, under its own name.
  QuarnCore::Ref<QuarnCore::Engine::SceneObject> Make(std::string_view xml);
  void SetGlobal(const std::string& name, const QuarnCore::Any& value);

  void Hear(const std::string& eventName);
  // Since the last call: the last part of each name, and the payload as in "battleResult winForce=1 fightType=0".
  Texts TakeHeard() { return std::exchange(heard_, {}); }

 private:
  Texts heard_;
  std::deque<QuarnCore::Client::BusSubscription> subscriptions_;
};

}  // namespace Support
