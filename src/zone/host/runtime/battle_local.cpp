/*
 * Runs a battle in one process, with the zone host and the client's layer side by side. Actions go
 * straight into the zone's queue, and the zone's events come back through OnEventHandler to the
 * layer, with unit records copied on the way because both sides would otherwise write into the
 * same ones. BattleLocalPlay owns the zone, listens to it and places the player;
 * BattleLocalPlaySingle also drives the zone's clock from its own Update.
 */
#include "zone/host/runtime/battle_local.h"

#include "zone/data/messages/events/object_events.h"
#include "zone/data/messages/events/scene_entry_events.h"
#include "zone/data/scene/scene_data.h"
#include "zone/data/settings/config.h"
#include "zone/data/templates/template_manager.h"
#include "zone/host/kinds/player/instance_player.h"
#include "zone/host/objects/object_component.h"
#include "zone/host/runtime/zone_host_factory.h"
#include "zone/host/unit/movement/zero_gravity_fly.h"
#include "zone/mirror/actor/layer_player.h"

namespace QuarnCore::Game3D::Host {

namespace {

// A unit has one record, which it reuses, and the mirror writes into the one that it gets.
Ref<Zone::SyncUnitInfo> CopyForMirror(const Zone::SyncUnitInfo& sync) {
  auto copy = New<Zone::SyncUnitInfo>(sync);
  // Copying the record copies only the reference to its fields, so they need a copy of their own.
  if (sync.fields) copy->fields = New<Zone::UnitFieldChangedEvent>(*sync.fields);
  return copy;
}

// Swaps the records inside the event itself, for an added unit, a locked actor and a list of
// objects. Entries of the list that are no units stay shared.
void DetachUnitRecords(Zone::Event& evt) {
  if (auto* add = dynamic_cast<Zone::AddUnitEvent*>(&evt)) {
    if (add->Sync) add->Sync = CopyForMirror(*add->Sync);
  } else if (auto* lock = dynamic_cast<Zone::LockActorEvent*>(&evt)) {
    if (lock->UnitData) lock->UnitData = CopyForMirror(*lock->UnitData);
  } else if (auto* list = dynamic_cast<Zone::SyncObjectsEvent*>(&evt); list && list->Objects) {
    for (int32_t i = 0; i < list->Objects->Count(); ++i) {
      if (const auto unit = As<Zone::SyncUnitInfo>((*list->Objects)[i])) (*list->Objects)[i] = CopyForMirror(*unit);
    }
  }
}

}  // namespace

BattleLocal::BattleLocal(Ref<Editor::EditorTemplates> dataRoot) : AbstractBattle(std::move(dataRoot)) {
  Layer().ActorSyncMode = Zone::SyncMode::ForceByServer;
}

void BattleLocal::SendAction(const Ref<Zone::Action>& action) {
  if (IsDisposed()) return;
  // Looked up once and then kept. Until the actor exists, actions go out with a null sender and
  // the next one tries again.
  if (!mSender && Actor()) mSender = Hold(Zone().Objects().GetUnit(Actor()->ObjectID()));
  action->sender = mSender;
  Zone().EnqueueAction(action);
  ++mSendPack;
}

void BattleLocal::OnEventHandler(const EventQueue& events) {
  // Counts what the zone delivers. Events given directly to HandToLayer or to the layer are not in
  // this number.
  mRecvPack += events.Count();
  for (int32_t i = 0; i < events.Count(); ++i) HandToLayer(events[i]);
}

void BattleLocal::HandToLayer(const Ref<Zone::Event>& evt) {
  DetachUnitRecords(*evt);
  Layer().ProcessMessage(evt);
}

void BattleLocal::Disposing() {
  AbstractBattle::Disposing();
  mSender = nullptr;
}

BattleLocalPlay::BattleLocalPlay(const Ref<Editor::EditorTemplates>& dataRoot, const Ref<Editor::SceneData>& scene)
    : BattleLocal(dataRoot), mZone(ZoneHostFactory::Factory().CreateEditorScene(dataRoot, scene)) {
  mZone->SetListener(this);
  // Given to the layer directly and already here, so that it knows the scene before
  // InitStartRegions can add a unit.
  Layer().ProcessMessage(New<Zone::ClientEnterScene>(mZone->UUID(), scene->ID, mZone->SpaceDivSize(), mZone->Gravity(),
                                                     mZone->Terrain().Terrain3D().StepIntercept(),
                                                     mZone->Templates()->ResourceVersion));
}

BattleLocalPlay::~BattleLocalPlay() {
  DropZone();
}

InstancePlayer* BattleLocalPlay::InitStartRegions(int32_t force, int32_t actorTemplateID) {
  const auto regions = SceneData()->GetStartRegions();
  // The region of the requested force has precedence. If it is missing or yields no actor, the
  // first region that does yield one is taken. Null means that none did.
  if (const auto own = regions.Get(force)) {
    if (InstancePlayer* actor = InitStartRegion(*own, actorTemplateID)) return actor;
  }
  for (const auto& [regionForce, region] : regions) {
    if (InstancePlayer* actor = InitStartRegion(*region, actorTemplateID)) return actor;
  }
  return nullptr;
}

InstancePlayer* BattleLocalPlay::InitStartRegion(const Editor::RegionData& startRegion, int32_t actorTemplateID) {
  const auto start = startRegion.GetAbilityOf<Editor::PlayerStartAbilityData>();
  if (!start) return nullptr;
  EditorScene& zone = Zone();
  // Template id 0 stands for the test actor that the region itself names.
  const auto shared = zone.Templates()->GetUnit(actorTemplateID != 0 ? actorTemplateID : start->TestActorTemplateID);
  if (!shared) return nullptr;
  // The template is shared through the zone's template manager, so the type is changed on a clone.
  const auto info = shared->Clone();
  info->UType = UnitInfo::UnitType::TYPE_PLAYER;
  // The force comes from the region, not from the caller: a request for force 2 that ends in a
  // region with START_Force 1 makes a unit of force 1.
  AddUnit add = ObjectRegistry::UnitRecord(info, "ACTOR", static_cast<uint8_t>(start->START_Force),
                                           start->TestActorLevel, {startRegion.X, startRegion.Y, startRegion.Z}, 0);
  auto* const actor = CastByKind<InstancePlayer>(zone.Objects().TryAddUnit(add));
  if (!actor) return nullptr;

  // Goes through HandToLayer because the event can carry the unit's reused record, which the layer
  // must not write into.
  HandToLayer(actor->GenLockActorEvent(actor->Name(), static_cast<float>(zone.CFG().CLIENT_SYNC_UNIT_MIN_RANGE),
                                       static_cast<float>(zone.CFG().CLIENT_SYNC_UNIT_MAX_RANGE),
                                       zone.NominalIntervalMS()));
  if (start->FlyOpt) actor->Components().GetOrAddComponentAs<ZeroGravityFlyComponent>()->Start(*start->FlyOpt, 0);
  return actor;
}

void BattleLocalPlay::Disposing() {
  // The base goes first, while the zone still exists, and lets go of the sender, which is one of
  // the zone's units.
  BattleLocal::Disposing();
  DropZone();
}

void BattleLocalPlay::DropZone() {
  // Disposing and the destructor both come here; the exchange leaves null behind, so the second
  // call does nothing. The local reference holds the zone until it is disposed.
  if (const Ref<EditorScene> zone = std::exchange(mZone, nullptr)) {
    // Taken off first, so that the zone's disposal does not report to a battle that is itself
    // ending.
    zone->SetListener(nullptr);
    zone->Dispose();
  }
}

BattleLocalPlaySingle::BattleLocalPlaySingle(const Ref<Editor::EditorTemplates>& dataRoot,
                                             const Ref<Editor::SceneData>& scene, int32_t force,
                                             int32_t actorTemplateID)
    : BattleLocalPlay(dataRoot, scene) {
  // Only queued, so do not count on an actor when the constructor returns. The result is dropped:
  // without a usable region the battle goes on with no actor.
  Zone().queueTask([this, force, actorTemplateID](InstanceZone&) { InitStartRegions(force, actorTemplateID); });
}

void BattleLocalPlaySingle::Update() {
  if (IsDisposed()) return;
  // The zone steps before the base updates, by the layer's own interval, so both sides advance by
  // the same time.
  Zone().Update(Layer().CurrentIntervalMS());
  BattleLocalPlay::Update();
}

}  // namespace QuarnCore::Game3D::Host
