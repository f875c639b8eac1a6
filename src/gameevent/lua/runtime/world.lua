-- What the files of one run share. `api` is added when it has been built.
local manager = CurrentManager
local config = require(manager.RootPath .. manager.Config)
local settings = config.Managers[manager.Name] or {}

return {
  manager = manager,
  settings = settings,
  scriptRoot = config.ScriptRootPath or "",
  appendEnv = settings.SanboxAppendEnv or config.SanboxAppendEnv,
  state = {
    _ids = {}, -- the names of the running scripts, by event ID
    _historyIds = {}, -- {id, success} of those that ended last
    blackBoard = { data = {}, NEXT_ID = 1 },
    config = config,
  },
}
