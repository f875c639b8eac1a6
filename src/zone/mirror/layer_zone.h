#pragma once

#include "core/numbers/random.h"
#include "core/pools/collection_pool.h"
#include "core/threading/message_queue.h"
#include "core/time/time_task_queue.h"
#include "reflection/statistics/type_alloc_recorder.h"
#include "zone/data/loader/editor_templates.h"
#include "zone/data/messages/actions/move_actions.h"
#include "zone/data/messages/events/object_events.h"
#include "zone/data/messages/events/scene_entry_events.h"
#include "zone/data/messages/events/zone_events.h"
#include "zone/data/messages/sync/position_sync.h"
#include "zone/data/messages/sync/sync_info.h"
#include "zone/data/messages/system_messages.h"
#include "zone/data/templates/template_manager.h"
#include "zone/mirror/space/layer_space.h"
#include "zone/mirror/space/layer_terrain.h"
#include "zone/mirror/zone_requests.h"

namespace QuarnCore::Log {
class Logger;
}
namespace QuarnCore::GameData::Helper {
class FlagGraphPath;
class WayPointAstar;
}  // namespace QuarnCore::GameData::Helper

namespace QuarnCore::Game3D::Slave {

// Takes what leaves a mirror to wherever its zone runs.
class ILayerZoneListener {
 public:
  virtual ~ILayerZoneListener() = default;
  virtual void SendAction(const Ref<Zone::Action>& action) = 0;
};

// The client's copy of one zone. It is fed the zone's messages and stepped once a frame, by BeginUpdate and then
// Update. A message or task that fails is logged, and the others are applied. A subscriber may dispose the mirror.
//
// It is made by the ZoneSlaveFactory, and always held by a Ref.
class LayerZone : public Disposable, public std::enable_shared_from_this<LayerZone> {
 public:
  using Message = Ref<Protocol::IMessage>;
  using Task = std::function<void(LayerZone& layer)>;
  using Request = ZoneRequest;
  using OnResponseHandler = ZoneRequest::Handler;

  LayerZone(Ref<Editor::EditorTemplates> dataroot, ILayerZoneListener* client);

  static int32_t ActiveZoneLayerCount() { return Counted::Recorder().ActiveCount(); }
  static int32_t AllocZoneLayerCount() { return Counted::Recorder().AllocCount(); }

  // ---- Feeding and stepping ----

  // Any thread. The message is applied by the next Update, the task run by the next BeginUpdate.
  void ProcessMessage(Message msg);
  void QueueTask(Task task);
  // Applies the message at once, also inside another. Its errors pass to the caller.
  void doEvent(const Message& msg);
  void PreQueueEvent(const Message& msg) { doEvent(msg); }

  // Runs the tasks; with a positive interval time goes on, and the objects begin their tick.
  void BeginUpdate(int32_t intervalMS);
  // Applies the messages, then steps objects and timers by the last positive interval.
  void Update();

  // Runs the step, and logs its error.
  void Guarded(FunctionRef<void()> step);

  // In the mirror's time.
  Ref<TimeTaskMS> AddTimeTask(int32_t intervalMS, int32_t delayMS, int32_t repeat, TickHandler handler);
  Ref<TimeTaskMS> AddTimeDelayMS(int32_t delayMS, TickHandler handler);
  Ref<TimeTaskMS> AddTimePeriodicMS(int32_t intervalMS, TickHandler handler);

  // ---- Sending, from any thread ----

  ILayerZoneListener* LayerClient;  // none once it is disposed
  void SendAction(const Ref<Zone::Action>& action) { Required(LayerClient).SendAction(action); }
  // Without a handler the request is only sent.
  void SendRequest(const Ref<Zone::ActorRequest>& msg, OnResponseHandler handler, int32_t timeOutMS);

  // ---- What it holds ----

  bool IsLoaded() const { return loaded_; }
  const Ref<Editor::EditorTemplates>& DataRoot() const { return data_root_; }
  const Ref<Zone::TemplateManager>& Templates() const { return templates_; }
  const Ref<Editor::SceneData>& Data() const { return data_; }
  int32_t SceneID() const { return data_->ID; }
  const Ref<ILayerZoneTerrain>& Terrain3D() const { return terrain_; }
  const LayerObjectMap& Objects() const { return objects_; }
  LayerSpace& Space() { return space_; }
  // It stays when the actor has left the zone.
  const Ref<LayerPlayer>& Actor() const { return actor_; }
  uint32_t ActorID() const;
  Any GetEnvironmentVar(const std::string& key) const { return environment_.Get(key); }
  auto ListEnvironmentVars() const { return environment_.Keys(); }
  const Ref<Zone::ServerStatusB2C>& ServerStatus() const { return server_status_; }
  const Text& ClientResourceVersion() const { return templates_->ResourceVersion; }
  const Text& ServerResourceVersion() const { return server_version_; }

  int32_t CurrentIntervalMS() const { return interval_; }
  int32_t CurrentPing() const { return ping_; }
  int64_t LocalTimeMS() const { return local_time_; }
  int64_t ServerTimeMS() const { return server_time_; }
  float Gravity() const { return gravity_; }
  float StepHeight() const { return step_height_; }
  int32_t SpaceDivSize() const { return space_div_size_; }
  // The shortest move that counts in this tick.
  float MinStep() const { return min_step_; }
  // A move that points at a unit to within this angle does not slide around it.
  float ElasticAngle() const { return elastic_angle_; }
  float ElasticAngle2() const { return 2 * elastic_angle_; }

  SingleThreadCollectionPool& ObjectPool() { return pool_; }
  IRandom& RandomN() { return random_; }
  Log::Logger& Log() const { return *log_; }

