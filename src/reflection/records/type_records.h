#pragma once

#include <initializer_list>
#include <string_view>

#include "reflection/type.h"

namespace QuarnCore::Detail {

inline constexpr std::string_view kListDefinition = "QuarnCore.ArrayList`1";
inline constexpr std::string_view kMapDefinition = "QuarnCore.HashMap`2";

// The full name of an array (`rank` dimensions), or of a list or map (0).
std::string ContainerName(std::initializer_list<const Type*> arguments, int rank);

// Where the records of types are made and kept for the life of the process.
//
// Containers are the types that names can compose. Those that described fields or the program's code hold are templates
// closed by the compiler; a name stands for them whoever comes first. For every other element type a container of any
// objects is narrowed to it when it is first asked for, so that no table of all combinations is needed.
class TypeRecords {
 public:
  static const Type& List(const Type& element);
  static const Type& Map(const Type& key, const Type& value);
  static const Type& Array(const Type& element, int rank);
  // Null when the definition takes other arguments.
  static const Type* Close(const Type& definition, std::span<const Type* const> arguments);

  // The container that a composed name stands for: "Name[]", "Name[,]", "Definition`1[[Argument]]". A module behind
  // a name (", Module") doesn't count. `find` gives the types of plain names. Null when a part is unknown.
  static const Type* FindContainer(std::string_view text, const Type* (*find)(std::string_view));

 private:
  friend const Type& MakeType(std::atomic<const Type*>&, void (*)(TypeBuilder&));

  struct Store;
  static Store& Current();
  template <class F>
  static const Type* Describe(F&& describe);
  // The record of a container, made by `describe` when it is new. Once there are too many of those, the
  // container of any objects, `wide`, stands for new ones: data is still read, without the check of its elements.
  template <class F>
  static const Type& Narrow(const std::string& fullName, const Type& wide, F&& describe);
};

}  // namespace QuarnCore::Detail
