#pragma once

#include <set>

#include "io/registry/type_codec.h"
#include "reflection/access/random_values.h"

namespace QuarnCore::Test {

// Random objects that try a codec hard: numbers over their whole range, odd texts, structures, containers and objects
// that are sometimes none, and any registered class in the place of its base.
class RandomObjects : public RandomValues {
 public:
  RandomObjects(const IO::ISerializerFactory& factory, uint64_t seed);

  Ref<Object> Make(const Type& type);
  Any Value(const Type& type) override;

 private:
  Any Number(const Type& type);
  Any ObjectFor(const Type& declared);
  bool Chance(int32_t one_in) { return random_.Next(one_in) == 0; }

  PseudoRandom source_;
  std::vector<const Type*> types_;
};

// The addresses of all objects, lists, arrays and maps that are reached from the object, texts excepted.
void CollectParts(const Any& value, std::set<const void*>& parts);

}  // namespace QuarnCore::Test
