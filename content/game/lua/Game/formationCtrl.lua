-- Who stands where.
local Tables = require "Game/Tables"

formationCtrl = {}

function formationCtrl.Heroes()
  return Tables.FindUnits("Hero.xlsx/hero.lua", function() return true end)
end

function formationCtrl.Monsters(stageId)
  return Tables.FindUnits("Stage.xlsx/monster.lua", {StageId = stageId})
end

function formationCtrl.ToSlots(rows)
  local slots = {}
  for i, row in ipairs(rows) do
    slots[i] = BattleZone.SlotUnit()
    slots[i].FightSlot, slots[i].TemplateId = row.Slot, row.TemplateId
  end
  return slots
end

-- The client asks this before an idle battle.
function formationCtrl.GetSlotUnit()
  return formationCtrl.ToSlots(formationCtrl.Heroes())
end
