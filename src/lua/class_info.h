#pragma once

#include <string>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "reflection/any.h"

struct lua_State;

namespace QuarnCore::Lua {

struct Box;

// What scripts' values need to know of a C++ class, whichever machine shows it. There is one per class and process;
// the binder fills it in.
struct ClassInfo {
  struct BaseClass {
    ClassInfo* Class;
    void* (*Up)(void* object);
  };

  ClassInfo(const std::type_info& id, std::string name, bool isObject)
      : Id(&id), Name(std::move(name)), IsObject(isObject) {}

  const std::type_info* const Id;
  std::string Name;      // as scripts see it
  const bool IsObject;   // derives from Object, which lies first in it
  bool IsBound = false;  // the binder has filled in the rest
  std::vector<BaseClass> Bases;
  const Type* Description = nullptr;
  Any (*ToAny)(const void* value) = nullptr;                    // a copy of a described structure
  void (*PushCopy)(lua_State* L, const void* value) = nullptr;  // the same in the other direction

  // The same object as another class; null when it is none.
  void* Cast(void* object, const ClassInfo& wanted) const {
    if (this == &wanted) return object;
    for (const BaseClass& base : Bases) {
      if (void* up = base.Class->Cast(base.Up(object), wanted)) return up;
    }
    return nullptr;
  }
};

ClassInfo& FindClass(const std::type_info& id, bool isObject);
// The bound class with this description, or null.
const ClassInfo* FindClass(const Type& description);
// The nearest bound class of an object whose own class is `actual`: that one, or a base that begins where it does.
const ClassInfo* FindActualClass(const std::type_info& actual);
void NoteDescription(ClassInfo& info);

template <class T>
ClassInfo& ClassOf() {
  static ClassInfo& info = FindClass(typeid(T), std::is_base_of_v<Object, T>);
  return info;
}

}  // namespace QuarnCore::Lua
