-- The part of `EventApi` that every manager has.
local world = import "world"
local values = import "values"
local sandbox = import "sandbox"
local event = import "event"
local waits = import "waits"
local calls = import "calls"
local manager, state = world.manager, world.state

local EVENTS = "QuarnCore.GameEvent.Events."

local Task, Listen = {}, {}
local Api = { Task = Task, Listen = Listen }

-- Script events

function Task.StartEvent(script, ...)
  local e = event.create(script, world.appendEnv, ...)
  if e then return manager:StartLuaEvent(e) end
end

function Task.AddEvent(script, ...)
  local e = event.create(script, world.appendEnv, ...)
  if e then return manager:AddLuaEvent(e) end
end

function Task.AddEventTo(eid, script, ...)
  local e = event.create(script, world.appendEnv, ...)
  if e then return manager:AddLuaEventTo(eid, e) end
end

function Task.StartTrunk(code, ...)
  return Task.StartEvent(assert(load("return function(arg) " .. code .. "\nend"))(), ...)
end

-- `id` may also be the name of a script.
function Task.StopEvent(id, result, reason)
  if type(id) == "string" then id = Api.GetEventID(id) end
  if id then manager:StopEvent(id, result == nil or result, reason or "StopEvent") end
end

function Api.GetEventID(scriptName)
  local ids = {}
  for id, name in pairs(state._ids) do
    if name == scriptName then ids[#ids + 1] = id end
  end
  table.sort(ids)
  return table.unpack(ids)
end

function Api.ClearScriptCache()
  sandbox.remembered = {}
end

function Api.RemoveScriptCache(scriptName)
  sandbox.remembered[scriptName] = nil
end

-- Compiled events

function Api.DoSharpApi(cate, rpc, ...)
  local id = calls.start({ Rpc = rpc }, cate == "Listen", ...)
  if cate == "Sync" then return waits.resultOf(id, rpc) end
  return id
end

function Task.DelaySec(sec) return Api.DoSharpApi("Async", EVENTS .. "DelaySecEvent", sec) end
function Task.StartWaitAlways() return Api.DoSharpApi("Async", EVENTS .. "WaitAlwaysEvent") end
function Listen.AddPeriodicSec(...) return Api.DoSharpApi("Listen", EVENTS .. "PeriodicSecEvent", ...) end

-- Ends the current event.
function Api.Stop(isSuccess, output, reason)
  return calls.start({ Rpc = EVENTS .. "StopParentEvent" }, false, isSuccess, output, reason)
end

-- Waiting

Task.Wait = waits.wait
Task.WaitSelect = waits.select
function Task.Sleep(sec) return Task.Wait(Task.DelaySec(sec)) end
function Task.WaitAlways() return Task.Wait(Task.StartWaitAlways()) end
function Task.ContinueWith(id, fn) return manager:ContinueWith(id, fn) end

-- Triggers

-- Each trigger runs `fn` as a child of the event that listens.
function Api.ListenEvent(eid, fn)
  local listener = manager:GetCurrentEventID() -- the callback has no current event
  manager:ListenEvent(eid, function(...) Task.AddEventTo(listener, fn, ...) end)
end

function Listen.RemoveEventListen(eid) manager:RemoveEventListen(eid) end
function Api.TriggerEvent(id, ...) manager:TriggerLuaEvent(id, values.pack(...)) end

-- Any event, and the manager

function Api.SetEventOutput(id, ...) manager:SetEventOutput(id, values.pack(...)) end
function Api.IsEventStoped(id) return manager:IsEventStoped(id) end
function Api.IsEventSuccess(id) return manager:IsEventSuccess(id) end
function Api.GetCurrentEventID() return manager:GetCurrentEventID() end
function Api.GetParentEventID(id) return manager:GetParentEventID(id) end
function Api.ReStart() manager:ReStart() end
Api.IsLocolManager = calls.isLocal

function Api.CreateRemoteApi(managerName, uuid)
  if calls.isLocal(managerName, uuid) then return world.api end
  return import("api_table").create(managerName, uuid)
end

for name, operation in pairs(import "store") do
  Api[name] = operation
end

return Api
