#pragma once

#include <string_view>

#include "engine/assets/asset.h"
#include "engine/assets/load_request.h"
#include "reflection/type.h"

namespace QuarnCore::Engine {

// The assets that come with the program: the files below "Resources" in the data folder. A file's name is exactly its
// path without the last extension: "units/1.xml" finds "units/1.xml.bin", never "units/1.xml".
struct PackagedResources {
  // None when no file of that name is of that class; a damaged one is logged as well. Asked again, it gives the same
  // object. Any thread may load what is no template.
  static Ref<EngineObject> Load(std::string_view name, const Type& type);
  static Ref<EngineObject> Load(std::string_view name);
  template <class T>
  static Ref<T> Load(std::string_view name) {
    return As<T>(Load(name, TypeOf<T>()));
  }
  static Ref<LoadRequest> LoadAsync(std::string name, const Type& type);

  // Forgets those that nobody else holds.
  static void UnloadUnused();
};

}  // namespace QuarnCore::Engine
