#pragma once

#include <span>
#include <string_view>

#include "data/union_value/union_value.h"

namespace QuarnCore {

namespace IO {
class IInputStream;
class IOutputStream;
}  // namespace IO

// A value of the wrong kind for its place.
QUARN_ERROR(InvalidDataError, Exception);

// Takes typed objects apart into dynamic values, builds them from such values, and carries values over streams.
//
// Objects of a type that one of the `keepTypes` accepts are never taken apart or built: the value holds them.
struct UnionValueSerializer {
  using KeepTypes = std::span<const Type* const>;

  // ---- Objects into values ----

  // Native objects as they are, lists as arrays, maps as maps, others as maps of their public fields. An object that
  // can't be taken apart, holds itself or lies too deep is held as it is.
  static UnionValue Serialize(const Any& object, KeepTypes keepTypes = {});
  static UnionValue SerializeList(const Any& list, KeepTypes keepTypes = {});
  static UnionValue SerializeDict(const Any& map, KeepTypes keepTypes = {});
  static UnionValue SerializeFieldsProperties(const Any& object, KeepTypes keepTypes = {});

  // ---- Values into objects ----

  // None when there is no such object in the value. A map where a list belongs, and the other way round, is an
  // InvalidDataError; conversions fail as those of UnionValue do. What a map names and the object lacks is logged.
  static Any Deserialize(const UnionValue& value, const Type& type, KeepTypes keepTypes = {});
  // The default of T for none.
  template <class T>
  static T Deserialize(const UnionValue& value, KeepTypes keepTypes = {}) {
    const Any object = Deserialize(value, TypeOf<T>(), keepTypes);
    return object.IsNull() ? T() : object.As<T>();
  }
  static Any DeserializeArray(const UnionValue& value, const Type& type, KeepTypes keepTypes = {});
  static Any DeserializeList(const UnionValue& value, const Type& type, KeepTypes keepTypes = {});
  static Any DeserializeDict(const UnionValue& value, const Type& type, KeepTypes keepTypes = {});
  // Members without an element of their name stay as created.
  static Any DeserializeFieldsProperties(const UnionValue& value, const Type& type, KeepTypes keepTypes = {});

  // ---- Streams ----

  // What is neither native nor a map or an array travels as Null; descriptions don't travel. The limits of the stream
  // hold for values too.
  static void WriteToStream(IO::IOutputStream& output, const UnionValue& value);
  static UnionValue ReadFromStream(IO::IInputStream& input);

  // Null when no type has the name.
  static const Type* ReflectionGetType(std::string_view fullName);
  static Any ReflectionCreateInstance(const Type& type, std::span<const Any> args = {});
};

}  // namespace QuarnCore
