-- The events that other managers ask for, by the dotted path of an entry of the API.
local world = import "world"
local values = import "values"
local log = import "log"
local event = import "event"
local Api = import "api"

-- From these, no result means that the event could not be made.
local startsScript = {
  ["Task.StartEvent"] = true,
  ["Task.AddEvent"] = true,
  ["Task.AddEventTo"] = true,
}

local function find(path)
  local entry = world.api
  for _, name in ipairs(path) do
    entry = type(entry) == "table" and entry[name] or nil
  end
  return entry
end

-- Stands for the event that an entry of a group has started.
local function follow(apiName, id, ...)
  if id == 0 or (id == nil and startsScript[apiName]) then return false end
  if type(id) ~= "number" then return id, ... end -- the entry has done its work already
  Api.ListenEvent(id, function(...) Api.TriggerEvent(Api.GetParentEventID(id), ...) end)
  return Api.Task.Wait(id)
end

local function create(apiName, arg)
  log.pprint("CreateServerEventTable", apiName, arg)
  local path = values.split(apiName, ".")
  local entry = find(path)
  if type(entry) ~= "function" then return log.report "call StartLuaApi error" end
  local function main(...)
    if #path > 1 then return follow(apiName, entry(...)) end
    return true, entry(...)
  end
  return event.create(main, world.appendEnv, values.unpack(arg))
end

return { create = create }
