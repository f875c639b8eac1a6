#pragma once

#include <functional>
#include <optional>

#include "core/log/logger.h"
#include "core/numbers/random.h"
#include "core/threading/message_queue.h"
#include "core/time/time_task_queue.h"
#include "reflection/statistics/type_alloc_recorder.h"
#include "zone/host/combat/spell_launcher.h"
#include "zone/host/combat/summoner.h"
#include "zone/host/combat/zone_combat.h"
#include "zone/host/flags/flag_table.h"
#include "zone/host/objects/instance_attributes.h"
#include "zone/host/space/zone_space.h"
#include "zone/host/space/zone_terrain.h"
#include "zone/host/unit/movement/push_budget.h"
#include "zone/host/zone/environment_vars.h"
#include "zone/host/zone/object_registry.h"
#include "zone/host/zone/quest_adapter.h"
#include "zone/host/zone/zone_outbox.h"
#include "zone/host/zone/zone_reports.h"

namespace QuarnCore::Game3D::Host {

// One running zone: the authoritative simulation of a scene, stepped by whole milliseconds. The same scene, seed, steps
// and actions give the same events.
//
// It belongs to the thread that steps it; only `EnqueueAction`, `queueTask` and `Run` may come from others. It is made
// by `Create` and ended by `Dispose`, also from within a step; until then its objects keep it alive.
class InstanceZone : public InstanceAttributes, public IZone, public ZoneEvents {
 public:
  using Task = std::function<void(InstanceZone&)>;

  template <class T = InstanceZone, class... Args>
  static Ref<T> Create(Args&&... args) {
    Ref<T> zone = New<T>(std::forward<Args>(args)...);
    zone->InitOrDispose();
    return zone;
  }
  InstanceZone(Ref<Editor::EditorTemplates> dataRoot, Ref<Editor::SceneData> data, int32_t randomSeed);
  ~InstanceZone() override;

  static int32_t ActiveZoneCount() { return Counted::Recorder().ActiveCount(); }
  static int32_t AllocZoneCount() { return Counted::Recorder().AllocCount(); }

  // ---- Its parts ----

  ObjectRegistry& Objects() { return objects_; }
  const ObjectRegistry& Objects() const { return objects_; }
  FlagTable& Flags() { return flags_; }
  ZoneSpace& Space() { return space_; }
  ZoneTerrain& Terrain() { return terrain_; }
  ZoneCombat& Combat() { return combat_; }
  SpellLauncher& Spells() { return spells_; }
  Summoner& Summons() { return summons_; }
  PushBudget& Pushes() { return pushes_; }
  ZoneReports& Reports() { return reports_; }
  ZoneQuests& Quests() { return quests_; }
  IFormula& Formula() const { return *mFormula; }
  IQuestAdapter& QuestAdapter() const { return *mQuestAdapter; }
  // Lends the working lists of the zone and its objects.
  AbstractCollectionPool& ObjectPool() { return objectPool; }
  IRandom& RandomN() final { return random; }
  Log::Logger& Log() const { return *log; }

  // ---- What it was made from ----

  const Ref<Editor::EditorTemplates>& DataRoot() const { return mDataRoot; }
  const Ref<Zone::TemplateManager>& Templates() const final { return mTemplates; }
  const Zone::Config& CFG() const { return *cfg_; }
  const Ref<Editor::SceneData>& Data() const final { return m_SceneData; }
  const std::string& ZoneName() const { return mZoneName; }
  const Text& UUID() const final { return mUUID; }
  void SetUUID(Text uuid) { mUUID = std::move(uuid); }
  int32_t MaxUnitCount() const { return mMaxUnitCount; }
  // The side of a cell of the grid, in cells of the terrain.
  int32_t SpaceDivSize() const { return mSpaceDivSize; }
  // The length of a step at the configured rate; 0 without one.
  int32_t NominalIntervalMS() const;
  float Gravity() const { return mGravity; }
  // Radians.
  float ElasticAngle() const { return mElasticAngle; }
  float ElasticAngle2() const { return 2 * mElasticAngle; }

  // ---- The step ----

  // An error of a task, an action or a timer is logged. Any other ends the step and passes to the caller; time goes on
  // all the same, and the events go out with the next step.
  virtual void Update(int32_t intervalMS);
  int32_t UpdateIntervalMS() const { return mLastInterval; }
  // The smallest move that counts in this step.
  float MinStep() const { return mMinStep; }
  // The steps completed, and the time at the start of this one.
  uint64_t Tick() const { return mTimer; }
  int64_t PassTimeMS() const { return mCurPassTimeMS; }
  int32_t PassTimeSEC() const final { return ClampToInt(mCurPassTimeMS / 1000); }