  std::string ZoneUUID;  // for the owner
  Zone::SyncMode ActorSyncMode = Zone::SyncMode::MoveByClient_PreSkillByClient;
  // Then everything is shown where the simulation says, and nothing is eased or predicted.
  bool IsForcedByServer() const { return ActorSyncMode == Zone::SyncMode::ForceByServer; }
  float AsyncUnitPosModifyMaxRange;  // a unit that far from its place jumps there
  float AsyncUnitPosModifyMinRange;  // an actor that near is not corrected

  // ---- Rules ----

  virtual bool IsAttackable(const LayerUnit& src, const LayerUnit& target,
                            Zone::SkillTemplate::CastTarget expectTarget) const;
  virtual bool IsPickableItem(const LayerPlayer& owner, const LayerItem& item, bool no_touch) const;
  Ref<GameData::Helper::FlagGraphPath> FindPathWayPoint(const Text& srcName, const Text& dstName);

  // ---- Events ----

  Event<LayerZone&> LayerInit;
  Event<LayerZone&, Ref<LayerZoneObject>> ObjectEnter;
  Event<LayerZone&, Ref<LayerPlayer>> ActorAdded;       // after its ObjectEnter
  Event<LayerZone&, Ref<LayerZoneObject>> ObjectLeave;  // it is disposed by then
  Event<LayerZone&, LayerEditorDecoration&> DecorationChanged;
  Event<LayerZone&, LayerFlag&> FlagTagChanged;
  // After a message was applied; not for a pack, a server's status, or an event of an unknown object.
  Event<LayerZone&, Message> MessageReceived;
  Event<LayerZone&, Message, Ref<LayerZoneObject>> ObjectMessageReceived;
  Event<LayerZone&, Text> OnChangeBGM;
  Event<LayerZone&, bool, Text> GameOver;  // whether the actor's force has won, and the message
  Event<LayerZone&, Text> OnScriptCommand;
  Event<LayerZone&, Text> OnScriptFile;

 protected:
  void Disposing() override;
  virtual bool LoadSceneData(const Zone::ClientEnterScene& msg, Ref<Editor::SceneData>& sdata);
  // A second scene is an error.
  virtual void InitSceneData(const Zone::ClientEnterScene& msg);
  virtual void InitTerrain(const Zone::ClientEnterScene& msg);
  virtual void DisposeTerrain();

 private:
  using Counted = CountedAs<"LayerZone">;

  // Those that are there now, and have not left by their turn.
  void ForEachObject(FunctionRef<void(LayerZoneObject&)> step);

  void Dispatch(const Message& msg);
  void DispatchToObject(const Ref<Zone::ObjectEvent>& e);

  void AddFlags();
  // False for an id that is there already: that object takes the place of the new one, which is disposed.
  bool addObj(const Ref<LayerZoneObject>& obj);
  void removeObj(uint32_t id);
  Ref<LayerZoneObject> CreateObject(const Ref<Zone::SyncObjectInfo>& record);
  void SyncObject(const Ref<Zone::SyncObjectInfo>& record);
  void SetTag(LayerFlag& flag, const Text& tag);
  void SetEnable(LayerEditorDecoration& decoration, bool enable);

  void DoLockActor(const Ref<Zone::LockActorEvent>& e);
  void DoSyncObjects(const Zone::SyncObjectsEvent& e);
  void DoSyncFlags(const Zone::SyncFlagsEvent& e);
  void DoAddUnit(const Ref<Zone::AddUnitEvent>& e);
  void DoAddSpell(const Ref<Zone::AddSpellEvent>& e);
  void DoAddItem(const Ref<Zone::AddItemEvent>& e);
  void DoRemoveObject(const Zone::RemoveObjectEvent& e) { removeObj(e.object_id); }
  void DoSyncPos(const Ref<Zone::SyncPosEvent>& e);
  void DoDecorationChanged(const Zone::DecorationChangedEvent& e);
  void DoFlagTagChanged(const Zone::FlagTagChangedEvent& e);
  void DoSyncVar(const Zone::SyncEnvironmentVarEvent& e) { environment_.Put(e.Key, e.Value); }
  void DoChangeBGM(const Zone::ChangeBGMEvent& e) { OnChangeBGM(*this, e.FileName); }
  void DoScript(const Zone::DoScriptEvent& e) { OnScriptFile(*this, e.ScriptFileName); }
  void DoScriptCommand(const Zone::ScriptCommandEvent& e) { OnScriptCommand(*this, e.message); }
  void DoGameOver(const Zone::GameOverEvent& e);

  const Ref<Log::Logger> log_;
  SingleThreadCollectionPool pool_;
  PseudoRandom random_;
  Ref<Editor::EditorTemplates> data_root_;
  Ref<Zone::TemplateManager> templates_;

  MessageQueue<Message> messages_;
  MessageQueue<Task> tasks_;
  TimeTaskQueue time_tasks_{pool_};
  PendingZoneRequests requests_;

  Ref<Editor::SceneData> data_;
  Ref<ILayerZoneTerrain> terrain_;
  Ref<GameData::Helper::WayPointAstar> way_points_;
  LayerObjectMap objects_;
  LayerSpace space_{*this, objects_};
  Ref<LayerPlayer> actor_;
  HashMap<Text, Any> environment_;
  Ref<Zone::ServerStatusB2C> server_status_;
  Text server_version_;

  bool loaded_ = false;
  int32_t interval_ = 0;
  int32_t ping_ = 0;
  int32_t space_div_size_ = 0;
  int64_t local_time_ = 0;
  int64_t server_time_ = 0;
  float gravity_ = 0;
  float step_height_ = 0;
  float min_step_;
  float elastic_angle_;
  const Counted counted_;
};

}  // namespace QuarnCore::Game3D::Slave
