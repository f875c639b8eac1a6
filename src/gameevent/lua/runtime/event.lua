-- The table of a script event, which runs the script's `main` as a coroutine.
local world = import "world"
local values = import "values"
local log = import "log"
local sandbox = import "sandbox"
local manager, state = world.manager, world.state

local HISTORY_LIMIT, HISTORY_KEPT = 10, 3

local Event = {}
Event.__index = Event

local function conclude(self, completed, result, ...)
  -- An error has ended the event already, and so may the script itself have.
  if not completed or manager:IsEventStoped(self.ID) then return end
  if result == false then return manager:StopEvent(self.ID, false, nil) end
  manager:SetEventOutput(self.ID, values.pack(...))
  manager:StopEvent(self.ID, true, "main end")
end

local function run(self, ...)
  self.script.ID = self.ID
  state._ids[self.ID] = self.ScriptDesc
  local function fail(message) self._errorfn(message, self.ID) end
  conclude(self, xpcall(self._logicfn, fail, ...))
end

local function resume(self, ...)
  local resumed, message = coroutine.resume(self.co, ...)
  if not resumed then self._errorfn((self.ScriptDesc or "unknown") .. " " .. tostring(message), self.ID) end
end

local function remember(self, success)
  local history = state._historyIds
  state._ids[self.ID] = nil
  history[#history + 1] = { id = self.ID, success = success }
  if #history > HISTORY_LIMIT then
    state._historyIds = table.move(history, #history - HISTORY_KEPT + 1, #history, 1, {})
  end
end

function Event:Start()
  resume(self, self, values.unpack(self._params))
end

function Event:Resume(success, eventID)
  local status = coroutine.status(self.co)
  if status ~= "suspended" then return self._errorfn("Resume error " .. status, self.ID) end
  resume(self, success, eventID)
end

function Event:Yield()
  return coroutine.yield()
end

function Event:BeforeStop()
  self._beforeStopFn()
end

function Event:Stop(success)
  self:_stopFn(success)
end

-- Of a script's name or of a function. Gives nothing when no event can be made.
local function create(script_table, sanboxEnv, ...)
  local kind, env = type(script_table), nil
  if kind == "string" then
    env = sandbox.ofScript(script_table, sanboxEnv)
  elseif kind == "function" then
    env = sandbox.ofFunction(script_table, sanboxEnv)
  else
    log.report(string.format("argument error type:%s arg:%s", kind, tostring(script_table)))
  end
  if not env then return end
  env.co = coroutine.create(run)
  return setmetatable({
    _params = values.pack(...),
    _logicfn = env.main or function() error(env.ScriptDesc .. " defines no function main", 0) end,
    _beforeStopFn = function() if env.clean then env.clean() end end, -- `main` may be the one to define it
    _stopFn = remember,
    _errorfn = log.report,
    ScriptDesc = env.ScriptDesc,
    co = env.co,
    script = env,
  }, Event)
end

return { create = create }
