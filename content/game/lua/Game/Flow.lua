-- Tasks that read from top to bottom although they wait. Each goes on once a frame; an error in one ends the run.
local Program = require "HotUpdate/Program"

local Flow = {}

function Flow.Start(task)
  local thread, id = coroutine.create(task), nil
  id = AddFrameUpdater(function(seconds)
    local ok, problem = coroutine.resume(thread, seconds)
    if not ok then Program.Fail("%s", problem) end
    if coroutine.status(thread) == "dead" then RemoveFrameUpdater(id) end
  end)
end

-- Ends the run with this reason.
function Flow.GiveUp(format, ...)
  error(format:format(...), 0)
end

-- Gives the seconds that the next frame takes.
Flow.NextFrame = coroutine.yield

function Flow.Sleep(seconds)
  while seconds > 0 do seconds = seconds - Flow.NextFrame() end
end

-- With `patience`, gives up after so many seconds.
function Flow.Until(holds, patience, reason)
  local left = patience or math.huge
  while not holds() do
    if left <= 0 then Flow.GiveUp("%s", reason) end
    left = left - Flow.NextFrame()
  end
end

-- Hands `ask` a callback, and gives what that is called with.
function Flow.Await(ask, patience, reason)
  local answer
  ask(function(...) answer = table.pack(...) end)
  Flow.Until(function() return answer end, patience, reason)
  return table.unpack(answer, 1, answer.n)
end

return Flow
