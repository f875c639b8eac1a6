-- Helpers for texts, tables and argument tables.
local values = {}

-- An argument table keeps its count, so that nils keep their places.
function values.pack(...)
  return { len = select("#", ...), ... }
end

function values.unpack(args)
  args = args or {}
  return table.unpack(args, 1, args.len or #args)
end

function values.isNullOrEmpty(str)
  return str == nil or str == ""
end

-- A character with its place. The classes of patterns know only bytes, and would cut it.
local CHARACTER = "()(.[\x80-\xBF]*)"

-- The longest runs of characters that are not in `sep`.
function values.split(str, sep)
  local separators, pieces, first = {}, {}, 1
  for _, character in string.gmatch(sep or ":", CHARACTER) do
    separators[character] = true
  end
  local function finish(last)
    if first <= last then pieces[#pieces + 1] = string.sub(str, first, last) end
  end
  for place, character in string.gmatch(str, CHARACTER) do
    if separators[character] then
      finish(place - 1)
      first = place + #character
    end
  end
  finish(string.len(str))
  return pieces
end

local function copy(value, copies)
  if type(value) ~= "table" then return value end
  if copies[value] then return copies[value] end
  local result = {}
  copies[value] = result
  for key, each in pairs(value) do
    result[copy(key, copies)] = copy(each, copies)
  end
  return setmetatable(result, getmetatable(value))
end

function values.copy(value)
  return copy(value, {})
end

local function dump(value, indent, open)
  if type(value) ~= "table" or open[value] then return tostring(value) end
  open[value] = true
  local lines = { "{" }
  for key, each in pairs(value) do
    lines[#lines + 1] = indent .. "  " .. tostring(key) .. " = " .. dump(each, indent .. "  ", open) .. ","
  end
  open[value] = nil
  return table.concat(lines, "\n") .. "\n" .. indent .. "}"
end

-- A table in full, over several lines.
function values.dump(value)
  return dump(value, "", {})
end

return values
