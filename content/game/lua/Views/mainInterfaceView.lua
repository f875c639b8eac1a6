local Tables = require "Game/Tables"

local texts = XJLanguageManager.Instance

mainInterfaceView = {}
local page, updater

function mainInterfaceView.OnInit(window)
  page = window.inst
  local heroes, list = formationCtrl.Heroes(), page:Find("heroes")
  list.ItemRenderer = function(index, card)
    local hero = heroes[index + 1]
    card:Find("name").Text = hero.Figure
    local place = card:Find("figure")
    if place.ChildCount > 0 then place:Child(0):Dispose() end  -- from when the card was filled before
    place:Add(Ui.Factory.Make("ui://figures/" .. hero.Figure))
  end
  list.ItemCount = #heroes
  page:Find("version").Text = texts:GetFormatString("version", GameFramework.Lua2Kwend.GetResVersion())
end

local function ShowRole()
  local role = loginCtrl.role
  page:Find("player").Text = role.Name
  page:Find("server").Text = texts:GetFormatString("server", role.Level, loginCtrl.server.name)
  page:Find("coins").Text = tostring(role.Coin)
end

function mainInterfaceView.OnEnter(stageId)
  page:Find("fight").Title = texts:GetFormatString("fight", Tables.Find("Stage.xlsx/stage.lua", stageId).Name)
  updater = AddFrameUpdater(ShowRole)
end

function mainInterfaceView.OnExit()
  RemoveFrameUpdater(updater)
end
