/*
 * Drives the client's side of a zone with events made by hand, so that no host is needed. The
 * constructor saves a terrain into the test's folder and names it in the scene; Enter then adds
 * the scene and sends the event that enters it. After that the methods fill in events as a host
 * would, pass them to the zone and look up the objects that came of them. Time moves on only in
 * Tick.
 */
#include "support/zone_mirror/test_mirror.h"

#include "support/voxel/test_worlds.h"
#include "zone/mirror/slave_factory.h"

namespace QuarnCore::Game3D::Slave {

TestMirror::TestMirror()
    : root(folder.Load(true)),
      scene(New<Editor::SceneData>()),
      zone(ZoneSlaveFactory::Factory().CreateClientZoneLayer(root, this)) {
  // Flat ground with a ridge 20 high at x = 40, which runs across the whole field and splits it in
  // two.
  const auto height = [](int32_t x, int32_t) { return x == 40 ? 20.0f : 0.0f; };
  Voxel::TestWorlds::Save(Voxel::TestWorlds::FromHeights(64, 64, height), folder.Root() + "/ground.voxw");
  // The scene's file name below starts with a slash and is relative to this root, where the
  // terrain was just saved.
  ZoneSlaveFactory::SetGameEditorRoot(folder.Root());
  scene->ID = 7;
  scene->Name = "Field";
  scene->VoxelFileName = "/ground.voxw";
  // Record gives every unit template 1, so that one has to exist.
  Unit(1);
}

TestMirror::~TestMirror() {
  zone->Dispose();
}

template <class T>
T& TestMirror::Named(Ref<T> present, int32_t id) {
  if (present) return *present;
  const auto made = New<T>();
  made->ID = id;
  root->Templates()->AddTemplateData(made);
  return *made;
}

Zone::UnitInfo& TestMirror::Unit(int32_t id) {
  if (const auto present = root->Templates()->GetUnit(id)) return *present;
  // Known to be missing by now, so Named gets a null and makes it. T is spelled out because it
  // cannot be deduced from nullptr. The defaults below thus never overwrite what a test has set.
  Zone::UnitInfo& unit = Named<Zone::UnitInfo>(nullptr, id);
  unit.Name = "Guard";
  unit.UType = Zone::UnitInfo::UnitType::TYPE_MONSTER;
  unit.BodySize = unit.BodyHitSize = 0.5f;
  unit.BodyHeight = 2;
  unit.MoveSpeedSEC = 4;
  return unit;
}

Zone::SkillTemplate& TestMirror::Skill(int32_t id, const std::vector<int32_t>& actionTimes) {
  Zone::SkillTemplate& skill = Named(root->Templates()->GetSkill(id), id);
  // Adds one action for each time, behind those the skill already has: {200, 400} appends two, and
  // an empty list only looks up or makes the skill.
  for (const int32_t time : actionTimes) {
    const auto action = New<Zone::UnitActionData>();
    action->TotalTimeMS = time;
    skill.ActionQueue->Add(action);
  }
  return skill;
}

Zone::SpellTemplate& TestMirror::Spell(int32_t id) {
  return Named(root->Templates()->GetSpell(id), id);
}
Zone::BuffTemplate& TestMirror::Buff(int32_t id) {
  return Named(root->Templates()->GetBuff(id), id);
}
Zone::ItemTemplate& TestMirror::Item(int32_t id) {
  return Named(root->Templates()->GetItem(id), id);
}

void TestMirror::Enter(Zone::SyncMode mode, int32_t spaceDiv) {
  // The scene must be in the folder before the event that enters it by its id, so a test finishes
  // its scene before calling Enter.
  folder.Add(scene);
  zone->ActorSyncMode = mode;
  Apply<Zone::ClientEnterScene>("uuid", scene->ID, spaceDiv, 10.0f, 1.0f, "1");
}

Ref<Zone::SyncUnitInfo> TestMirror::Record(uint32_t id, const Vector3& pos, uint8_t force) {
  const auto record = New<Zone::SyncUnitInfo>();
  record->ObjectID = id;
  record->TemplateID = 1;
  record->pos = pos;
  record->Force = force;
  record->status = static_cast<uint8_t>(UnitActionStatus::Idle);
  record->SetIsTouchObj(true);
  record->SetIsTouchMap(true);
  // The mask names the fields that the record carries, so it has to match the two that are set
  // below.
  record->fields->mask = Zone::UnitFieldChangedEvent::MASK_HP | Zone::UnitFieldChangedEvent::MASK_MAX_HP;
  record->fields->currentHP = record->fields->maxHP = 100;
  return record;
}

Ref<LayerUnit> TestMirror::Add(uint32_t id, const Vector3& pos, uint8_t force) {
  Apply<Zone::AddUnitEvent>(Record(id, pos, force));
  // The event has been handled when Apply returns, so the unit is looked up without a Tick
  // between.
  return zone->Objects().GetUnit(id);
}

Ref<LayerPlayer> TestMirror::AddActor(const Vector3& pos) {
  // The player's own unit comes with this event instead of an AddUnitEvent, and under the fixed id
  // kActorID.
  const auto lock = New<Zone::LockActorEvent>();
  lock->UnitData = Record(kActorID, pos);
  zone->doEvent(lock);
  return zone->Actor();
}

Ref<LayerItem> TestMirror::AddItem(uint32_t id, int32_t templateID, const Vector3& pos, int32_t lifeMS) {
  const auto record = New<Zone::SyncItemInfo>();
  record->ObjectID = id;
  // Going through Item makes the template when it is new, so a test need not do so first.
  record->TemplateID = Item(templateID).ID;
  record->pos = pos;
  // The time left equals the whole life, as for an item that has just appeared.
  record->ItemExpireTimeMS = record->ItemTotalTimeMS = lifeMS;
  Apply<Zone::AddItemEvent>(record);
  return zone->Objects().GetObject<LayerItem>(id);
}

Ref<LayerSpell> TestMirror::AddSpell(uint32_t id, int32_t templateID, const Vector3& pos, uint32_t sender,
                                     uint32_t target, std::optional<Vector3> targetPos) {
  const auto add = New<Zone::AddSpellEvent>();
  add->launch_data = New<Zone::LaunchSpell>();
  add->launch_data->SpellID = Spell(templateID).ID;
  add->spell_id = id;
  add->spell_pos = pos;
  add->sender_unit_id = add->launcher_unit_id = sender;
  add->target_obj_id = target;
  add->target_pos = targetPos;
  zone->doEvent(add);
  return zone->Objects().GetObject<LayerSpell>(id);
}

void TestMirror::Move(uint32_t id, std::optional<Vector3> pos, std::optional<UnitActionStatus> state) {
  Zone::UnitSyncPos record;
  record.Begin(id);
  // Only what the caller gives is written, so a move without a state, or a state without a
  // position, can be sent as well.
  if (pos) record.SetPosition(*pos);
  if (state) record.SetUnitMainState(*state);
  // The list points at the local record, which lives until doEvent has returned.
  const Zone::UnitSyncPos* const records[] = {&record};
  const auto batch = New<Zone::SyncPosEvent>();
  batch->Init(1, 0);
  batch->SetUnitList(records);
  zone->doEvent(batch);
}

void TestMirror::Launch(uint32_t id, int32_t skillID, uint8_t action, float speed, uint32_t target) {
  const auto launch = New<Zone::UnitLaunchSkillEvent>();
  launch->object_id = id;
  // Only the id is sent and no template is made here, so a test makes the skill with Skill
  // beforehand.
  launch->skill_id = skillID;
  launch->action_index = action;
  launch->action_speed = speed;
  launch->target_object_id = target;
  zone->doEvent(launch);
}

void TestMirror::Tick(int32_t count) {
  for (int32_t i = 0; i < count; ++i) {
    // Each round begins with its own kTickMS, so three ticks are three short updates and not one
    // long one.
    zone->BeginUpdate(kTickMS);
    zone->Update();
  }
}

}  // namespace QuarnCore::Game3D::Slave
