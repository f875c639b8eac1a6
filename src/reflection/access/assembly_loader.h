#pragma once

#include <string>
#include <string_view>

#include "core/collections/array_list.h"
#include "core/collections/hash_map.h"
#include "reflection/type.h"

namespace QuarnCore::Reflection {

// Loads code modules from files and registers their types, as if the program had them. ReflectionUtil::LoadDlls says
// what a code module is.
class AssemblyLoader {
 public:
  virtual ~AssemblyLoader() = default;

  // The type of exactly that name in the first module that has one, or null.
  virtual const Type* FindType(std::string_view fullName) const;
  // Null for a file that was added before, and for one that can't be loaded, which is logged.
  virtual const Module* AddDll(const std::string& file);
  // The files of the folder that end in ".dll" or ".exe".
  ArrayList<const Module*> AddDlls(const std::string& folder);
  ArrayList<const Module*> LoadedAssembies() const;

 protected:
  virtual const Module& LoadAssembly(const std::string& file);

 private:
  HashMap<std::string, const Module*> dlls_;  // by path, in the order in which they were loaded
};

}  // namespace QuarnCore::Reflection
