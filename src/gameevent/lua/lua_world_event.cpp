/*
 * Runs a script's table as an event. The table's functions are called as the event starts and
 * stops, with the event on the manager's stack so that what the script asks for applies to it. A
 * wait only notes its condition in `waits_`; the stop of a child or the next update checks it, and
 * `ResumeLuaFunction` clears it and calls `Resume`. `script_` gets its table from `SetTable` and
 * its functions at the start, and is emptied after `Stop`.
 */
#include "gameevent/lua/lua_world_event.h"

#include <algorithm>

#include "gameevent/lua/lua_event_manager.h"
#include "gameevent/lua/script_calls.h"

namespace QuarnCore::GameEvent {
namespace {

// Makes an event, or none, the current one for a scope.
class AsCurrent {
 public:
  explicit AsCurrent(LuaWorldEvent& e) : AsCurrent(e.Mgr(), StaticCast<LuaWorldEvent>(e.shared_from_this())) {}
  AsCurrent(Ref<LuaEventManager> manager, Ref<LuaWorldEvent> e) : manager_(std::move(manager)) {
    manager_->PushLuaEvent(std::move(e));
  }
  AsCurrent(const AsCurrent&) = delete;
  AsCurrent& operator=(const AsCurrent&) = delete;
  ~AsCurrent() { manager_->PopLuaEvent(); }