  // Both are handled early in the next step, tasks first.
  void queueTask(Task task);
  void EnqueueAction(Ref<Zone::Action> act);
  void Run(std::function<void()> task) final;
  Ref<TimeTaskMS> AddTimeTask(int32_t intervalMS, int32_t delayMS, int32_t repeat, TickHandler handler) override;
  Ref<TimeTaskMS> AddTimeDelayMS(int32_t delayMS, TickHandler handler) override;
  Ref<TimeTaskMS> AddTimePeriodicMS(int32_t intervalMS, TickHandler handler) override;
  // Runs work whose error is to be logged instead of ending the step.
  void Guarded(FunctionRef<void()> work);

  // ---- Events out ----

  // The listener outlives the zone, or is replaced first.
  void SetListener(InstanceZoneListener* listener) { outbox_.Listener = listener; }
  void SetSyncPos(bool enable) { outbox_.SyncPos = enable; }
  bool SyncPos() const { return outbox_.SyncPos; }
  IPostChannel& ZoneChannel() const { return outbox_.ZoneChannel(); }
  // One that happens at a point off the grid is dropped.
  void PostEvent(Ref<Zone::Event> evt) { outbox_.PostEvent(std::move(evt)); }
  // These two are dropped for an object that is not in the zone.
  void PostObjectEvent(InstanceZoneObject& obj, Ref<Zone::ObjectEvent> evt) {
    outbox_.PostObjectEvent(obj, std::move(evt));
  }
  void PostActorResponse(InstanceZoneObject& obj, const Zone::ActorRequest& req, Ref<Zone::ActorResponse> rsp) {
    outbox_.PostActorResponse(obj, req, std::move(rsp));
  }
  // An AddEffectEvent; nothing for no effect.
  void PostEffect(uint32_t senderID, const Vector3& pos, float direction, const Ref<Zone::LaunchEffect>& effect);
  void BroadcastMessageBox(const Text& msg);
  void DoClientScript(const Text& filename);
  bool SendScriptCommand(const Text& reason);
  bool GameOver(uint8_t force, const Text& reason, Ref<IO::IExternalizable> ext = nullptr);

  void RecvMessageFromGameServer(const Ref<ZoneServer::SendMessageR2B>& msg);
  void SendMessageToGameServer(const Text& message) final;
  void SendEventToGameServer(Ref<IO::IExternalizable> evt);

  // ---- Who may be attacked. A derived zone may change the rules. ----

  virtual bool IsVisibleAOI(const InstanceZoneObject& src, const InstanceZoneObject* dst) const;
  virtual bool IsExpectTarget(const InstanceUnit& src, const InstanceUnit& target, CastTarget expectTarget) const;
  virtual bool IsAttackable(const InstanceUnit& src, const InstanceUnit& target, CastTarget expectTarget,
                            AttackReason reason, Weapon weapon) const;
  virtual InstanceUnit* SeekSpellAttackable(InstanceUnit& launcher, const SpellTemplate& spell, const Vector3& pos,
                                            float range, CastTarget expectTarget,
                                            SpellTemplate::SeekingExpect expectSeeking,
                                            const Data::SpellChainLevelInfo* chain);

  // ---- Variables ----

  int32_t ListEnvironmentVars(ArrayList<Ref<Data::EnvironmentVar>>& list) const override;
  void AddEnvironmentVar(const Text& key, Any value, bool syncToClient) override;
  void SetEnvironmentVar(const Text& key, Any value, bool syncToClient) override;
  bool TryGetEnvironmentVar(const Text& key, Any& value) const override;
  auto GetCurrentZoneVars() const { return vars_.ForClient(); }

  QUARN_DESCRIBED(InstanceZone);

 protected:
  // What needs the finished object; an override begins with that of its base.
  virtual void Init();
  virtual void InitTerrain();
  virtual void DisposeTerrain() {}
  virtual void ClearEvents() { ClearZoneEvents(); }
  void Disposing() override;

 private:
  using Counted = CountedAs<"InstanceZone">;

  void InitOrDispose();
  void RunPhases();
  void StartFirstStep();
  void RunTasks();
  void RunActions();
  void updateAction(const Ref<Zone::Action>& act);
  void UpdateObjects(const Snapshot<InstanceZoneObject>& objects);
  void UpdatePositions(const Snapshot<InstanceZoneObject>& objects);
  void CloseStep();
  void ReleaseEverything();
  void Announce(EnvironmentVars::Change change, const Text& key, const Any& value);

