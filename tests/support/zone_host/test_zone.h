#pragma once

#include <string>
#include <vector>

#include "support/core/log_recorder.h"
#include "support/voxel/test_worlds.h"
#include "zone/data/loader/editor_templates.h"
#include "zone/data/scene/scene_data.h"
#include "zone/data/templates/template_manager.h"
#include "zone/host/kinds/player/instance_player.h"
#include "zone/host/runtime/editor_scene.h"

namespace QuarnCore::Game3D::Host {

// A zone for tests and benchmarks, whose terrain, templates and scene are made in code:
//
//   TestZone t;
//   t.Unit(1, UnitType::TYPE_MONSTER).BaseSkillID = t.MeleeSkill(10, 25);
//   t.Unit(2);
//   InstanceUnit& guard = t.Add(1, 1, {10, 10, 0});
//   InstanceUnit& dummy = t.Add(2, 2, {12, 10, 0});
//   t.RunFor(2000);
//   t.Posted<Zone::UnitHitEvent>();
//
// The zone is built at its first use; the scene and the constants must be complete by then, templates need not.
class TestZone : private InstanceZoneListener {
 public:
  using UnitType = UnitInfo::UnitType;
  static constexpr int32_t kStepMS = 50;

  // Without a world, open ground of 64 by 64. The cells of the zone's grid are 8 wide.
  explicit TestZone(Ref<VoxelWorld> world = nullptr);
  ~TestZone() override;

  Ref<VoxelWorld> World;
  const Ref<Editor::EditorTemplates> DataRoot;
  const Ref<Editor::SceneData> Scene;
  int32_t Seed = 1;
  Zone::Config& CFG() { return *DataRoot->Templates()->CFG; }

  // ---- Templates: the one of that id, made with its defaults when it is new ----

  // A manual unit does nothing by itself. The type counts only for a new one, whose bodies have a radius of 0.5.
  UnitInfo& Unit(int32_t id, UnitType type = UnitType::TYPE_MANUAL);
  SkillTemplate& Skill(int32_t id);
  SpellTemplate& Spell(int32_t id);
  BuffTemplate& Buff(int32_t id);
  AuraTemplate& Aura(int32_t id);
  ItemTemplate& Item(int32_t id);
  Zone::UnitEventTemplate& UnitEvent(int32_t id);

  // Appends an action to the skill, and gives its one key frame.
  Zone::UnitActionData::KeyFrame& AddAction(int32_t skillID, int32_t totalMS = 300, int32_t frameMS = 100);
  // A skill of one such action that hits its target; the result is what a unit's template lists.
  Ref<Zone::LaunchSkill> MeleeSkill(int32_t id, int32_t damage);
  static Ref<Zone::AttackProp> Attack(int32_t damage);
  static Ref<Zone::LaunchSpell> Launch(int32_t spellID);

  // ---- The scene: each appends a record ----

  Editor::RegionData& Region(const std::string& name, const Vector3& pos, float radius);
  // A region where the players of the force start.
  Editor::RegionData& StartRegion(const std::string& name, const Vector3& pos, int32_t force);
  Editor::PointData& Point(const std::string& name, const Vector3& pos, const std::vector<std::string>& nexts = {});
  Editor::DecorationData& Decoration(const std::string& name, const Vector3& pos, float radius);
  Editor::AreaData& Area(const std::string& name, const Vector3& pos, float width, float depth);
  Editor::UnitData& SceneUnit(const std::string& name, int32_t templateID, uint8_t force, const Vector3& pos);
  Editor::ItemData& SceneItem(const std::string& name, int32_t templateID, const Vector3& pos);

  // ---- The zone ----

  // Only makes the terrain known under the scene's file name: for those who build the zone themselves.
  void Prepare();
  EditorScene& zone();
  // What these add stays readable until the end, also when it has left the zone.
  InstanceUnit& Add(int32_t templateID, uint8_t force, const Vector3& pos, const std::string& name = "");
  // Of a template that is a player's; it has reported that it is ready.
  InstancePlayer& AddPlayer(int32_t templateID, uint8_t force, const Vector3& pos, const std::string& uuid = "player");
  InstanceItem& AddItem(int32_t templateID, uint8_t force, const Vector3& pos);
  // For the next step.
  void Send(InstanceUnit& unit, Ref<Zone::ObjectAction> action);

  void Step(int32_t intervalMS = kStepMS) { zone().Update(intervalMS); }
  void RunFor(int32_t timeMS, int32_t intervalMS = kStepMS);
  // False when that has not come true within the time.
  bool RunUntil(FunctionRef<bool()> done, int32_t mostMS = 20'000);

  // ---- What it did ----

  // All that the listener was handed; clear it to look at what follows.
  std::vector<Ref<Zone::Event>> Events;
  template <class T>
  std::vector<Ref<T>> Posted() const {
    std::vector<Ref<T>> found;
    for (const auto& evt : Events) {
      if (Ref<T> wanted = As<T>(evt)) found.push_back(std::move(wanted));
    }
    return found;
  }
  // The errors logged since the last call, by the loggers that were made while this lives. Nothing is printed.
  std::vector<std::string> TakeErrors() { return logs_.TakeErrors(); }

  // Disposes the zone. True when it is gone, and with it every object that it ever had.
  bool End();

 private:
  void OnEventHandler(const EventQueue& events) override;

  LogRecorder logs_;
  Ref<EditorScene> zone_;
  std::vector<Ref<InstanceZoneObject>> added_;
};

}  // namespace QuarnCore::Game3D::Host
