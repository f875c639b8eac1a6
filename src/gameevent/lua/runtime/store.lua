-- The tables that scripts share.
local board = import("world").state.blackBoard
local log = import "log"
local store = {}

-- (obj) under the next free number, or (id, obj). Gives the key.
function store.AddCacheData(...)
  local id, obj = ...
  if select("#", ...) < 2 then id, obj = board.NEXT_ID, id end
  if type(obj) ~= "table" then log.report "type error" end
  if type(id) == "number" and id >= board.NEXT_ID then board.NEXT_ID = id + 1 end
  board.data[id] = obj
  return id
end

function store.GetCacheData(id)
  return board.data[id]
end

function store.RemoveCacheData(id)
  board.data[id] = nil
end

function store.GetAllCacheData()
  return board.data
end

local function matches(value, filter)
  if type(filter) ~= "table" then return value == filter end
  if type(value) ~= "table" then return false end
  for key, wanted in pairs(filter) do
    if not matches(value[key], wanted) then return false end
  end
  return true
end

-- Those that a function accepts, or that have all entries of a table.
function store.FindCacheData(filter)
  local accepts = type(filter) == "function" and filter or function(value) return matches(value, filter) end
  local found = {}
  for _, value in pairs(board.data) do
    if accepts(value) then found[#found + 1] = value end
  end
  return found
end

return store
