#pragma once

#include <string>
#include <vector>

#include "support/core/log_recorder.h"
#include "support/zone_data/game_data_folder.h"
#include "zone/mirror/actor/layer_player.h"
#include "zone/mirror/driver/abstract_battle.h"
#include "zone/mirror/objects/layer_item.h"
#include "zone/mirror/spell/layer_spell.h"

namespace QuarnCore::Game3D::Slave {

// A mirror that a test feeds by hand, on open ground of 64 by 64 with a wall along x = 40. Templates are made in code,
// with their defaults when they are first named; the scene must be complete before Enter.
class TestMirror : private ILayerZoneListener {
 public:
  static constexpr int32_t kTickMS = 50;
  static constexpr uint32_t kActorID = 100;

  TestMirror();
  ~TestMirror() override;

  LogRecorder log;
  GameData::GameDataFolder folder;
  const Ref<Editor::EditorTemplates> root;
  const Ref<Editor::SceneData> scene;
  const Ref<LayerZone> zone;
  std::vector<Ref<Zone::Action>> sent;

  // A unit is 2 high, has a radius of 0.5 and walks 4 a second.
  Zone::UnitInfo& Unit(int32_t id);
  Zone::SkillTemplate& Skill(int32_t id, const std::vector<int32_t>& actionTimes = {});
  Zone::SpellTemplate& Spell(int32_t id);
  Zone::BuffTemplate& Buff(int32_t id);
  Zone::ItemTemplate& Item(int32_t id);

  // These apply their message at once.
  void Enter(Zone::SyncMode mode = Zone::SyncMode::ForceByServer, int32_t spaceDiv = 8);
  // Idle, with 100 HP, solid, of template 1.
  Ref<Zone::SyncUnitInfo> Record(uint32_t id, const Vector3& pos, uint8_t force = 1);
  Ref<LayerUnit> Add(uint32_t id, const Vector3& pos, uint8_t force = 1);
  Ref<LayerPlayer> AddActor(const Vector3& pos);
  Ref<LayerItem> AddItem(uint32_t id, int32_t templateID, const Vector3& pos, int32_t lifeMS = 0);
  Ref<LayerSpell> AddSpell(uint32_t id, int32_t templateID, const Vector3& pos, uint32_t sender = 0,
                           uint32_t target = 0, std::optional<Vector3> targetPos = {});
  void Move(uint32_t id, std::optional<Vector3> pos, std::optional<UnitActionStatus> state = {});
  void Launch(uint32_t id, int32_t skillID, uint8_t action = 0, float speed = 1, uint32_t target = 0);
  template <class M, class... Args>
  void Apply(Args&&... args) {
    zone->doEvent(New<M>(std::forward<Args>(args)...));
  }

  void Tick(int32_t count = 1);
  // Those that were sent since the last call.
  template <class A>
  std::vector<Ref<A>> TakeSent() {
    std::vector<Ref<A>> found;
    for (const auto& action : std::exchange(sent, {})) {
      if (Ref<A> wanted = As<A>(action)) found.push_back(wanted);
    }
    return found;
  }

 private:
  void SendAction(const Ref<Zone::Action>& action) override { sent.push_back(action); }
  template <class T>
  T& Named(Ref<T> present, int32_t id);
};

}  // namespace QuarnCore::Game3D::Slave