 private:
  const Ref<LuaEventManager> manager_;
};

bool Lists(const LuaWorldEvent::IDs& ids, int32_t id) {
  return std::ranges::find(ids, id) != ids.end();
}

}  // namespace

QUARN_DESCRIBE(LuaBaseEvent) {
  d.Class("QuarnCore.GameEvent.Lua.LuaBaseEvent", Base<CustomEvent>);
}

Ref<LuaEventManager> LuaBaseEvent::Mgr() const {
  return As<LuaEventManager>(BaseEvent::Mgr());
}

QUARN_DESCRIBE(LuaWorldEvent) {
  d.Class("QuarnCore.GameEvent.Lua.LuaWorldEvent", Base<LuaBaseEvent>);
}

// ---- the script's table ----

void LuaWorldEvent::SetTable(Ref<Lua::ILuaTable> etable) {
  etable->Set("ID", ID());
  if (const Any desc = etable->Get("ScriptDesc")) SetDesc(desc.ToString());
  script_.table = std::move(etable);
}

Any LuaWorldEvent::GetSandbox() const {
  return script_.table->Get("script").As<Ref<Lua::ILuaTable>>()->InnerTable();
}

void LuaWorldEvent::OnStart() {
  const AsCurrent current(*this);
  // A local reference, as `Start` may end the event, which empties `script_`. The functions are
  // taken before it runs, so one that it replaces in the table has no effect.
  const Ref<Lua::ILuaTable> table = script_.table;
  const auto function = [&](const char* name) { return table->System()->CastToLuaFunction(table->Get(name)); };
  script_ = {table, function("Start"), function("BeforeStop"), function("Stop"), function("Resume")};
  SafeCallFunction(script_.start, {table->InnerTable()});
}

void LuaWorldEvent::OnBeforeStop() {
  const AsCurrent current(*this);
  script_.table->Set("IsSuccessed", NextState() == EventState::Successed);
  script_.table->Set("ResultReason", ResultReason());
  SafeCallFunction(script_.beforeStop, {script_.table->InnerTable()});
}

void LuaWorldEvent::OnStop() {
  const AsCurrent current(*this);
  // Triggers are cut off first, so that no handler bound earlier runs during or after `Stop`.
  RemoveAllBindTriggers();
  try {
    SafeCallFunction(script_.stop, {script_.table->InnerTable(), IsSuccessed()});
  } catch (const std::exception&) {
    script_ = {};
    throw;
  }
  script_ = {};
}

bool LuaWorldEvent::IsCachable() {
  script_ = {};
  waits_ = {};
  return true;
}

void LuaWorldEvent::BindTrigger(BaseEvent& e, Ref<Lua::ILuaFunction> handler) {
  BaseEvent::BindTrigger(e, [this, handler = std::move(handler)](BaseEvent&, const UnionValue& value) {
    // The subscription holds a bare `this`, so `OnStop` has to remove it; `self` keeps the event
    // alive if the handler ends it. After an error `result` stays null.
    const auto self = shared_from_this();
    UnionValue result;
    Guarded([&] {
      const AsCurrent none(Mgr(), nullptr);
      result = SafeCallWithValue(handler, value);
    });
    return result;
  });
}

// ---- waits ----

bool LuaWorldEvent::Wait(int32_t id) {
  // False tells the script to go on by itself, since no `Resume` will come.
  if (IsEnding() || Mgr()->IsEventStoped(id)) return false;
  waits_.id = id;
  waits_.all = false;
  return true;
}

bool LuaWorldEvent::WaitAll() {
  if (IsEnding()) return false;
  waits_.id = 0;
  waits_.all = true;
  return true;
}

bool LuaWorldEvent::WaitFor(IDs& list, IDs ids) {
  if (IsEnding()) return false;
  // No event has this ID, so that a wait for none ends too.
  if (ids.empty()) ids.push_back(0);
  // An empty list is {0} by now: the next update finds 0 stopped, and `Resume` gets true and 0.
  list = std::move(ids);
  return true;
}

void LuaWorldEvent::OnUpdate(int32_t) {
  // Polled for events that are no children of this one, and for those that ended before the wait
  // was noted.
  if (waits_.id != 0) {
    if (Mgr()->IsEventStoped(waits_.id)) ResumeWithOutcomeOf(waits_.id);
  } else if (waits_.all && IsChildrenStoped()) {
    ResumeLuaFunction(true, 0);
  } else if (!waits_.select.empty()) {
    if (const auto winner = FirstEnded(waits_.select)) EndSelect(*winner);
  } else if (!waits_.parallel.empty()) {
    ResumeIfParallelEnded();
  } else if (const auto first = FirstEnded(waits_.any)) {
    ResumeWithOutcomeOf(*first);
  }
}

void LuaWorldEvent::OnChildStop(BaseEvent& e) {
  if (!IsEnding()) Guarded([&] { CheckStopEvent(e.ID()); });  // an error of this script is not the child's
}

void LuaWorldEvent::CheckStopEvent(int32_t eID) {
  if (eID == waits_.id) {
    ResumeWithOutcomeOf(eID);
  } else if (waits_.all && IsChildrenStoped()) {
    ResumeLuaFunction(true, 0);
  } else if (!waits_.select.empty()) {
    if (Lists(waits_.select, eID)) EndSelect(eID);
  } else if (!waits_.parallel.empty()) {
    if (Lists(waits_.parallel, eID)) ResumeIfParallelEnded();
  } else if (Lists(waits_.any, eID)) {
    ResumeWithOutcomeOf(eID);
  }
}

std::optional<int32_t> LuaWorldEvent::FirstEnded(const IDs& ids) const {
  // By place in the list, not by time: if both events of {7, 9} end between two updates, 7 is the
  // winner.
  const auto found = std::ranges::find_if(ids, [&](int32_t id) { return Mgr()->IsEventStoped(id); });
  return found == ids.end() ? std::nullopt : std::optional(*found);
}

// The wait ends first, or a loser that is a child would be taken for the winner.
void LuaWorldEvent::EndSelect(int32_t winner) {
  // With {3, 5, 8} and the winner 5, 3 and 8 are stopped; one that is already over is left alone.
  for (const int32_t id : std::exchange(waits_, {}).select) {
    if (id != winner) Mgr()->StopEvent(id, false, "SelectWaitList");
  }
  ResumeWithOutcomeOf(winner);
}

bool LuaWorldEvent::CountsAsSucceeded(int32_t id) const {
  const auto outcome = Mgr()->OutcomeOf(id);
  return !outcome || outcome->IsSuccess;
}

void LuaWorldEvent::ResumeIfParallelEnded() {
  const IDs& ids = waits_.parallel;
  // Their outcomes, which are copies, only once all have one.
  if (!std::ranges::all_of(ids, [&](int32_t id) { return Mgr()->IsEventStoped(id); })) return;
  int32_t failed = 0;
  // With {4, 6, 9}, where 4 and 6 failed, `failed` ends as 6. The loop is done with `ids` before
  // `ResumeLuaFunction` empties the list that it refers to.
  for (const int32_t id : ids) {
    if (!CountsAsSucceeded(id)) failed = id;
  }
  ResumeLuaFunction(failed == 0, failed);
}

void LuaWorldEvent::ResumeLuaFunction(bool result, int32_t eventID) {
  // Cleared before the call, since `Resume` may ask for the next wait, which a later reset would
  // wipe out.
  waits_ = {};
  if (!script_.resume || IsEnding()) return;
  const AsCurrent current(*this);
  SafeCallFunction(script_.resume, {script_.table->InnerTable(), result, eventID});
}

}  // namespace QuarnCore::GameEvent
