-- The main script of the game-event manager "Client". This game has no event scripts, but nobody else pumps it.
local updater

function SetCurrentEventManager(manager)
  updater = AddFrameUpdater(function() manager:Update() end)
end

function OnEventManagerStop()
  RemoveFrameUpdater(updater)
end
