-- The API of one manager as scripts see it: the built-in part and the modules of the configuration. For another manager
-- each entry sends its call there.
local world = import "world"
local values = import "values"
local log = import "log"
local waits = import "waits"
local calls = import "calls"
local manager = world.manager

-- An entry of a Task or Listen group gives the event's ID; any other gives its results.
local function caller(target, group, name, rpc)
  return function(...)
    local id = calls.start({ ManagerName = target.name, UUID = target.uuid, Rpc = rpc }, group == "Listen", ...)
    if group == "Task" or group == "Listen" then return id end
    if not target.isLocal then waits.wait(id) end
    return waits.resultOf(id, name)
  end
end

local function merge(into, from, target, group, prefix)
  for name, entry in pairs(from) do
    if type(entry) == "table" then
      into[name] = merge(into[name] or {}, entry, target, name, prefix .. name .. ".")
    elseif not target.isLocal then
      into[name] = caller(target, group, name, prefix .. name)
    elseif type(entry) == "string" then
      into[name] = caller(target, group, name, entry)
    else
      into[name] = entry
    end
  end
  return into
end

local function loadAfresh(path)
  local name = manager.RootPath .. path
  package.loaded[name] = nil
  local loaded, module = pcall(require, name)
  if not loaded or type(module) ~= "table" then return log.report("require api file error " .. path) end
  log.print("AppendApi", path)
  return module
end

local closed = {
  __newindex = function() log.report "attempt to update a read-only table " end,
}

local function create(managerName, uuid)
  local target = { name = managerName, uuid = uuid, isLocal = calls.isLocal(managerName, uuid) }
  local api = merge({}, import "api", target, nil, "")
  for _, path in ipairs(world.settings.ApiList or {}) do
    merge(api, loadAfresh(path) or {}, target, nil, "")
  end

  api.RootPath = manager.RootPath .. world.scriptRoot
  api.print, api.log, api.pprint = log.print, log.print, log.pprint
  api.string_IsNullOrEmpty, api.string_split = values.isNullOrEmpty, values.split
  api.PrintTable, api.copy_table = values.dump, values.copy
  setmetatable(api.Task, closed)
  return setmetatable(api, closed)
end

return { create = create }
