#pragma once

#include "data/lua/lua_system.h"
#include "gameevent/events/custom_event.h"

namespace QuarnCore::GameEvent {

class LuaEventManager;

class LuaBaseEvent : public CustomEvent {
 public:
  // None under another kind of manager.
  Ref<LuaEventManager> Mgr() const;

  QUARN_DESCRIBED(LuaBaseEvent);
};

// An event whose behaviour is a script's table. It reads these functions at its start, and calls those that are there:
//
//   Start(t)   BeforeStop(t)   Stop(t, success)   Resume(t, success, eventID), when a wait is over
//
// It writes `ID` into the table, and before `BeforeStop` also `IsSuccessed` and `ResultReason`. All of it belongs to
// the updating thread.
class LuaWorldEvent : public LuaBaseEvent {
 public:
  using IDs = std::vector<int32_t>;

  // The table's `ScriptDesc` becomes the event's description.
  void SetTable(Ref<Lua::ILuaTable> etable);
  // The table under "script", until the event has stopped.
  Any GetSandbox() const;

  // One wait at a time; false when this event is ending. The stop of a child ends a wait at once, that of another
  // event in the next update. An event that the manager has never known counts as succeeded, and so do no events.
  //
  // Also false for an event that has ended.
  bool Wait(int32_t id);
  // For all children; resumes with true and 0.
  bool WaitAll();
  // For the first to end. The others fail with "SelectWaitList" before the script goes on.
  bool WaitSelect(IDs ids) { return WaitFor(waits_.select, std::move(ids)); }
  // For all; resumes with false and the last that failed, or true and 0.
  bool WaitParallel(IDs ids) { return WaitFor(waits_.parallel, std::move(ids)); }
  // For the first to end.
  bool WaitAny(IDs ids) { return WaitFor(waits_.any, std::move(ids)); }
  void ResumeLuaFunction(bool result, int32_t eventID);
  // Ends the wait that the stop of that event satisfies.
  void CheckStopEvent(int32_t eID);

  // The function runs without a current event. An error in it fails this event.
  void BindTrigger(BaseEvent& e, Ref<Lua::ILuaFunction> handler);

  QUARN_DESCRIBED(LuaWorldEvent);

 protected:
  void OnStart() override;
  void OnUpdate(int32_t ms) override;
  void OnChildStop(BaseEvent& e) override;
  void OnBeforeStop() override;
  void OnStop() override;
  bool IsCachable() override;

 private:
  struct Script {
    Ref<Lua::ILuaTable> table;
    Ref<Lua::ILuaFunction> start, beforeStop, stop, resume;
  };
  struct Waits {
    int32_t id = 0;
    bool all = false;
    IDs select, parallel, any;
  };

  bool IsEnding() const { return IsStoped() || IsBeforeStop(); }
  bool WaitFor(IDs& list, IDs ids);
  std::optional<int32_t> FirstEnded(const IDs& ids) const;
  bool CountsAsSucceeded(int32_t id) const;
  void ResumeWithOutcomeOf(int32_t id) { ResumeLuaFunction(CountsAsSucceeded(id), id); }
  void ResumeIfParallelEnded();
  void EndSelect(int32_t winner);

  Script script_;
  Waits waits_;
};

}  // namespace QuarnCore::GameEvent
