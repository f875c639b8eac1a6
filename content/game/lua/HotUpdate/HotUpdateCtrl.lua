-- The first script that runs. This folder comes with the installed game, and no update can change it.
local Program = require "HotUpdate/Program"
require "HotUpdate/HotUpdateView"

local Facade = GameFramework.Lua2Kwend
local updater = AssetMgr.HotUpdate.HotUpdateMgr.instance

local function Failed(reason)
  Program.Fail("The update failed: %s", reason)
end

-- A little later, so that the last state of the screen is seen.
local function StartGame()
  Ui.Timer.After(0.1, function()
    Facade.CloseFUI("hotUpdate")
    Facade.StartGameContinue()
  end)
end

local function Install(packages)
  local quartersTold = 0
  local function OnProgress(loaded, total)
    hotUpdateView.ShowProgress(loaded, total)
    local quarters = 4 * loaded // total
    if quarters <= quartersTold then return end
    if quartersTold == 0 then Program.Picture("update") end
    quartersTold = quarters
    Program.Say("Update: %d of %d bytes downloaded.", loaded, total)
  end
  local function OnComplete()
    Program.Say("The update is installed.")
    StartGame()
  end
  updater:DoActionForce(packages, OnComplete, OnProgress, nil, Failed, function(_, reason) Failed(reason) end)
end

local function AskForPackages()
  local url = ("%s/updates/%s"):format(DataPathHelper.VERSION_SERVER_URL, Facade.GetResVersion())
  BattleData.Inst:DownObject(url, function(packages)
    if packages ~= "[]" then return Install(packages) end
    Program.Say("There is no newer update.")
    Program.Picture("update")
    StartGame()
  end, Failed)
end

Program.Say("Started with resources %s.", Facade.GetResVersion())
pcall(Facade.OpenFUI, "hotUpdate", "Main", PavoUIType.TOP)  -- a release that has spoiled it must not be the last
updater:DecompressLocalZip(AskForPackages, AskForPackages)  -- what can't be finished may be repaired by now
