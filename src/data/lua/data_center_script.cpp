/*
 * Turns data tables into a form that can be queried by row key or by column value. The first use
 * of a table loads its module with require, makes a record keyed by column name from each
 * positional row, and files that record under its value in each header column. With the header
 * {"id", "hp"}, the row {7, 50} becomes {id = 7, hp = 50} and is listed in refs.hp[50]. Queries
 * then read contents or refs and don't touch the module again. A table enters the cache only when
 * it is fully built, so after a failure the next use tries again.
 */
#include "data/lua/data_center_script.h"

namespace QuarnCore::Lua {

// The script must not contain the closing sequence of this raw string. build reads with rawget
// because a plain read of a missing column would fall through to the functions of the shared
// metatable. intersect counts hits: {a, b, c} and {b, c, d} give a = 1, b = 2, c = 2, so of two
// selections b and c stay. filter prints and skips a column without an index; if no condition is
// left, the result is empty. One condition on a plain value, uncut by the limit, returns the
// index's own list, so callers must not alter it.
const std::string_view kDataCenterScript = R"lua(
if __globalhooks_datacenter then
  print("__globalhooks_datacenter already exists")
  return
end
print("create __globalhooks_datacenter")

local hooks = {cache = {}, cache_source = {}, path_prefix = ""}
__globalhooks_datacenter = hooks

-- Records and the tables that hold them share this metatable. It also offers its functions as their methods.
local shared = {}
shared.__index = shared

function shared.EnableWriteAccess(self, value)
  rawset(self, "_readwrite_access_", value)
end

function shared.HasWriteAccess(self, key)
  if rawget(self, "_readwrite_access_") then return true end
  if not hooks.enable_readonly then
    print("try set readonly field", key)
    return true
  end
  local parent = hooks.cache[rawget(self, "_mt_parent_path") or false]
  return parent and rawget(parent.contents, "_readwrite_access_") or false
end

function shared.__newindex(self, key, value)
  if not shared.HasWriteAccess(self, key) then
    error("attempt to update a read-only table . you must call EnableWriteAccess first", 2)
  end
  rawset(self, key, value)
end

local function make_record(name, header, row)
  local record, last = {_mt_parent_path = name}, 0
  while row[last + 1] ~= nil do
    last = last + 1
    local column = header[last]
    if column ~= nil then record[column] = row[last] end
  end
  if last == 0 then error("a row holds no value", 0) end
  if #row > last then
    local expected = 1
    for key in pairs(row) do
      if key ~= expected then error(string.format("%s -- %s is nil", key, header[expected]), 0) end
      expected = expected + 1
    end
  end
  return setmetatable(record, shared)
end

local function build(name, source)
  local header = source._key_
  local skipped = "_key_"
  if header == nil then
    header, skipped = source[1], 1
  end

  local contents = {}
  for key, row in pairs(source) do
    if key ~= skipped then
      if skipped == 1 and type(key) ~= "number" then error("a row is not numbered: " .. tostring(key), 0) end
      contents[key] = make_record(name, header, row)
    end
  end

  local columns, refs = {}, {}
  for i, column in ipairs(header) do
    columns[i] = column
    local index = {}
    for key, record in pairs(contents) do
      local value = rawget(record, column)
      if value == nil then error(string.format("row %s has no %s", key, column), 0) end
      local records = index[value]
      if records then
        records[#records + 1] = record
      else
        index[value] = {record}
      end
    end
    refs[column] = index
  end
  return {contents = setmetatable(contents, shared), refs = refs, _key_ = columns}
end

local function load_table(name)
  local data = hooks.cache[name]
  if data then return data end
  local path = hooks.path_prefix .. name
  local file = path:gsub("%.lua$", "") .. ".lua"
  local ok, source = pcall(require, path)
  if not ok then
    print("require error", source)
    error("the data table " .. file .. " can't be loaded: " .. tostring(source), 0)
  end
  ok, data = pcall(build, name, source)
  if not ok then error(file .. ": " .. tostring(data), 0) end
  hooks.cache[name] = data
  if hooks.store_source then
    hooks.cache_source[name] = source
  else
    package.loaded[path] = nil
  end
  return data
end

local function select_records(index, condition)
  if type(condition) ~= "function" then return index[condition] or {} end
  local selected = {}
  for value, records in pairs(index) do
    if condition(value) then table.move(records, 1, #records, #selected + 1, selected) end
  end
  return selected
end

-- The records that every selection holds, in the order of the first.
local function intersect(selections)
  if #selections < 2 then return selections[1] or {} end
  local smallest = selections[1]
  for _, selection in ipairs(selections) do
    if #selection < #smallest then smallest = selection end
  end
  local times = {}
  for _, record in ipairs(smallest) do times[record] = 0 end
  for _, selection in ipairs(selections) do
    for _, record in ipairs(selection) do
      local seen = times[record]
      if seen then times[record] = seen + 1 end
    end
  end
  local result = {}
  for _, record in ipairs(selections[1]) do
    if times[record] == #selections then result[#result + 1] = record end
  end
  return result
end

local function filter(data, query, limit)
  local selections = {}
  for column, condition in pairs(query) do
    local index = data.refs[column]
    if index then
      selections[#selections + 1] = select_records(index, condition)
    else
      print("key not found", column)
    end
  end
  local result = intersect(selections)
  if limit and #result > limit then return table.move(result, 1, limit, 1, {}) end
  return result
end

local function search(data, predicate, limit)
  local result = {}
  for _, record in pairs(data.contents) do
    if type(record) == "table" and predicate(record) then
      result[#result + 1] = record
      if limit and #result >= limit then break end
    end
  end
  return result
end

function hooks.find(name, query, limit)
  local data = load_table(name)
  if not query then return nil end
  if type(query) == "function" then return search(data, query, limit) end
  if type(query) ~= "table" then return rawget(data.contents, query) end
  if next(query) == nil then return data.contents end
  return filter(data, query, limit)
end

function hooks.pre_load(name)
  load_table(name)
end

function hooks.get_source(name)
  if hooks.cache_source[name] == nil then load_table(name) end
  return hooks.cache_source[name]
end

function hooks.remove_cache(name)
  hooks.cache[name] = nil
end

function hooks.clear_cache()
  hooks.cache, hooks.cache_source = {}, {}
end
)lua";

}  // namespace QuarnCore::Lua
