/*
 * Writes the section on lists and maps. The syntax is fixed text, while the function names come
 * from Lua::ContainerFunctions, asked for one list and one map of integers that stand for the
 * others.
 */
#include <map>

#include "core/collections/array_list.h"
#include "core/collections/hash_map.h"
#include "lua/listed_class.h"
#include "reference/script_listings.h"

using namespace QuarnCore;

namespace Reference {
namespace {

// Holds only the wording behind a name. An entry here doesn't put a function into the listing, and
// a function without an entry is still listed, with "(...)" behind it.
const std::map<std::string, const char*> kForms = {
    {"Add", "(value)"},
    {"AddAll", "(map), which fails at the first key that is present already"},
    {"Clear", "()"},
    {"ContainsKey", "(key): boolean"},
    {"Get", "(key): value; for an absent key 0, false or nil"},
    {"Put", "(key, value)"},
    {"PutAll", "(map)"},
    {"RemoveByKey", "(key): value"},
    {"TryAdd", "(key, value): boolean, whether the key is new"},
    {"TryAddOrUpdate", "(key, value): boolean, whether the key is new"},
    {"TryGetOrCreate", "(key, function(key): value): boolean, value"},
    {"TryRemove", "(key): boolean, value"},
};

std::string Functions(const Type& container) {
  std::string text;
  for (const std::string& name : Lua::ContainerFunctions(container)) {
    // For "Clear" this gives "- Clear()", and for a name not in kForms "- Name(...)".
    const auto form = kForms.find(name);
    text += "- " + name + (form == kForms.end() ? "(...)" : form->second) + "\n";
  }
  return text;
}

}  // namespace

std::string Containers() {
  return R"(
## Lists and maps

### List, Array
- `list[place]`, from 0
- `#list`, `list.Count`, `list.Length`
- `for place, value in pairs(list)`
)" + Functions(TypeOf<ArrayList<int32_t>>()) +
         R"(
### Map
- `map[key]`, `map.key`: nil for an absent key. An entry hides a member with the same name.
- `map[key] = value`. With nil the key stays, and holds nothing; a map of numbers refuses it. `RemoveByKey` removes.
- `#map`, `map.Count`
- `for key, value in pairs(map)`
)" + Functions(TypeOf<HashMap<int32_t, int32_t>>());
}

}  // namespace Reference
