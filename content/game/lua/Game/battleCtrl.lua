-- Enters and leaves battles, and keeps count of the running one. The functions that wait are for tasks.
local Field = require "Game/Field"
local Flow = require "Game/Flow"
local Line = require "Game/Line"
local Tables = require "Game/Tables"

local Facade = GameFramework.Lua2Kwend
local HEROES, MAIN_STORY = 1, 1
local WIN, FAIL = 1, 2

battleCtrl = {}

local idleStageId = 10101
local battle  -- the running one

-- ---- What the client asks ----

function battleCtrl.GetStageIdByMod()
  return idleStageId
end

function battleCtrl.GetHeroesByArrangement()
  return formationCtrl.ToSlots(formationCtrl.Heroes())
end

function battleCtrl.GetMonstersByStageId(stageId)
  return formationCtrl.ToSlots(formationCtrl.Monsters(stageId))
end

-- ---- Entering and leaving ----

local function Begin(stage, monsters)
  battle = {stage = stage, monsters = monsters, time = 0, seconds = 0, hits = 0, newcomers = 0}
  Field.SetScenery(stage.StageBackground)
  return battle
end

local function OnFrame(seconds)
  Field.TurnSpellsToCamera()
  battle.newcomers = Field.CountNewcomers()
  if battle.isOver then return end
  battle.time = battle.time + seconds
  battle.seconds = math.floor(battle.time * 10 + 0.5) / 10  -- rounded once, for all who show it
end

local function OnHit()
  if not battle.isOver then battle.hits = battle.hits + 1 end
end

local function OnResult(_, data)
  battle.isOver, battle.isWon = true, data[1]:Get("winForce") == HEROES  -- data[0] is the name of the event
end

-- Once. The idle battle runs from then on.
function battleCtrl.Prepare()
  -- A package lasts as long as something of it exists, and head bars need theirs at any time.
  Facade.CreateGObject("battleMain", "HeadBar", function(bar) battleCtrl.keeper = bar end, false)
  Field.Build()
  Flow.NextFrame()  -- BattleMgr listens from its first frame on
  EventManager.Subscribe("Event.Battle.UnitHitEvent", OnHit)
  EventManager.Subscribe("Event.Battle.battleResult", OnResult)
  battleCtrl.Leave()
  AddFrameUpdater(OnFrame)
end

-- A battle's seed is the clock's millisecond. With a fixed clock, this makes it the same each time.
local function AwaitWholeSecond()
  local function Second() return GameFramework.TimeManager.GetNowTime() // 1000 end
  local second = Second()
  Flow.Until(function() return Second() ~= second end)
end

function battleCtrl.Enter(stageId)
  local ticket = Line.Request("ClientFightRandomSeedRequest", {FightMod = MAIN_STORY, StageId = stageId}).RandomUuid
  AwaitWholeSecond()
  Begin(Tables.Find("Stage.xlsx/stage.lua", stageId), formationCtrl.Monsters(stageId)).ticket = ticket
  EventManager.Fire("Event.Battle.EnterBattle", {id = stageId, fightType = MAIN_STORY})
  Facade.OpenFUI("battleMain", "Main", PavoUIType.HUD, battle)
  return battle
end

-- Gives the idle battle that follows.
function battleCtrl.Leave()
  Facade.CloseFUI("battleMain")
  Begin(Tables.Find("idlereward.xlsx/idlereward.lua", idleStageId), {})
  EventManager.Fire("Event.Battle.ExitBattle", {})
  return battle
end

-- The server sends the role anew before it answers, which tells the reward.
function battleCtrl.Report(fought)
  local coins = loginCtrl.role.Coin
  Line.Request("ClientFightResultRequest", {
    FightMod = MAIN_STORY,
    StageId = fought.stage.Id,
    RandomUuid = fought.ticket,
    ResultInfo = Line.New("FightResultInfo", {Time = fought.seconds, Result = fought.isWon and WIN or FAIL}),
  })
  fought.reward = loginCtrl.role.Coin - coins
end
