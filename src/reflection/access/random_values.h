#pragma once

#include "core/numbers/random.h"
#include "reflection/type.h"

// Random values of any described type, for trying codecs and formats out.
namespace QuarnCore::Test {

// Walks a type's description and draws every part. Whatever can't be made is none: a decimal, a plain structure, a
// class without a default constructor, a container of a negative length, and an object too far below the first. A field
// that can't hold none then keeps its value.
class RandomValues {
 public:
  static constexpr int32_t kDepthLimit = 8;

  // Containers have from `arrayLengthMin` to below `arrayLengthMax` elements.
  RandomValues(IRandom& random, int32_t arrayLengthMin, int32_t arrayLengthMax, int32_t depthLimit = kDepthLimit);
  virtual ~RandomValues() = default;

  // Also asked for every element and field, so that a derived class may draw some kinds its own way.
  virtual Any Value(const Type& type);
  // Sets every public field; a failure is raised.
  void Fill(const Any& object);

 protected:
  IRandom& random_;

 private:
  Any Draw(const Type& type);
  Any DrawSimple(const Type& type);
  Any DrawList(const ListOps& list);
  Any DrawMap(const MapOps& map);
  Any DrawObject(const Type& type);
  int32_t DrawLength() { return random_.Next(length_min_, length_max_); }

  const int32_t length_min_;
  const int32_t length_max_;
  int32_t depth_left_;
};

Any GetRandomValue(IRandom& random, const Type& type, int32_t arrayLengthMin, int32_t arrayLengthMax);
// The default of T in place of none.
template <class T>
T GetRandomValue(IRandom& random, int32_t arrayLengthMin, int32_t arrayLengthMax) {
  const Any value = GetRandomValue(random, TypeOf<T>(), arrayLengthMin, arrayLengthMax);
  return value ? value.As<T>() : T();
}
// `ret` with its public fields set; none when that fails.
Any FillRandomValue(IRandom& random, const Any& ret, int32_t arrayLengthMin, int32_t arrayLengthMax);

}  // namespace QuarnCore::Test
