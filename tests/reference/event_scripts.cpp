#include <algorithm>

#include "client/client_types.h"
#include "gameevent/events/base_event.h"
#include "gameevent/events/decorator.h"
#include "reference/lua_types.h"
#include "reference/script_listings.h"
#include "reflection/access/reflection_util.h"
#include "support/gameevent/script_world.h"

using namespace QuarnCore;
using namespace QuarnCore::GameEvent;

namespace Reference {
namespace {

// Runs as an event script, and keeps the names that such a script finds.
constexpr const char* kNameCollector = R"lua(
local found = {}
local function collect(prefix, names)
  for name, value in pairs(names) do
    local full = prefix .. name
    if type(value) == "table" then
      collect(full .. ".", value)
    else
      found[#found + 1] = "- " .. full .. (type(value) == "function" and "(...)" or ": " .. type(value)) .. "\n"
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

std::string NamesOfScripts() {
  const ScriptWorld world("Reference");
  world.Write("scripts/names.lua", kNameCollector);
  world.Manager->Start();
  world.Run("EventApi.Task.StartEvent('names')");
  world.Manager->Update();
  return world.Run("return EventApi.GetCacheData('names')[1]");
}

std::string FieldsText(const std::vector<Decorator::DeclaredField>& fields) {
  std::vector<std::string> texts;
  for (const auto& [field, declaration] : fields) {
    texts.push_back(std::string(declaration.Name) + ": " + LuaType(field->FieldType()));
  }
  return JoinTexts(texts, ", ");
}

std::string EventText(const Type& type) {
  const auto& declared = *type.FindMark<EventAttribute>();
  const Decorator::ArgumentOutputCollect record = Decorator::Read(type);
  std::string text = "- " + std::string(declared.Category) + " " + type.FullName();
  text += record.ArgIndex ? "(" + FieldsText(record.Arg) + ")" : "{" + FieldsText(record.Arg) + "}";
  if (!record.Output.empty()) text += ": " + FieldsText(record.Output);
  return text + (declared.Desc.empty() ? "" : " -- " + std::string(declared.Desc)) + "\n";
}

}  // namespace

std::string EventScripts() {
  Reflection::ReflectionUtil::RegistAssembly(Client::ClientTypes());
  std::string text =
      "\n## Event scripts\nThe script of a game event sees none of the above, but these, and what its manager's "
      "configuration adds:\n\n" +
      NamesOfScripts() +
      "\n## Compiled events\nAn event script starts one by `Api.DoSharpApi(\"Category\", \"Full.Name\", "
      "...)`; what stands in braces is one table of named values. Behind the colon stands the output.\n\n";
  for (const Type* type : Reflection::ReflectionUtil::GetNoneVirtualSubTypes(TypeOf<BaseEvent>(), true)) {
    if (type->FindMark<EventAttribute>()) text += EventText(*type);
  }
  return text;
}

}  // namespace Reference
