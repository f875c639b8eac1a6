-- The line to the game server, for tasks: requests that outlast a lost connection.
local Flow = require "Game/Flow"
local Program = require "HotUpdate/Program"

local net, reconnector = VQNetManage.Instance, GameSceneMgr.Instance
local PROTOCOL, TRIES = "Tabrine.Core.Protocol.Client.", 3

local Line = {}
local wanted = false

local function IsUp()
  return net:IsGameSocketConnected() and not reconnector.Reconnecting
end

-- No event tells of a dropped line, so it is watched.
function Line.KeepUp()
  wanted = true
  Flow.Start(function()
    while true do
      Flow.Until(function() return not IsUp() end)
      Flow.NextFrame()  -- what came before the end is told by then, such as that he is thrown out
      if not wanted then return end
      Program.Say("The line to the game server is lost; calling again.")
      reconnector:ReConnect(nil)
      local gone = "The line to the game server did not come back"
      Flow.Until(function() return not reconnector.Reconnecting end, 30, gone)
      if not wanted then return end  -- hung up meanwhile
      if not IsUp() then Flow.GiveUp(gone) end
      Program.Say("The line is back.")
    end
  end)
end

-- Calling again would throw out the device that has taken the player over, and so on for ever.
EventManager.Subscribe(GameEvent.EVENT_SYS_NOTWORK_KICKED, function()
  wanted, reconnector.Reconnecting = false, false
  Program.Fail("The game server has thrown the player out")
end)

function Line.HangUp()
  wanted = false
  LoginMgr.DisConnertor()
  Flow.NextFrame()
end

-- A message or record of src/protocol/schema/client/, with these fields set.
function Line.New(class, fields)
  local message = QuarnCore.IO.ISerializable.Create(PROTOCOL .. class)
  for name, value in pairs(fields) do message[name] = value end
  return message
end

function Line.Listen(class, handle)
  net:Listen(PROTOCOL .. class, handle)
end

-- Gives the answer, which is a success.
function Line.Request(class, fields)
  for _ = 1, TRIES do
    Flow.Until(IsUp)
    local _, response = Flow.Await(function(answer) net:Request(Line.New(class, fields), answer) end)
    if response and response.IsSuccess then return response end
    if response then Flow.GiveUp("The game server refused %s with code %d", class, response.s2c_code) end
    if wanted then reconnector:ReConnect(nil) end  -- does nothing if the server answers others
    Flow.NextFrame()
  end
  Flow.GiveUp("The game server does not answer %s", class)
end

return Line
