#pragma once

#include <string>

#include "reflection/access/random_values.h"

namespace QuarnCore::GameData {

// Templates, scenes and their records with every field set, to values that XML too holds exactly.
class RandomRecords : public Test::RandomValues {
 public:
  explicit RandomRecords(uint64_t seed);

  Any Value(const Type& type) override;
  template <class T>
  Ref<T> Make() {
    return Whole(TypeOf<T>()).template As<Ref<T>>();
  }
  // Never none.
  Any Whole(const Type& type);

 private:
  Any Terrain();
  void AddProperties(const Any& record);

  PseudoRandom source_;
};

// A line for every field in and below the value, private ones and serial numbers too. `xmlOnly` adds those that are
// neither written nor cloned.
std::string AllFieldsOf(const Any& value, bool xmlOnly = false);

}  // namespace QuarnCore::GameData
