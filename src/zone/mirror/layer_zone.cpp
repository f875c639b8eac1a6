/*
 * Builds, steps and takes down the client's copy of a zone. BeginUpdate drains the tasks, moves
 * local time on and opens the objects' tick; Update applies the queued messages, which may load
 * the scene through InitSceneData, and then steps objects, timers and pending requests. Terrain,
 * way points and flags come with the scene, so objects that arrive earlier get their place in the
 * space afterwards. Since outside code runs in the middle of these steps, they hold a reference to
 * the mirror and ask again whether it is disposed.
 */
#include "zone/mirror/layer_zone.h"

#include "core/log/logger.h"
#include "zone/data/factory/zone_data_factory.h"
#include "zone/data/helpers/move_helper.h"
#include "zone/data/helpers/way_point_astar.h"
#include "zone/mirror/actor/layer_player.h"
#include "zone/mirror/objects/layer_item.h"
#include "zone/mirror/slave_factory.h"

namespace QuarnCore::Game3D::Slave {

LayerZone::LayerZone(Ref<Editor::EditorTemplates> dataroot, ILayerZoneListener* client)
    : LayerClient(client),
      log_(Log::LoggerFactory::GetLogger("ZoneClient")),
      data_root_(std::move(dataroot)),
      templates_(data_root_->Templates()) {
  const auto& cfg = *templates_->CFG;
  AsyncUnitPosModifyMaxRange = cfg.CLIENT_UNIT_MOVE_MODIFY_MAX_RANGE;
  AsyncUnitPosModifyMinRange = cfg.CLIENT_UNIT_MOVE_MODIFY_MIN_RANGE;
  // Serves until the first positive interval replaces it in BeginUpdate. At 30 frames a second
  // 1000 / 30 gives 33 ms; a rate of 0 is raised to 1, which gives 1000 ms instead of a division
  // by zero.
  min_step_ = Helper::MoveHelper::GetDistance(1000 / std::max(cfg.SYSTEM_FPS, 1), cfg.OBJECT_MOVE_TO_MIN_STEP_SEC);
  elastic_angle_ = CMath::AngleToRadian(cfg.OBJECT_MOVE_BLOCK_ELASTIC_ANGLE);
}

void LayerZone::Disposing() {
  // Clearing subscribers or objects may drop the last outside reference, so the mirror holds
  // itself to the end. shared_from_this throws when no Ref owns the mirror, so Dispose must be
  // called while one does.
  const Ref<LayerZone> kept = shared_from_this();
  loaded_ = false;
  // Subscribers go first, so nothing that the objects raise on the mirror while they are disposed
  // reaches them.
  ClearAll(LayerInit, ObjectEnter, ActorAdded, ObjectLeave, DecorationChanged, FlagTagChanged, MessageReceived,
           ObjectMessageReceived, OnChangeBGM, GameOver, OnScriptCommand, OnScriptFile);
  // An error in an object's disposal is logged, and the rest below is still released.
  Guarded([&] { objects_.Dispose(); });
  actor_ = nullptr;
  data_root_ = nullptr;
  templates_ = nullptr;
  DisposeTerrain();
  data_ = nullptr;
  tasks_.Clear();
  time_tasks_.Dispose();
  messages_.Clear();
  environment_.Clear();
  requests_.Clear();
  server_status_ = nullptr;
  LayerClient = nullptr;
  counted_.Dispose();
}

// ---- The tick ----

void LayerZone::BeginUpdate(int32_t intervalMS) {
  const Ref<LayerZone> kept = shared_from_this();
  tasks_.ProcessMessages([&](const Task& task) {
    // An earlier task may have disposed the mirror; those left in the queue are then dropped.
    if (!IsDisposed()) Guarded([&] { task(*this); });
  });
  // Tasks have run by now, even in a frame without time. After BeginUpdate(33) and then
  // BeginUpdate(0), local time has grown by 33 only, and interval_ is still 33.
  if (IsDisposed() || intervalMS <= 0) return;
  interval_ = intervalMS;
  local_time_ += intervalMS;
  min_step_ = Helper::MoveHelper::GetDistance(intervalMS, templates_->CFG->OBJECT_MOVE_TO_MIN_STEP_SEC);
  ForEachObject([](LayerZoneObject& object) { object.InternalBeginUpdate(); });
}

void LayerZone::Update() {
  const Ref<LayerZone> kept = shared_from_this();
  // No check for disposal is needed here, as doEvent makes it for each message.
  messages_.ProcessMessages([&](const Message& message) { Guarded([&] { doEvent(message); }); });
  if (interval_ > 0) {
    ForEachObject([](LayerZoneObject& object) { object.InternalUpdate(); });
    // A second pass, so that all objects have been updated before the first one ends its tick.
    ForEachObject([](LayerZoneObject& object) { object.InternalEndUpdate(); });
    time_tasks_.Update(interval_, [this](FunctionRef<void()> call) { Guarded(call); });
  }
  requests_.Update(interval_);
}

void LayerZone::ForEachObject(FunctionRef<void(LayerZoneObject&)> step) {
  // A step may add or remove objects, so the loop runs over a copy whose references keep them
  // alive. IsEnable skips one that an earlier step removed; one that was added waits for the next
  // pass.
  const auto present = pool_.AllocList<Ref<LayerZoneObject>>();
  for (const Ref<LayerZoneObject>& object : objects_.Objects()) present->Add(object);
  for (const Ref<LayerZoneObject>& object : *present) {
    if (object->IsEnable()) step(*object);
  }
}

void LayerZone::Guarded(FunctionRef<void()> step) {
  log_->Guarded(step);
}

void LayerZone::ProcessMessage(Message msg) {
  if (!IsDisposed()) messages_.Enqueue(std::move(msg));
}

void LayerZone::QueueTask(Task task) {
  if (!IsDisposed()) tasks_.Enqueue(std::move(task));
}

Ref<TimeTaskMS> LayerZone::AddTimeTask(int32_t intervalMS, int32_t delayMS, int32_t repeat, TickHandler handler) {
  if (IsDisposed()) throw InvalidOperationError("The mirror is disposed");
  return time_tasks_.AddTimeTask(intervalMS, delayMS, repeat, std::move(handler));
}
Ref<TimeTaskMS> LayerZone::AddTimeDelayMS(int32_t delayMS, TickHandler handler) {
  return AddTimeTask(0, delayMS, 0, std::move(handler));
}
Ref<TimeTaskMS> LayerZone::AddTimePeriodicMS(int32_t intervalMS, TickHandler handler) {
  return AddTimeTask(intervalMS, 0, 0, std::move(handler));
}

void LayerZone::SendRequest(const Ref<Zone::ActorRequest>& msg, OnResponseHandler handler, int32_t timeOutMS) {
  // Registered before it is sent, so that even a very quick answer finds its handler.
  if (handler && !IsDisposed()) requests_.Add(*this, msg, std::move(handler), timeOutMS);
  SendAction(msg);
}

// ---- The scene ----

bool LayerZone::LoadSceneData(const Zone::ClientEnterScene& msg, Ref<Editor::SceneData>& sdata) {
  sdata = data_root_->LoadScene(msg.sceneID, false, true, true);
  return sdata != nullptr;
}

void LayerZone::InitSceneData(const Zone::ClientEnterScene& msg) {
  if (data_) throw Exception(FormatText("Layer already inited as id=[{0}] name=[{1}]", data_->ID, data_->Name));
  // When the base LoadSceneData fails it leaves data_ null, so a later message may try again.
  if (!LoadSceneData(msg, data_)) throw Exception(FormatText("Can not load scene data : {0}", msg.sceneID));
  // These are set before InitTerrain, which reads space_div_size_ and hands the mirror itself to
  // the factory.
  gravity_ = msg.gravity;
  step_height_ = msg.stepHeight;
  server_version_ = msg.resVersion;
  space_div_size_ = msg.spaceDiv;
  InitTerrain(msg);
  AddFlags();
  objects_.ForEachObjects<ILayerZoneEntity>([&](ILayerZoneEntity& early) {
    // These were added before the space was initialised by InitTerrain, so they get their place
    // now.
    space_.SwapSpace(early, true);
    return false;
  });
  // Set before the event, so that its subscribers already see a loaded mirror.
  loaded_ = true;
  LayerInit(*this);
}

void LayerZone::InitTerrain(const Zone::ClientEnterScene& msg) {
  terrain_ = ZoneSlaveFactory::Factory().CreateClientTerrain(msg, *this);
  if (!terrain_) throw Exception(FormatText("Can Not Create Client Terrain : {0}", msg.sceneID));
  way_points_ = ZoneSlaveFactory::Factory().CreateWayPointAstar(data_);
  space_.Init(*terrain_, space_div_size_);
}

void LayerZone::DisposeTerrain() {
  // The member is emptied before the disposal, so code called from it finds no terrain, and a
  // second call does nothing.
  if (const auto terrain = std::exchange(terrain_, nullptr)) terrain->Dispose();
  way_points_ = nullptr;
  space_.Dispose();
}

void LayerZone::AddFlags() {
  // The type_identity argument only names the class to build, which could not be deduced from the
  // records.
  const auto add = [&]<class Flag>(std::type_identity<Flag>, const auto& records) {
    for (const auto& record : *records) objects_.AddFlag(New<Flag>(record, *this));
  };
  add(std::type_identity<LayerEditorUnit>(), data_->Units);
  add(std::type_identity<LayerEditorItem>(), data_->Items);
  add(std::type_identity<LayerEditorRegion>(), data_->Regions);
  add(std::type_identity<LayerEditorPoint>(), data_->Points);
  add(std::type_identity<LayerEditorDecoration>(), data_->Decorations);
  add(std::type_identity<LayerEditorArea>(), data_->Areas);
  // Runs once all the flags are in the map, so a flag can look up any other by name.
  objects_.ForEachFlags([](LayerFlag& flag) { flag.OnInit(); });
}

// ---- Rules ----

uint32_t LayerZone::ActorID() const {
  // 0 until an actor is locked and after disposal. An actor that has left the zone still gives its
  // id.
  return actor_ ? actor_->ObjectID() : 0;
}

bool LayerZone::IsAttackable(const LayerUnit& src, const LayerUnit& target,
                             Zone::SkillTemplate::CastTarget expectTarget) const {
  // A unit is also its own ally, as both forces are the same. For a pet, another unit of its force
  // gives allied and master, while the pet itself gives self and allied but not master.
  const bool self = &src == &target, allied = src.Force() == target.Force();
  // A pet takes every ally for its master.
  const bool master = allied && !self && src.Info->UType == Zone::UnitInfo::UnitType::TYPE_PET;
  return target.IsActive() && Zone::CastRelation{.self = self, .allied = allied, .master = master}.Fits(expectTarget);
}

bool LayerZone::IsPickableItem(const LayerPlayer& owner, const LayerItem& item, bool no_touch) const {
  // no_touch waives only the contact of the bodies; the template and the force still decide. An
  // item of force 2 that is not for all stays closed to an owner of force 1.
  if (!no_touch && !item.VoxelBody().Intersects(owner.VoxelBody())) return false;
  return item.Info->Pickable && (item.Info->DropForAll || item.Force() == owner.Force());
}

Ref<GameData::Helper::FlagGraphPath> LayerZone::FindPathWayPoint(const Text& srcName, const Text& dstName) {
  // InitTerrain normally made the graph. This covers a factory that gave none or an override that
  // left it out, and the result is kept for later calls. The scene must be loaded, as the graph is
  // made from data_.
  if (!way_points_) way_points_ = GameData::ZoneDataFactory::Factory().CreateWayPointAstar(data_);
  return way_points_->FindPath(srcName, dstName);
}

}  // namespace QuarnCore::Game3D::Slave
