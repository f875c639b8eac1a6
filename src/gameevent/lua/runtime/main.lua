-- The runtime of event scripts. The build loads the other files of this folder before this one, as the functions of the
-- table `modules`, each of which is given `import`.
local loaded = {}
local function import(name)
  loaded[name] = loaded[name] or modules[name](import)
  return loaded[name]
end

local manager = CurrentManager
manager:Log("----------------GameEventManager-Main.Lua-----------------" .. _VERSION)
local world = import "world"

if world.settings.GenNameSpaceApi then
  manager:Log("------------GenNameSpaceApi--------------------")
  for _, entry in ipairs(world.settings.GenNameSpaceApi) do
    manager:GenNamespaceApi(entry.NameSpace, manager.RootPath .. entry.FileName, entry.Group)
  end
  manager:Log("------------GenNameSpaceApi end----------------")
end

_total_global = world.state
GetScriptPath = import("sandbox").path
CreateLuaEvent = import("event").create
CreateServerEventTable = import("server").create
world.api = import("api_table").create(manager.Name, manager.UUID)
EventApi = world.api

if world.settings.InitScript then EventApi.Task.StartEvent(world.settings.InitScript) end
