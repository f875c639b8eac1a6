-- The environment that each event script has to itself.
local world = import "world"
local values = import "values"
local log = import "log"
local sandbox = {}

local function pick(library, names)
  local picked = {}
  for name in names:gmatch "%S+" do
    picked[name] = library[name]
  end
  return picked
end

local function shallowCopy(source)
  local result = {}
  for key, value in pairs(source) do
    result[key] = value
  end
  return result
end

local base = pick(_G, "assert ipairs next pairs pcall select tonumber tostring type unpack _VERSION debug")
local libraries = {
  coroutine = pick(coroutine, "create resume running status wrap yield"),
  string = pick(string, "byte char find format gmatch gsub len lower match rep reverse sub upper"),
  table = pick(table, "insert maxn remove sort concat len"),
  math = pick(math, [[abs acos asin atan atan2 cos cosh deg exp fmod frexp huge ldexp log log10 max min modf pi pow rad
                      random randomseed sin sinh sqrt tan tanh]]),
  io = pick(io, "read popen write flush type open"),
  os = pick(os, "clock difftime time date execute"),
}
libraries.string.split = values.split
libraries.string.IsNullOrEmpty = values.isNullOrEmpty
-- Numbers from single precision lie a hair beside the whole number that they mean.
function libraries.math.floor(d) return math.floor(d + 0.000001) end
function libraries.math.ceil(d) return math.ceil(d - 0.000001) end

local function addApi(env)
  env.Api, env.error = world.api, error
  env.print, env.log, env.pprint = log.print, log.print, log.pprint
  env.table.copy = values.copy
  return env
end

local function fresh()
  local env = shallowCopy(base)
  for name, library in pairs(libraries) do
    env[name] = shallowCopy(library)
  end
  return addApi(env)
end

local function finish(env, appendEnv)
  for key, value in pairs(appendEnv or {}) do
    env[key] = value
  end
  return addApi(env)
end

-- The latest sandbox of each script, by its path.
sandbox.remembered = {}

function sandbox.path(script_name, root)
  return world.manager.RootPath .. root .. script_name
end

-- From the working folder, or else from where `require` finds the game's scripts. Otherwise nil and the reason.
local function loadScript(path, env)
  local chunk, reason = loadfile(path .. ".lua", "bt", env)
  if chunk then return chunk end
  local searched, found = pcall(package.searchers[2], path)
  if not searched then return nil, found end
  if type(found) ~= "function" then return nil, reason end
  debug.setupvalue(found, 1, env) -- the one of a whole file is its environment
  return found
end

-- Nil when the script can't be loaded or run, which is logged.
function sandbox.ofScript(name, appendEnv)
  local path, env = sandbox.path(name, world.scriptRoot), fresh()
  local ready, reason = loadScript(path, env)
  if ready then ready, reason = pcall(ready) end
  if not ready then return world.manager:LogError(string.format("no event '%s': %s", name, reason)) end
  env.ScriptDesc = name
  sandbox.remembered[path] = env
  return finish(env, appendEnv)
end

function sandbox.ofFunction(main, appendEnv)
  local env = fresh()
  env.main = main
  return finish(env, appendEnv)
end

return sandbox
