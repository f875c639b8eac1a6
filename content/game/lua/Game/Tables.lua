-- The data tables below Data/, which the client reads too.
local MOST_ROWS = 1000

local Tables = {}

-- The rows that match a map from column to value, or that a function accepts; or the one row of a key.
function Tables.Find(name, query)
  return QuarnCore.Lua.LuaDataCenter.Instance:GetData(name, query, MOST_ROWS)
end

-- The same for a table of units, in the order of their slots.
function Tables.FindUnits(name, query)
  local rows = {table.unpack(Tables.Find(name, query))}
  table.sort(rows, function(a, b) return a.Slot < b.Slot end)
  return rows
end

return Tables
