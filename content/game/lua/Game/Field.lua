-- The scene objects that battles are shown in: resources/Battle/Field.prefab.
local Engine = QuarnCore.Engine

local Field = {}
local field

function Field.Build()
  local template = assert(Engine.PackagedResources.Load("Battle/Field"), "The game lacks Resources/Battle/Field.prefab")
  field = template:Copy().Transform
end

-- The scenery also keeps the package of the figures loaded.
function Field.SetScenery(component)
  GameFramework.Lua2Kwend.LoadGObject("scenery")
  local panel = field:Find("Scenery").Owner:Get("WorldPanel")
  panel.ComponentName = component
  panel:Build()
end

-- Each unit and spell has one. A unit's bears its name in the scene; that of a spell has none.
local function ForEachRoot(visit)
  for _, parent in ipairs {field:Find("Units"), field:Find("IdleUnits")} do
    for i = 0, parent.ChildCount - 1 do
      local root = parent:Child(i)
      if root.Owner.Active then visit(root, root.Owner.Name) end
    end
  end
end

-- The client turns a spell the way it flies, which would show our flat ones from the side.
function Field.TurnSpellsToCamera()
  ForEachRoot(function(root, name)
    if name == "" then GameFramework.Lua2Kwend.SetRotation(root, 0, 0, 0, true) end
  end)
end

-- The units that stand in no slot.
function Field.CountNewcomers()
  local count = 0
  ForEachRoot(function(_, name)
    if name ~= "" and name ~= "ACTOR" and not tonumber(name) then count = count + 1 end
  end)
  return count
end

return Field
