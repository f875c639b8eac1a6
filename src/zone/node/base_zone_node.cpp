/*
 * Drives a zone through a chain of scheduled steps. Start stores the scene and a start task; each
 * step then takes the locker, runs the queued tasks, updates the zone, hands out its events and
 * schedules the next step, so two steps of a node don't overlap. Stop only closes the task queue.
 * The next step notices that, still does its work, and goes through End, which refuses what is
 * left, completes the task of StopAsync and disposes the zone.
 */
#include "zone/node/base_zone_node.h"

#include "core/cutils.h"
#include "core/executors/thread_executor.h"
#include "zone/data/loader/editor_templates.h"
#include "zone/host/runtime/zone_host_factory.h"

namespace QuarnCore::Game3D::Host {
namespace {

// All nodes share them. They are few, so that many nodes, or some that overrun, don't take all processors. They are not
// the pool's, whose work may wait for what only a step can give.
Concurrent::Executor& StepThreads() {
  // hardware_concurrency may return 0 when it can't tell, hence the lower bound.
  static auto& threads = *new Concurrent::ThreadExecutor(  // never destroyed: they run until the process ends
      std::max(4, static_cast<int32_t>(std::thread::hardware_concurrency())));
  return threads;
}

}  // namespace

BaseZoneNode::BaseZoneNode(Ref<IZoneNodeServer> server, Ref<Editor::EditorTemplates> data_root,
                           const ZoneNodeConfig& cfg)
    : log(Log::LoggerFactory::GetLogger("ZoneNode")),
      mServer(std::move(server)),
      mDataRoot(std::move(data_root)),
      mConfig(cfg.Clone()) {
  // Only this node runs its tasks, so they may know it by its address.
  NodeTasks::ListenTo(*mServer, mTasks, Bind(this, &BaseZoneNode::OnGameServerRpcInvoke),
                      Bind(this, &BaseZoneNode::OnGameServerRpcCall));
}

BaseZoneNode::~BaseZoneNode() {
  // Of a node that was never started.
  mTasks->Close();
  for (const NodeTasks::Item& task : mTasks->TakeAll()) Guarded([&] { task.Refuse(); });
  // Try, because End may have completed it already. Without this, whoever waits on StopAsync of a
  // node that was never started would wait forever.
  stopped_.TrySetResult(mZone);
}

const Ref<Zone::TemplateManager>& BaseZoneNode::Templates() const {
  return mDataRoot->Templates();
}

Ref<Editor::PointData> BaseZoneNode::GetScenePointData(const Text& name) const {
  for (const Ref<Editor::PointData>& point : *mSceneData->Points) {
    if (point->Name == name) return point;
  }
  return nullptr;
}

std::string BaseZoneNode::ToString() const {
  if (!mZone) return "Unable to load scene";
  return mSceneData->Name.value_or("") + "(" + std::to_string(SceneID()) + "):" + mZone->UUID().value_or("");
}

// ---- Starting ----

void BaseZoneNode::Start(Ref<Editor::SceneData> data, Started started) {
  // The exchange lets one caller through even when two threads start at once. The flag stays set
  // after a failure.
  if (mStarted.exchange(true)) throw InvalidOperationError("The zone node has been started already");
  std::unique_lock guard(locker);
  mFixedUpdateInterval = mConfig->GAME_UPDATE_INTERVAL_MS;
  mSceneData = std::move(data);
  try {
    for (const auto& point : *mSceneData->Points) mSceneObjMap.Add(point->Name, point);
    for (const auto& region : *mSceneData->Regions) mSceneObjMap.Add(region->Name, region);
    for (const auto& decoration : *mSceneData->Decorations) mSceneObjMap.Add(decoration->Name, decoration);
  } catch (...) {
    // No step has been scheduled yet, so the node is ended here. `started` is not told, since
    // start_task_ is still empty; the caller gets the exception instead.
    End();
    throw;
  }
  mLastUpdateTime = CUtils::TickTimeMS();
  mIsRunning = true;
  // Kept apart from mTasks, so that it runs before tasks queued ahead of Start, and also when Stop
  // has closed the queue before the first step.
  start_task_ = {[this, started] { CreateZone(started); },
                 [started](const std::exception_ptr& error) {
                   if (started) started(nullptr, error);
                 }};
  // timer_start is virtual, and an override that calls Update needs this lock.
  guard.unlock();
  timer_start();
}

Threading::Task<Ref<EditorScene>> BaseZoneNode::StartAsync(Ref<Editor::SceneData> data) {
  const Threading::TaskCompletionSource<Ref<EditorScene>> outcome;
  Start(std::move(data), [outcome](const Ref<EditorScene>& zone, const std::exception_ptr& error) {
    error ? outcome.TrySetException(error) : outcome.TrySetResult(zone);
  });
  return outcome.GetTask();
}

void BaseZoneNode::CreateZone(const Started& started) {
  const std::exception_ptr error = log->Guarded([&] {
    mZone = ZoneHostFactory::Factory().CreateEditorScene(mDataRoot, mSceneData);
    mZone->SetListener(this);
    OnZoneCreated(*mZone);
    OnStarted();
    OnZoneStart(mZone);
    if (started) started(mZone, nullptr);
  });
  if (!error) return;
  // With this off, RunTasks refuses the rest of its batch, the zone isn't stepped, and Update ends
  // the node when this step closes.
  mIsRunning = false;
  mTasks->Close();
  if (started) started(nullptr, error);
}

// ---- The timer ----

void BaseZoneNode::SetServerUpdateIntervalMS(int32_t value) {
  if (mFixedUpdateInterval.exchange(value) != value) timer_change(value);
}

void BaseZoneNode::timer_start() {
  StepAfter(mFixedUpdateInterval);
}

void BaseZoneNode::timer_update() {
  // The pause is what the step has left of the interval: 30 ms after a step of 20 at an interval
  // of 50. After a step of 70 the result is -20, which StepAfter raises to 0.
  if (Update()) StepAfter(mFixedUpdateInterval - mLastUsedTime);
}

void BaseZoneNode::StepAfter(int64_t delayMS) {
  // The captured Ref keeps the node alive between steps. Once Update returns false nothing more is
  // scheduled, and the node is let go.
  StepThreads().Schedule([self = shared_from_this()] { self->timer_update(); },
                         ClampToInt(std::max<int64_t>(delayMS, 0)));
}

// ---- The step ----

bool BaseZoneNode::Update() {
  const std::lock_guard guard(locker);
  if (!mIsRunning) return false;
  stepping_thread_ = std::this_thread::get_id();
  // Read before any work, so a Stop from another thread during this step leaves a full step to
  // follow. Stop sets the flag itself when called inside the step.
  last_step_ = IsShutDown();

  const int64_t now = CUtils::TickTimeMS();
  const int64_t elapsed = now - mLastUpdateTime.exchange(now);
  // At an interval of 50 the cap is 100: if 400 ms have passed since the last step, the zone is
  // stepped by 100 and the other 300 are dropped.
  const int64_t cap = 2 * int64_t{mFixedUpdateInterval};
  Guarded([&] { UpdateZone(ClampToInt(std::min(elapsed, cap))); });
  if (last_step_ || !mIsRunning) End();
  mLastUsedTime = CUtils::TickTimeMS() - now;
  if (mZone && mIsRunning && mLastUsedTime > cap) WarnOfOverload(cap);

  // This thread goes on to step other nodes. A Stop that one of them makes on this node must not
  // pass for a call from inside its own step.
  stepping_thread_ = std::thread::id();
  return mIsRunning;
}

void BaseZoneNode::UpdateZone(int32_t intervalMS) {
  Guarded([&] { RunPhases(intervalMS); });
  OnFinallUpdate();
}

void BaseZoneNode::RunPhases(int32_t intervalMS) {
  OnBeginUpdate();
  OnZoneBeginUpdate(mZone);
  RunTasks();
  // Until here, hooks and tasks can still read the events of the previous step.
  mPostZoneEvents.Clear();
  // Two steps within one millisecond leave 0 to pass on. The zone is then not updated, but the
  // events and hooks that follow still run.
  if (intervalMS >= 1 && mZone && mIsRunning) {
    Guarded([&] { mZone->Update(intervalMS); });
    OnZoneUpdate();
  }
  OnZonePostEvents(mZone, mPostZoneEvents);
  OnEndUpdate();
  OnZoneEndUpdate(mZone);
}

void BaseZoneNode::RunTasks() {
  // Taken as one batch: a task queued by one of these waits for the next step, so a task that
  // queues itself again can't hold up this one.
  const std::deque<NodeTasks::Item> batch = mTasks->TakeAll();
  if (const auto start = std::exchange(start_task_, std::nullopt)) Guarded(start->run);
  for (const NodeTasks::Item& task : batch) Guarded([&] { mIsRunning ? task.run() : task.Refuse(); });
}

void BaseZoneNode::OnEventHandler(const EventQueue& events) {
  // The count is read anew each round, so that events posted by a hook are handled in the same
  // pass.
  for (int32_t i = 0; i < events.Count(); ++i) {
    Ref<Zone::Event> event = events[i];  // the hook may post, and so move the queue
    if (OnMessageHandlerFromInstanceZone(event)) continue;
    OnZoneEventCollected(event);
    mPostZoneEvents.Add(std::move(event));
  }
}

std::exception_ptr BaseZoneNode::Guarded(FunctionRef<void()> work) {
  const std::exception_ptr error = log->Guarded(work);
  // Under the logger's guard alone, so that an error thrown by OnError is logged and doesn't call
  // it again.
  if (error) log->Guarded([&] { OnError(error); });
  return error;
}

void BaseZoneNode::WarnOfOverload(int64_t limitMS) const {
  const ObjectRegistry& objects = mZone->Objects();
  log->WarnFormat(
      "update time overload at zone[{0}] : stopwatch time {1} > update interval limit {2}\n\t units  count = {3}\n"
      "\t spells count = {4}\n\t items  count = {5}\n\t player count = {6}",
      ToString(), LastElapsedTime(), limitMS, objects.AllUnitsCount(), objects.AllSpellsCount(),
      objects.AllItemsCount(), objects.AllPlayersCount());
}

// ---- Stopping ----

void BaseZoneNode::Stop() {
  mTasks->Close();
  // last_step_ is a plain bool guarded by the locker, which the stepping thread holds; other
  // threads leave it alone.
  if (stepping_thread_ == std::this_thread::get_id()) last_step_ = true;
}

Threading::Task<Ref<EditorScene>> BaseZoneNode::StopAsync() {
  Stop();
  return stopped_.GetTask();
}

// Every way out of the loop comes here, and no failure keeps the next thing from being done.
void BaseZoneNode::End() {
  mIsRunning = false;
  mTasks->Close();
  // Still set if a hook threw before RunTasks in a first step that is also the last. `started`
  // then hears of an error.
  if (const auto start = std::exchange(start_task_, std::nullopt)) Guarded([&] { start->Refuse(); });
  for (const NodeTasks::Item& task : mTasks->TakeAll()) Guarded([&] { task.Refuse(); });
  Guarded([this] { timer_exit(); });
  // False after a failed start that nobody had asked to stop, so the stop hooks stay silent then.
  if (last_step_) {
    Guarded([this] {
      OnStopped();
      OnZoneStop(mZone);
    });
  }
  // Comes before the zone is disposed, so the end of StopAsync doesn't mean that disposal is done;
  // IsDisposed tells that.
  Guarded([this] { stopped_.TrySetResult(mZone); });

  Guarded([this] { OnDisposing(); });
  mPostZoneEvents.Clear();
  if (mZone) {
    Guarded([this] {
      mZone->Dispose();
      OnZoneDisposed(mZone);
    });
  }
  Guarded([this] { OnDisposed(); });
  // After OnZoneDisposed, which still needs its listeners.
  Guarded([this] { OnDisposeEvents(); });
  counted_.Dispose();
  mIsDisposed = true;
}

void BaseZoneNode::OnDisposeEvents() {
  ClearAll(OnZoneStart, OnZoneStop, OnZonePostEvents, OnZoneDisposed, OnZoneBeginUpdate, OnZoneEndUpdate);
}

}  // namespace QuarnCore::Game3D::Host