  // What only scripts use, through IZone (zone_for_scripts.cpp). The simulation itself asks the parts.
  const GameData::Instance::ZoneRegisters& Registers() const final { return reports_.Registers; }
  const Text& LastRecvMessageR2B() const { return Registers().LastRecvMessageR2B; }
  const Text& LastSentMessageB2R() const { return Registers().LastSentMessageB2R; }
  void SendMessageBox(const Text& message) final;
  void SendEvent(const Ref<Zone::ZoneEvent>& evt) final;
  void SendGameOver(uint8_t winForce, const Text& message) final;
  Ref<IZoneUnit> AddUnit(Data::AddUnit& add) final;
  Ref<IZoneItem> AddItem(Data::AddItem& add) final;
  bool RemoveObject(const Ref<IZoneObject>& obj) final;
  Ref<IAoiStatus> CreateAOI(const Ref<IZoneUnit>& owner) final;
  int32_t AllUnitsCount() const final;
  int32_t GetForceUnitsCount(uint8_t force) const final;
  int32_t GetTotalForceDead(uint8_t force) const final;
  Ref<IZoneObject> GetObject(uint32_t oid) const final;
  Ref<IZoneUnit> GetUnitByName(const Text& name) const final;
  Ref<IZoneUnit> GetUnitByTemplate(int32_t templateID) const final;
  Ref<IZoneItem> GetItemByName(const Text& name) const final;
  Ref<IEditFlag> GetFlag(const Text& name) const final;
  Ref<IEditArea> GetArea(const Vector3& pos) const final;
  Ref<IZoneUnit> SelectRandomUnit(Visitor<IZoneUnit> select) final;
  Ref<IZoneUnit> ForEachForceUnits(uint8_t force, Visitor<IZoneUnit> visitor) final;
  Vector3 FindNearRandomMoveablePos(const Vector3& pos, float radius) final;
  bool TouchObject2(const IZonePositionObject& a, const IZonePositionObject& b) const final;
  Ref<IZoneObject> ForEachObjectsInSphere(const BoundingSphere& shape, Visitor<IZoneObject> v) final;
  Ref<IZoneObject> ForEachObjectsInCylinder(const VoxelCylinder& shape, Visitor<IZoneObject> v) final;
  Ref<IZoneObject> ForEachObjectsInAABB(const BoundingBox& shape, Visitor<IZoneObject> v) final;
  Ref<IZonePositionObject> ForEachSpaceStaticBlock(Vector2 pos, PlaceVisitor v) final;
  Ref<IZonePositionObject> ForEachSpaceObjects(Vector2 pos, PlaceVisitor v) final;
  Ref<IZonePositionObject> ForEachSpaceObjectsInRound(Vector2 pos, float radius, PlaceVisitor v) final;
  Ref<IZonePositionObject> ForEachSpaceObjectsInRect(Vector2 min, Vector2 max, PlaceVisitor v) final;

  const Ref<Editor::EditorTemplates> mDataRoot;
  const Ref<Zone::TemplateManager> mTemplates;
  const Ref<const Zone::Config> cfg_;
  const Ref<Editor::SceneData> m_SceneData;
  const std::string mZoneName;
  const Ref<Log::Logger> log;
  const int32_t mMaxUnitCount;
  const int32_t mSpaceDivSize;
  const float mGravity;
  const float mElasticAngle;
  Text mUUID = "";
  std::string recorded_as_;
  std::optional<Counted> counted_;

  int32_t mLastInterval = 0;
  float mMinStep = 0;
  uint64_t mTimer = 0;
  int64_t mCurPassTimeMS = 0;
  bool stepping_ = false;

  PseudoRandom random;
  SingleThreadCollectionPool objectPool;
  MessageQueue<Task> mTasks;
  MessageQueue<Ref<Zone::Action>> mSyncActionQueue;
  TimeTaskQueue mTimeTasks{objectPool};
  Ref<IFormula> mFormula;
  Ref<IQuestAdapter> mQuestAdapter;

  ZoneTerrain terrain_{*this};
  ZoneSpace space_{*this};
  ObjectRegistry objects_{*this};
  FlagTable flags_;
  ZoneOutbox outbox_{*this};
  ZoneCombat combat_{*this};
  SpellLauncher spells_{*this};
  Summoner summons_{*this};
  PushBudget pushes_;
  ZoneReports reports_{*this};
  ZoneQuests quests_{*this};
  EnvironmentVars vars_;
};

}  // namespace QuarnCore::Game3D::Host
