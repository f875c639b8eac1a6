-- Nobody sits in front of this client, so this script plays: from the login to a clean end.
local Flow = require "Game/Flow"
local Line = require "Game/Line"
local Program = require "HotUpdate/Program"

local Facade = GameFramework.Lua2Kwend
local STAGE = 10101

local function Photograph(name)
  Program.Picture(name)
  Flow.NextFrame()
end

local function Fight()
  local battle = battleCtrl.Enter(STAGE)
  Program.Say("Battle at %s: %d heroes against %d monsters.", battle.stage.Name, #formationCtrl.Heroes(), #battle.monsters)

  Flow.Until(function() return battle.newcomers > 0 or battle.isOver end, 120, "The battle does not begin")
  if battle.newcomers > 0 then
    Program.Say("After %.1f s the scene's script sends a wave of %d more.", battle.seconds, battle.newcomers)
    Flow.Sleep(1.3)
  end
  Photograph("battle")

  Flow.Until(function() return battle.isOver end, 120, "The battle does not end")
  Program.Say("%s after %.1f s and %d hits; %d heroes still stand.", battle.isWon and "Victory" or "Defeat",
              battle.seconds, battle.hits, BattleUtil.GetAllUnits().Count)
  return battle
end

return function()
  local account = loginCtrl.LogIn()
  Program.Say("Logged in as a guest.")
  local servers = loginCtrl.ListServers()
  Program.Say("The server list begins with %s.", servers[1].name)
  loginCtrl.Enter(servers[1], account)
  Program.Say("Entered the game as %s, level %d.", loginCtrl.role.Name, loginCtrl.role.Level)

  battleCtrl.Prepare()
  Facade.OpenFUI("mainInterface", "Main", PavoUIType.HUD, STAGE)
  Flow.Sleep(2.5)
  Program.Say("The main window is open, with resources %s.", Facade.GetResVersion())
  Photograph("main")

  local battle = Fight()
  battleCtrl.Report(battle)
  Program.Say("The server has taken the result, and pays %d coins.", battle.reward)
  Facade.OpenFUI("battleResult", "Main", PavoUIType.WINDOWS, battle)
  Photograph("result")

  Facade.CloseFUI("battleResult")
  local idle = battleCtrl.Leave()
  Flow.Until(function() return idle.hits >= 5 end, 30, "Nothing happens in the idle battle")
  Program.Say("The idle battle runs behind the main window again.")

  Line.HangUp()
  Program.Say("Left the game.")
  LoginMgr.QuitGame()
end
