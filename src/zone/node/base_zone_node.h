#pragma once

#include <atomic>
#include <memory>
#include <optional>
#include <thread>

#include "core/threading/task.h"
#include "reflection/statistics/type_alloc_recorder.h"
#include "zone/data/scene/scene_data.h"
#include "zone/host/runtime/editor_scene.h"
#include "zone/host/runtime/zone_node_config.h"
#include "zone/node/node_tasks.h"

namespace QuarnCore::Game3D::Host {

// Runs one zone for a battle server: steps it at a fixed interval, one step at a time, on a few threads that all nodes
// share, and runs the work that was queued from any thread before each. Time that is lost to a stall is not caught up.
//
// A node is held by a Ref, and holds itself from `Start` until it has stopped; it is not started again. Hooks, events
// and tasks run inside a step, and only there may the zone be touched. Their errors are logged and go to `OnError`.
class BaseZoneNode : private InstanceZoneListener, public std::enable_shared_from_this<BaseZoneNode> {
 public:
  using Task = NodeTasks::Task;
  using Started = std::function<void(const Ref<EditorScene>& zone, const std::exception_ptr& error)>;

  // It keeps a clone of the settings.
  BaseZoneNode(Ref<IZoneNodeServer> server, Ref<Editor::EditorTemplates> data_root, const ZoneNodeConfig& cfg);
  ~BaseZoneNode() override;

  // ---- Starting and stopping, from any thread ----

  // The first step makes the zone, and tells `started`. If that fails the node ends. A second start is an error, and so
  // is a scene whose points, regions and decorations share a name.
  virtual void Start(Ref<Editor::SceneData> data, Started started);
  virtual Threading::Task<Ref<EditorScene>> StartAsync(Ref<Editor::SceneData> data);
  // No more work is accepted. The node stops at the end of the next step, or of this one when called inside it; work
  // that has not run by then fails with "Zone is Shutdown". It does not wait.
  virtual void Stop();
  // Ends when `OnZoneStop` has been raised, or when the node has ended over a failed start.
  virtual Threading::Task<Ref<EditorScene>> StopAsync();

  bool IsStarted() const { return mStarted; }
  bool IsRunning() const { return mIsRunning; }
  bool IsShutDown() const { return mTasks->IsClosed(); }
  bool IsDisposed() const { return mIsDisposed; }

  // ---- What it was made from ----

  IZoneNodeServer& Server() const { return *mServer; }
  const Ref<Editor::EditorTemplates>& DataRoot() const { return mDataRoot; }
  const Ref<Zone::TemplateManager>& Templates() const;
  const ZoneNodeConfig& Config() const { return *mConfig; }
  Ref<ZoneNodeConfig> CopyConfig() const { return mConfig->Clone(); }

  // ---- Its scene, once it is started ----

  const Ref<Editor::SceneData>& SceneData() const { return mSceneData; }
  std::string Name() const { return mSceneData ? mSceneData->ToString() : "null"; }
  int32_t SceneID() const { return mSceneData->ID; }
  Ref<Editor::PointData> GetScenePointData(const Text& name) const;
  Ref<Editor::SceneObjectData> FindSceneObjData(const std::string& name) const { return mSceneObjMap.Get(name); }
  // None until the first step has made it.
  const Ref<EditorScene>& Zone() const { return mZone; }
  // The events of this step that no hook has taken.
  const EventQueue& PostZoneEvents() const { return mPostZoneEvents; }
  std::string ToString() const;

  // ---- Time, in milliseconds ----

  int32_t ServerUpdateIntervalMS() const { return mFixedUpdateInterval; }
  // Counts from the next pause.
  void SetServerUpdateIntervalMS(int32_t value);
  int32_t ClientUpdateIntervalMS() const { return mConfig->GAME_UPDATE_INTERVAL_MS; }
  // When the latest step began, and how long it took.
  int64_t LastUpdateTime() const { return mLastUpdateTime; }
  int64_t LastElapsedTime() const { return mLastUsedTime; }
  std::atomic<bool> IsAutoUpdate{true};  // only kept

