-- What scripts print, and the report of their errors.
local manager = import("world").manager
local values = import "values"
local log = {}

-- The arguments up to the first nil.
local function line(textOf, ...)
  local pieces = {}
  for index, value in ipairs { ... } do
    pieces[index] = textOf(value) .. (type(value) == "table" and "" or "\t")
  end
  return table.concat(pieces)
end

function log.print(...)
  manager:Log(line(tostring, ...))
end

function log.pprint(...)
  manager:Log(line(values.dump, ...))
end

local function addVariables(lines, kind, read, owner, step)
  for index = step, step * math.maxinteger, step do
    local name, value = read(owner, index)
    if not name then return end
    local _, text = pcall(tostring, value)
    lines[#lines + 1] = string.format("    %s %s = %s", kind, name, text)
  end
end

-- Reaching a frame takes a walk from the top, so all frames of an endless recursion would take minutes.
local FRAME_LIMIT = 32

-- The variables of the nearest frames above `report`.
local function callersVariables()
  local lines = {}
  for level = 3, 2 + FRAME_LIMIT do
    local frame = debug.getinfo(level, "Slf")
    if not frame then break end
    if frame.what ~= "C" then
      lines[#lines + 1] = "  " .. frame.short_src .. ":" .. frame.currentline
      addVariables(lines, "local", debug.getlocal, level + 1, 1)
      addVariables(lines, "argument", debug.getlocal, level + 1, -1)
      addVariables(lines, "upvalue", debug.getupvalue, frame.func, 1)
    end
  end
  return table.concat(lines, "\n")
end

-- Logs an error, and fails the event if one is given. It does not raise.
function log.report(msg, eventID)
  msg = tostring(msg)
  manager:LogError(msg .. "\n" .. debug.traceback(nil, 2) .. "\n" .. callersVariables())
  if eventID then manager:StopEvent(eventID, false, msg) end
end

return log
