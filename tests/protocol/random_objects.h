#pragma once

#include <random>
#include <set>

#include "io/registry/type_codec.h"

// Objects of any described class, filled by their description.
namespace Tabrine::Core::Tests {

class RandomObjects {
 public:
  RandomObjects(const QuarnCore::IO::ISerializerFactory& factory, uint32_t seed);

  // Containers and nested objects are sometimes none, sometimes empty, and objects stand in for their base classes.
  QuarnCore::Ref<QuarnCore::Object> Make(const QuarnCore::Type& type, int depth = 3);

 private:
  QuarnCore::Any Value(const QuarnCore::Type& type, int depth);
  QuarnCore::Any ObjectFor(const QuarnCore::Type& declared, int depth);
  bool Chance(int one_in) { return random_() % one_in == 0; }

  std::mt19937 random_;
  std::vector<const QuarnCore::Type*> types_;
};

// The addresses of all objects, lists, arrays and maps that are reached from the object, texts excepted.
void CollectParts(const QuarnCore::Any& value, std::set<const void*>& parts);

}  // namespace Tabrine::Core::Tests