  // ---- Events. The zone is none at the beginning of the first step, and where making it has failed. ----

  Event<Ref<EditorScene>> OnZoneStart;
  Event<Ref<EditorScene>> OnZoneStop;
  Event<Ref<EditorScene>, EventQueue> OnZonePostEvents;
  Event<Ref<EditorScene>> OnZoneDisposed;
  Event<Ref<EditorScene>> OnZoneBeginUpdate;
  Event<Ref<EditorScene>> OnZoneEndUpdate;

 protected:
  // For the next step; an error after `Stop`.
  void QueueTask(Task task) { mTasks->Add(std::move(task)); }
  // One step; false when it was the last.
  bool Update();
  // The error of `work`, logged and passed to `OnError`; else none.
  std::exception_ptr Guarded(FunctionRef<void()> work);

  // ---- Hooks, in the order of a node's life ----

  virtual void OnZoneCreated(EditorScene& zone) { zone.SetSyncPos(false); }
  virtual void OnStarted() {}
  virtual void OnBeginUpdate() {}
  virtual void OnGameServerRpcInvoke(const Ref<Object>& /*msg*/) {}
  virtual void OnGameServerRpcCall(const Ref<Object>& /*msg*/, const IZoneNodeServer::RpcCallback& /*callback*/) {}
  // True takes the event.
  virtual bool OnMessageHandlerFromInstanceZone(const Ref<Zone::Event>& /*event*/) { return false; }
  // For each event that was not taken. The objects that this step has removed are still whole.
  virtual void OnZoneEventCollected(const Ref<Zone::Event>& /*event*/) {}
  // After the zone's step, also one that has failed.
  virtual void OnZoneUpdate() {}
  virtual void OnEndUpdate() {}
  // Whatever has failed in the step.
  virtual void OnFinallUpdate() {}
  virtual void OnError(const std::exception_ptr& /*err*/) {}
  virtual void OnStopped() {}
  virtual void OnDisposing() {}
  virtual void OnDisposed() {}
  virtual void OnDisposeEvents();

  // ---- The timer ----

  virtual void timer_start();
  virtual void timer_update();
  virtual void timer_change(int32_t /*intervalMS*/) {}
  virtual void timer_exit() {}
  virtual void UpdateZone(int32_t intervalMS);

  const Ref<Log::Logger> log;
  const Ref<NodeTasks> mTasks = New<NodeTasks>();

 private:
  friend class PlayerClient;

  void OnEventHandler(const EventQueue& events) override;
  void StepAfter(int64_t delayMS);
  void RunPhases(int32_t intervalMS);
  void CreateZone(const Started& started);
  void RunTasks();
  void WarnOfOverload(int64_t limitMS) const;
  void End();

  const Ref<IZoneNodeServer> mServer;
  const Ref<Editor::EditorTemplates> mDataRoot;
  const Ref<const ZoneNodeConfig> mConfig;
  const Threading::TaskCompletionSource<Ref<EditorScene>> stopped_;

  std::atomic<int32_t> mFixedUpdateInterval{0};
  std::atomic<int64_t> mLastUpdateTime{0};
  std::atomic<int64_t> mLastUsedTime{0};
  std::atomic<bool> mStarted{false};
  std::atomic<bool> mIsRunning{false};
  std::atomic<bool> mIsDisposed{false};
  std::atomic<std::thread::id> stepping_thread_;

  std::mutex locker;  // held for a whole step, over what follows
  Ref<Editor::SceneData> mSceneData;
  HashMap<Text, Ref<Editor::SceneObjectData>> mSceneObjMap;
  std::optional<NodeTasks::Item> start_task_;
  bool last_step_ = false;
  Ref<EditorScene> mZone;
  EventQueue mPostZoneEvents;
  const CountedAs<"BaseZoneNode"> counted_;
};

}  // namespace QuarnCore::Game3D::Host
