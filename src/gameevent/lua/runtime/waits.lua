-- Waiting for events, and reading what they leave.
local manager = import("world").manager
local values = import "values"
local log = import "log"
local waits = {}

-- The output values of an outcome; for a failure, its reason.
function waits.outputOf(outcome)
  if not outcome then return end
  if outcome.IsSuccess and outcome.UnpackOutput then return values.unpack(outcome.Output) end
  return outcome.Output
end

-- The output values of an event that has succeeded; an error for any other.
function waits.resultOf(id, name)
  local outcome = manager:GetEventOutput(id)
  if not outcome or not outcome.IsSuccess then error(name .. " not success", 0) end
  return waits.outputOf(outcome)
end

local function canWait()
  return manager:GetCurrentEventID() ~= 0 and coroutine.isyieldable()
end

-- A script whose event has ended stops here. Going on, a loop that waits in each round would never end.
local function refuse()
  log.report "cannot use Wait or Sleep"
  if canWait() and manager:IsEventStoped(manager:GetCurrentEventID()) then
    coroutine.yield()
    error("the event has ended", 0) -- this is a coroutine of the script's own, which may resume it for ever
  end
end

-- For one event, or for all children. Gives its success and its output.
function waits.wait(id)
  local ended = id and manager:IsEventStoped(id) and manager:GetEventOutput(id)
  if ended then return ended.IsSuccess, waits.outputOf(ended) end
  if not (canWait() and (id and manager:Wait(id) or not id and manager:WaitAll())) then return refuse() end
  local success
  success, id = coroutine.yield()
  if id == 0 then return success end
  return success, waits.outputOf(manager:GetEventOutput(id))
end

-- For the first of the events; the others are stopped. Gives its success, its ID and its output.
function waits.select(...)
  if not (canWait() and manager:WaitSelect { ... }) then return refuse() end
  local success, id = coroutine.yield()
  if id == 0 then return success end
  return success, id, waits.outputOf(manager:GetEventOutput(id))
end

return waits
