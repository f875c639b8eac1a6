/*
 * Lists the globals that belong neither to Lua itself nor to a bound class. The names of a bare
 * machine are taken away first, and Walk then goes through what is left. It sorts its finds into
 * single values and tables of numbers, which become two sections.
 */
#include <algorithm>
#include <map>
#include <set>

#include "lua/listed_class.h"
#include "reference/lua_types.h"
#include "reference/script_listings.h"

using namespace QuarnCore;

namespace Reference {
namespace {

using Entries = std::map<std::string, Any>;

// The map gives a fixed order, which the pairs of a Lua table don't have.
Entries EntriesOf(const Lua::Table& table) {
  Entries entries;
  for (const auto& [key, value] : table.Pairs()) entries.emplace(key.ToString(), value);
  return entries;
}

// The tables that are no classes, from the globals down.
class Walk {
 public:
  explicit Walk(const Lua::Machine& scripts) {
    for (const Lua::ListedClass& shown : scripts.Classes()) classes_.insert(ScriptPath(shown.Path));
  }

  void Visit(const std::string& path, const Lua::Table& table) {
    // A table that can be reached by several paths is shown under the first one. This also ends
    // the walk where tables refer to each other in a circle.
    if (!seen_.insert(table.Identity()).second) return;
    const Entries entries = EntriesOf(table);
    const bool isClass = classes_.contains(path);
    const auto isNumber = [](const auto& entry) { return entry.second.template Is<int64_t>(); };
    // A table that holds nothing but integers is taken for an enumeration. Empty ones are ruled
    // out by hand, because all_of is true for them.
    if (!isClass && !path.empty() && !entries.empty() && std::ranges::all_of(entries, isNumber)) {
      return AddNumbers(path, entries);
    }
    for (const auto& [name, value] : entries) {
      const std::string full = path.empty() ? name : path + "." + name;
      Ref<Lua::Table> inner;
      if (value.TryGet(inner) && inner) {
        Visit(full, *inner);
      } else if (!isClass) {
        // The plain members of a class are left out, but tables within it are still visited.
        Plain += "- " + full + (value.Is<Ref<Lua::Function>>() ? "(...)" : ": " + LuaType(*value.GetType())) + "\n";
      }
    }
  }

  std::string Plain, Numbers;

 private:
  void AddNumbers(const std::string& path, const Entries& entries) {
    std::vector<std::pair<int64_t, std::string>> values;
    // The number comes first in the pair, so that sorting goes by value and then by name.
    for (const auto& [name, value] : entries) values.emplace_back(value.As<int64_t>(), name);
    std::ranges::sort(values);
    Numbers += "\n### " + path + "\n";
    for (const auto& [value, name] : values) Numbers += "- " + name + " = " + std::to_string(value) + "\n";
  }

  std::set<std::string> classes_;
  std::set<const void*> seen_;
};

}  // namespace

std::string OtherGlobals(Lua::Machine& scripts) {
  Lua::Machine bare;
  Walk walk(scripts);
  std::string standard;
  const Entries known = EntriesOf(*bare.Globals());
  // The walk starts from a new table, so Lua's own globals aren't entered from the top.
  auto own = scripts.CreateTable();
  for (const auto& [name, value] : EntriesOf(*scripts.Globals())) {
    if (!known.contains(name)) own->Set(name, value);
  }
  for (const auto& [name, value] : known) standard += (standard.empty() ? "" : ", ") + name;
  walk.Visit("", *own);
  return "\n## Functions and values\n" + walk.Plain + "\nOf Lua itself: " + standard + ".\n\n## Enumerations\n" +
         walk.Numbers;
}

}  // namespace Reference
