/*
 * Writes the sections on event scripts and compiled events. The names that a script finds are
 * collected by running one in a ScriptWorld; the compiled events are read from their descriptions.
 * While the events are written, the record types among their arguments are gathered, and these
 * follow at the end with their initial values.
 */
#include <algorithm>

#include "client/client_types.h"
#include "data/union_value/union_value.h"
#include "gameevent/events/base_event.h"
#include "gameevent/events/decorator.h"
#include "reference/lua_types.h"
#include "reference/script_listings.h"
#include "reference/value_texts.h"
#include "reflection/access/property_util.h"
#include "reflection/access/reflection_util.h"
#include "support/gameevent/script_world.h"

using namespace QuarnCore;
using namespace QuarnCore::GameEvent;

namespace Reference {
namespace {

// Runs as an event script, and keeps the names that such a script finds.
constexpr const char* kNameCollector = R"lua(
local found = {}
local function parameters(f)
  local names, info = {}, debug.getinfo(f, "u")
  for i = 1, info.nparams do names[i] = debug.getlocal(f, i) end
  if info.isvararg then names[#names + 1] = "..." end
  return "(" .. table.concat(names, ", ") .. ")"
end
local function collect(prefix, names)
  for name, value in pairs(names) do
    local full = prefix .. name
    if type(value) == "table" then
      collect(full .. ".", value)
    else
      found[#found + 1] = "- " .. full .. (type(value) == "function" and parameters(value) or ": " .. type(value)) .. "\n"
    end
  end
end

function main()
  local names = {}
  for name, value in pairs(_ENV) do
    if name ~= "main" then names[name] = value end
  end
  collect("", names)
  table.sort(found)
  Api.AddCacheData("names", {table.concat(found)})
end
)lua";

// The script is written and started and the manager updated before the cache is asked, as only the
// script's main puts the text there. That main leaves itself out, follows nested tables with a
// dotted prefix and sorts the lines, because pairs has no fixed order.
std::string NamesOfScripts() {
  const ScriptWorld world("Reference");
  world.Write("scripts/names.lua", kNameCollector);
  world.Manager->Start();
  world.Run("EventApi.Task.StartEvent('names')");
  world.Manager->Update();
  // The text was stored as the single entry of a table, and Lua counts from 1.
  return world.Run("return EventApi.GetCacheData('names')[1]");
}

// The name comes from the declaration, the type from the field itself.
std::string FieldsText(const std::vector<Decorator::DeclaredField>& fields) {
  std::vector<std::string> texts;
  for (const auto& [field, declaration] : fields) {
    texts.push_back(std::string(declaration.Name) + ": " + LuaType(field->FieldType()));
  }
  return JoinTexts(texts, ", ");
}

// The classes whose objects are written as tables, also within lists and maps.
void AddRecords(const Type& type, std::vector<const Type*>& records) {
  // Containers are opened until something else is reached: a list of maps with values of type R
  // adds R. The keys of maps aren't looked at.
  if (const MapOps* map = type.Map()) return AddRecords(map->value(), records);
  if (const ListOps* list = type.List()) return AddRecords(list->element(), records);
  // Plain values and UnionValue are no records. The others are kept once each, in the order in
  // which they are first met.
  const bool isValue = UnionValue::IsNativeType(type) || &type == &TypeOf<UnionValue>();
  if (!isValue && std::ranges::count(records, &type) == 0) records.push_back(&type);
}

// With the values that a record begins with.
std::string RecordText(const Type& type) {
  std::vector<std::string> fields;
  // The initial values can only be read from an object, so one is made. It has to live through the
  // loop, which reads from its address.
  const Any fresh = type.Create();
  for (const FieldInfo* field : Reflection::PropertyUtil::GetFields(type, false)) {
    if (field->IsStatic) continue;
    const std::string value = ValueText(field->GetValue(fresh.Address()));
    fields.push_back(std::string(field->Name) + ": " + LuaType(field->FieldType()) + " = " + value);
  }
  return "- " + LuaType(type) + "{" + JoinTexts(fields, ", ") + "}\n";
}

std::string EventText(const Type& type) {
  // The mark is used unchecked, so the caller has to pass only types that have an EventAttribute,
  // as EventScripts does.
  const auto& declared = *type.FindMark<EventAttribute>();
  const Decorator::ArgumentOutputCollect record = Decorator::Read(type);
  std::string text = "- " + std::string(declared.Category) + " " + type.FullName();
  // Arguments by position stand in round brackets, those of one table of named values in braces.
  text += record.ArgIndex ? "(" + FieldsText(record.Arg) + ")" : "{" + FieldsText(record.Arg) + "}";
  if (!record.Output.empty()) text += ": " + FieldsText(record.Output);
  return text + (declared.Desc.empty() ? "" : " -- " + std::string(declared.Desc)) + RemarkOn(type.Name()) + "\n";
}

}  // namespace

std::string EventScripts() {
  // Has to come before the search for subtypes below, so that the events among the client's types
  // can be found.
  Reflection::ReflectionUtil::RegistAssembly(Client::ClientTypes());
  std::string text =
      "\n## Event scripts\nThe script of a game event sees none of the above, but these, and what its manager's "
      "configuration adds. What starts an event gives its number, and `Api.Task.Wait(id)` waits for its end: that "
      "gives whether it has succeeded, and its output. Without a number it waits for all that `Api.Task.AddEvent` "
      "has started. A script's output is what its `main` returns behind a `true`; one that returns `false` has "
      "failed. The timers of a manager, as `AddTimeTask` makes them, run slow while it is updated less than four times "
      "a second.\n\n" +
      NamesOfScripts() +
      "\n## Compiled events\nAn event script starts one by `Api.DoSharpApi(\"Category\", \"Full.Name\", "
      "...)`; what stands in braces is one table of named values. Behind the colon stands the output, which a `Sync` "
      "event gives at once, in place of a number.\n\n";
  std::vector<const Type*> records;
  for (const Type* type : Reflection::ReflectionUtil::GetNoneVirtualSubTypes(TypeOf<BaseEvent>(), true)) {
    if (!type->FindMark<EventAttribute>()) continue;
    text += EventText(*type);
    // Only arguments add records; the types of an output are named in the event's line alone.
    for (const auto& argument : Decorator::Read(*type).Arg) AddRecords(argument.Field->FieldType(), records);
  }
  text +=
      "\nThe records among their arguments are such tables. What one leaves out has the value that stands here.\n\n";
  for (const Type* record : records) text += RecordText(*record);
  return text;
}

}  // namespace Reference
