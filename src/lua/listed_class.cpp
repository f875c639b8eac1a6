/*
 * Flattens the core's bound classes into sorted lists that own their names but only point at class
 * infos, parameters and types, and names the functions of a container type.
 */
#include "lua/listed_class.h"

#include <algorithm>

#include "lua/bound_class.h"
#include "lua/container_members.h"

namespace QuarnCore::Lua {

std::vector<ListedClass> Machine::Classes() const {
  std::vector<ListedClass> classes;
  for (const auto& [info, bound] : core_->Classes) {
    ListedClass& shown = classes.emplace_back(ListedClass{bound->Path, info, {}, bound->Constants});
    for (int role = 0; role < static_cast<int>(std::size(bound->Members)); ++role) {
      for (const auto& [name, overloads] : bound->Members[role]) {
        for (const Member& form : overloads.Own) {
          shown.Members.push_back({static_cast<Role>(role), name, form.Parameters, form.Result, DescribedResult(form)});
        }
      }
    }
  }
  // The core's map is ordered by the address of each class info, so sorting by path is what gives
  // a stable order.
  std::ranges::sort(classes, {}, &ListedClass::Path);
  return classes;
}

std::vector<std::string> ContainerFunctions(const Type& container) {
  std::vector<std::string> names;
  for (const ContainerFunction& function : FunctionsOf(container)) names.push_back(function.Target.Name);
  return names;
}

}  // namespace QuarnCore::Lua
