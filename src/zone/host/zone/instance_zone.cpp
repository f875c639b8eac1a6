/*
 * Drives a zone through its life: it is built, initialised, stepped and finally disposed of.
 * Update runs one step, in which queued tasks and client actions come first, then objects,
 * positions, flags and timers, and at last the outgoing messages; CloseStep then ends it. Work
 * from outside is queued and waits for a step. Disposal can happen in the middle of a step, so it
 * has two parts: Disposing shuts things down at once, and ReleaseEverything drops the references
 * when no step is running.
 */
#include "zone/host/zone/instance_zone.h"

#include "geometry/cmath.h"
#include "reflection/access/reflection_util.h"
#include "zone/data/loader/editor_templates.h"
#include "zone/data/scene/scene_data.h"
#include "zone/data/settings/config.h"
#include "zone/data/templates/template_manager.h"
#include "zone/host/combat/formula.h"
#include "zone/host/flags/instance_flag.h"
#include "zone/host/runtime/zone_host_factory.h"
#include "zone/host/runtime/zone_host_types.h"
#include "zone/host/unit/instance_unit.h"

namespace QuarnCore::Game3D::Host {

// The strings are names in their own right, so renaming a C++ member must not change them. Some
// getters are listed twice, such as AllObjectsCount, which also appears as allObjsCount. Part
// reads a property from a member object of the zone.
QUARN_DESCRIBE(InstanceZone) {
  d.Class("QuarnCore.Game3D.Host.Instance.InstanceZone", Base<InstanceAttributes>, Implements<IZone>);
  d.Property("UUID", &InstanceZone::UUID);
  d.Property("ZoneName", &InstanceZone::ZoneName);
  d.Property("MaxUnitCount", &InstanceZone::MaxUnitCount);
  d.Property("SpaceDivSize", &InstanceZone::SpaceDivSize);
  d.Property("SpaceXCount", &InstanceZone::Part<&InstanceZone::space_, &ZoneSpace::SpaceXCount>);
  d.Property("SpaceYCount", &InstanceZone::Part<&InstanceZone::space_, &ZoneSpace::SpaceYCount>);
  d.Property("GridCell", &InstanceZone::Part<&InstanceZone::terrain_, &ZoneTerrain::GridCell>);
  d.Property("HasArea", &InstanceZone::Part<&InstanceZone::flags_, &FlagTable::HasArea>);
  d.Property("Gravity", &InstanceZone::Gravity);
  d.Property("ElasticAngle", &InstanceZone::ElasticAngle);
  d.Property("ElasticAngle2", &InstanceZone::ElasticAngle2);
  d.Property("MinStep", &InstanceZone::MinStep);
  d.Property("UpdateIntervalMS", &InstanceZone::UpdateIntervalMS);
  d.Property("PassTimeSEC", &InstanceZone::PassTimeSEC);
  d.Property("SyncPos", &InstanceZone::SyncPos);
  d.Property("AllUnitsCount", &InstanceZone::AllUnitsCount);
  d.Property("AllObjectsCount", &InstanceZone::Part<&InstanceZone::objects_, &ObjectRegistry::AllObjectsCount>);
  d.Property("AllPlayersCount", &InstanceZone::Part<&InstanceZone::objects_, &ObjectRegistry::AllPlayersCount>);
  d.Property("AllSpellsCount", &InstanceZone::Part<&InstanceZone::objects_, &ObjectRegistry::AllSpellsCount>);
  d.Property("AllItemsCount", &InstanceZone::Part<&InstanceZone::objects_, &ObjectRegistry::AllItemsCount>);
  d.Property("allObjsCount", &InstanceZone::Part<&InstanceZone::objects_, &ObjectRegistry::AllObjectsCount>);
  d.Property("GetAllUnitsCount", &InstanceZone::AllUnitsCount);
  d.Property("LastRecvMessageR2B", &InstanceZone::LastRecvMessageR2B);
  d.Property("LastSentMessageB2R", &InstanceZone::LastSentMessageB2R);
}

namespace {

// Scales the configured distance per second to one step: 50 ms at 2 per second gives 0.1.
float MinStepOf(const Zone::Config& cfg, int32_t intervalMS) {
  return static_cast<float>(intervalMS) * cfg.OBJECT_MOVE_TO_MIN_STEP_SEC / 1000.0f;
}

}  // namespace

// ---- The step ----

void InstanceZone::Update(int32_t intervalMS) {
  if (IsDisposed()) return;
  // A nested step would walk the objects again in the middle of their own updates and close the
  // step under the outer one.
  if (stepping_) throw InvalidOperationError("A zone cannot be stepped from within its own step");
  const Ref<InstanceZone> self = Hold(*this);  // a handler may dispose it
  stepping_ = true;
  // Both values must be set before the phases run, since the work of the step reads them.
  mLastInterval = intervalMS;
  mMinStep = MinStepOf(CFG(), intervalMS);
  try {
    RunPhases();
  } catch (...) {
    // The step is closed on failure too. Otherwise stepping_ would stay true and each later Update
    // would throw, and a zone disposed in this step would not release its references.
    CloseStep();
    throw;
  }
  CloseStep();
}

// The order matters. Tasks and actions run before the snapshot, so objects they add are stepped at
// once, while objects added during the stepping wait for the next step. The outbox and the
// channels come last, so that they can carry what handlers and timers have posted in this step.
void InstanceZone::RunPhases() {
  // mTimer is 0 until the first step closes. CloseStep counts a failed step as well, so the start
  // isn't repeated after an exception.
  if (mTimer == 0) StartFirstStep();
  RunTasks();
  RunActions();
  const Snapshot<InstanceZoneObject> objects = objects_.AllObjects();
  UpdateObjects(objects);
  UpdatePositions(objects);
  flags_.Update();
  OnUpdate(*this);
  mTimeTasks.Update(mLastInterval, [this](FunctionRef<void()> call) { Guarded(call); });
  outbox_.UpdateEvents();
  ZoneChannel().Flush(this);
  space_.SpaceDiv().Flush(*this);
}

void InstanceZone::StartFirstStep() {
  // The flags start first, so that handlers of OnInit find them already started.
  flags_.Start();
  OnInit(*this);
}

void InstanceZone::RunTasks() {
  mTasks.ProcessMessages([this](const Task& task) {
    // Tested for each task, because the one before may have disposed the zone; the rest are then
    // taken from the queue without being run.
    if (!IsDisposed()) Guarded([&] { task(*this); });
  });
}

void InstanceZone::RunActions() {
  mSyncActionQueue.ProcessMessages([this](const Ref<Zone::Action>& act) {
    if (!IsDisposed()) Guarded([&] { updateAction(act); });
  });
}

// An action for no particular object goes to the zone's handlers and the formula. One for an
// object is carried out by its unit first, so the handlers and the formula see the unit after it
// has acted.
void InstanceZone::updateAction(const Ref<Zone::Action>& act) {
  const auto objectAction = As<Zone::ObjectAction>(act);
  if (!objectAction) {
    OnHandleAction(*this, act);
    mFormula->OnZoneHandleNetMessage(*this, act);
    return;
  }
  // A sender that is a unit is used directly. Without a sender the cast gives null, and object_id
  // is looked up instead.
  auto* unit = dynamic_cast<InstanceUnit*>(act->sender.get());
  if (!unit) unit = objects_.GetUnit(objectAction->object_id);
  // The unit may have left the zone while the action was waiting, so this is logged and not
  // treated as an error.
  if (!unit) {
    log->Info("Drop message : " + Any(act).ToString());
    return;
  }
  unit->doAction(objectAction);
  OnHandleObjectAction(*unit, objectAction);
  mFormula->OnUnitHandleNetMessage(*unit, objectAction);
}

void InstanceZone::UpdateObjects(const Snapshot<InstanceZoneObject>& objects) {
  for (InstanceZoneObject* object : objects) {
    // An object's step may dispose the zone, and the remaining objects must then not be stepped.
    if (IsDisposed()) return;
    pushes_.BeginObject();
    object->Step();
  }
}

// A second pass over the same snapshot, made when the objects have finished their steps, so a push
// from a later object is included in an earlier one's position. Those whose updatePos answers
// false are neither reported nor sent.
void InstanceZone::UpdatePositions(const Snapshot<InstanceZoneObject>& objects) {
  for (InstanceZoneObject* object : objects) {
    if (!object->updatePos()) continue;
    OnObjectPosChanged(*this, *object);
    outbox_.AddMoved(*object);
  }
}

// Clears what belongs to one step only. Removed objects are released here and not sooner, because
// the snapshot and code within the step use plain pointers to them.
void InstanceZone::CloseStep() {
  pushes_.BeginStep();
  space_.ClearPosDirty();
  outbox_.ForgetMoved();
  objects_.ReleaseRemoved();
  mCurPassTimeMS += mLastInterval;
  ++mTimer;
  stepping_ = false;
  // Disposing leaves the release to this line when it is called within a step. stepping_ is
  // already false here.
  if (IsDisposed()) ReleaseEverything();
}

// ---- Later work ----

void InstanceZone::Guarded(FunctionRef<void()> work) {
  log->Guarded(work);
}

// What a disposed zone is given would never run, and could keep it alive.
void InstanceZone::queueTask(Task task) {
  if (!IsDisposed()) mTasks.Enqueue(std::move(task));
}

void InstanceZone::EnqueueAction(Ref<Zone::Action> act) {
  if (!IsDisposed()) mSyncActionQueue.Enqueue(std::move(act));
}

void InstanceZone::Run(std::function<void()> task) {
  // Adapts a task that needs no zone. It waits for RunTasks instead of running within this call.
  queueTask([task = std::move(task)](InstanceZone&) { task(); });
}

Ref<TimeTaskMS> InstanceZone::AddTimeTask(int32_t intervalMS, int32_t delayMS, int32_t repeat, TickHandler handler) {
  // The wrapper holds the zone by a plain pointer. A Ref would make a cycle, as the zone owns the
  // timers that own the wrapper. An empty handler is allowed and does nothing.
  return mTimeTasks.AddTimeTask(intervalMS, delayMS, repeat, [this, handler = std::move(handler)](TimeTaskMS& task) {
    if (handler && !IsDisposed()) handler(task);
  });
}

Ref<TimeTaskMS> InstanceZone::AddTimeDelayMS(int32_t delayMS, TickHandler handler) {
  return AddTimeTask(0, delayMS, 0, std::move(handler));
}

Ref<TimeTaskMS> InstanceZone::AddTimePeriodicMS(int32_t intervalMS, TickHandler handler) {
  return AddTimeTask(intervalMS, 0, 0, std::move(handler));
}

// ---- Beginning and end ----

InstanceZone::InstanceZone(Ref<Editor::EditorTemplates> dataRoot, Ref<Editor::SceneData> data, int32_t randomSeed)
    : mDataRoot(std::move(dataRoot)),
      mTemplates(mDataRoot->Templates()),
      cfg_(mTemplates->CFG),
      m_SceneData(std::move(data)),
      mZoneName(m_SceneData->ToString()),
      log(Log::LoggerFactory::GetLogger(FormatText("Instance:({0})", mZoneName))),
      mMaxUnitCount(m_SceneData->MaxUnit),
      mSpaceDivSize(m_SceneData->SpaceDiv),
      mGravity(cfg_->GLOBAL_GRAVITY),
      mElasticAngle(CMath::AngleToRadian(cfg_->OBJECT_MOVE_BLOCK_ELASTIC_ANGLE)),
      mMinStep(MinStepOf(*cfg_, NominalIntervalMS())),
      random(static_cast<uint32_t>(randomSeed)) {
  // Refuses a scene whose SpaceDiv is below 2, before Init sets up the space.
  if (mSpaceDivSize < 2) throw ArgumentError("SpaceDivSize must large than map 1 !");
}

InstanceZone::~InstanceZone() = default;

// The constructor calls this while its members are still being initialised, so it may read only
// cfg_, which must be declared ahead of mMinStep. The division drops the remainder: 30 steps a
// second give 33 ms. A rate of 0 gives 0 and avoids dividing by zero.
int32_t InstanceZone::NominalIntervalMS() const {
  return cfg_->SYSTEM_FPS == 0 ? 0 : 1000 / cfg_->SYSTEM_FPS;
}

void InstanceZone::InitOrDispose() {
  Reflection::ReflectionUtil::RegistAssembly(ZoneHostTypes());
  recorded_as_ = FormatText("{0}:{1}", static_cast<const Object*>(this)->RuntimeType().Name(), mZoneName);
  counted_.emplace(recorded_as_);
  try {
    Init();
  } catch (...) {
    // A failed Init leaves the zone half built. It is disposed of here, and the caller still gets
    // the exception.
    Dispose();
    throw;
  }
}

// The factory is handed a zone that is still being built: CreateFormula finds neither terrain nor
// space set up, while CreateQuestAdapter comes after both. Moving a line changes what these calls
// can use.
void InstanceZone::Init() {
  ZoneHostFactory& factory = ZoneHostFactory::Factory();
  mFormula = factory.CreateFormula(*this);
  InitTerrain();
  space_.Init();
  mQuestAdapter = factory.CreateQuestAdapter(*this);
  outbox_.Init();
}

void InstanceZone::InitTerrain() {
  terrain_.Init(ZoneHostFactory::Factory().CreateVoxelWorld(*this, *m_SceneData, *mDataRoot),
                CFG().AI_FIND_PATH_STEP_LIMIT);
}

void InstanceZone::Disposing() {
  // Disposing of the objects may drop the last outside Ref to the zone, so it holds itself until
  // the end.
  const Ref<InstanceZone> self = Hold(*this);
  if (counted_) counted_->Dispose();
  InstanceAttributes::Disposing();
  ClearEvents();
  objects_.DisposeObjects();
  flags_.DisposeFlags();
  DisposeTerrain();
  space_.Dispose();
  // Null when Init failed before the adapter was made.
  if (mQuestAdapter) mQuestAdapter->Dispose();
  // Within a step, callers further up the stack still use the objects and queues, so CloseStep
  // does the release instead.
  if (!stepping_) ReleaseEverything();
}

// Runs outside the phases of a step. Queued tasks, actions and timers go as well as the objects,
// because their closures may hold Refs that lead back to the zone.
void InstanceZone::ReleaseEverything() {
  ClearEvents();
  outbox_.Dispose();
  mTasks.Clear();
  mSyncActionQueue.Clear();
  mTimeTasks.Dispose();
  vars_.Clear();
  reports_.Registers = {};
  objects_.ReleaseAll();
  flags_.ReleaseAll();
  ReleaseAttributes();
  mQuestAdapter = nullptr;
  // A plain formula takes its place instead of null, since updateAction calls through mFormula
  // without a test.
  mFormula = New<IFormula>();  // the game's own rules may hold units
}

}  // namespace QuarnCore::Game3D::Host
