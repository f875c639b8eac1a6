#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "core/values.h"
#include "reflection/any.h"

// The only way framework code reaches Lua. An inner object is a value as scripts hand it over: none, a boolean, a
// number, a text, a raw reference to a table or function, or a host object. An `ILuaTable` or `ILuaFunction` wraps one
// raw reference.
//
// What a chunk or a function returns comes as one object: none for no result, the value itself for one, an
// Array<Any> of them for several. Everything here belongs to the main thread.
namespace QuarnCore {

class UnionValue;
template <class T>
class Array;

namespace Lua {

class ILuaFunction;
class ILuaSystem;
class ILuaTable;

class ILuaAdapter {
 public:
  using TextHandler = std::function<void(const std::string& text)>;

  virtual ~ILuaAdapter() = default;

  // A system ready to run code. Whether it uses the handlers and the host types, and whether it shares its globals with
  // other systems, is up to the adapter.
  virtual Ref<ILuaSystem> CreateLuaSystem(const TextHandler& logHandler, const TextHandler& errorHandler,
                                          const std::vector<const Type*>& types) = 0;
  // Forgets the cached bytes of all files, or of one.
  virtual void ClearFileCache() = 0;
  virtual void RemoveFileCache(const std::string& file) = 0;
  // The bytes of a file given by its resource path, or none. Adapters without files fail with a NotImplementedError.
  virtual Ref<Array<uint8_t>> GetOrLoadFileBytes(const std::string& file);
  // The types whose objects are references into Lua, and must stay whole when host objects are taken apart.
  virtual std::vector<const Type*> GetInnerTypes();
};

class ILuaSystem {
 public:
  virtual ~ILuaSystem() = default;

  // A text that does not compile fails with the Lua error text. `file` is where it comes from, for error texts.
  virtual Any DoString(const std::string& code, const std::string& file) = 0;
  Any DoString(const std::string& code) { return DoString(code, ""); }
  // Runs a script found by the adapter's loader.
  virtual Any DoFile(const std::string& file) = 0;
  virtual Ref<ILuaTable> CreateTable() = 0;
  // The object itself when it is a wrapper, a new wrapper for a raw reference, none for anything else.
  virtual Ref<ILuaTable> CastToLuaTable(const Any& obj) = 0;
  virtual Ref<ILuaFunction> CastToLuaFunction(const Any& obj) = 0;
  virtual void SetGlobalValue(const std::string& key, const Any& value) = 0;
  // Tables and functions come wrapped, each time anew.
  virtual Any GetGlobalValue(const std::string& key) = 0;
  virtual Any UnionValueToInnerObject(const UnionValue& value) = 0;
  virtual UnionValue InnerObjectToUnionValue(const Any& obj) = 0;
  virtual Any CLRToInnerObject(const Any& obj) = 0;
  virtual Any InnerObjectToCLR(const Any& innerObj) = 0;
  // The values of a raw table whose keys are 1, 2, ... n in this order; else `t` alone.
  virtual std::vector<Any> UnpackInnerArray(const Any& t) = 0;
  // A description of the failure that names the script, or an empty text.
  virtual std::string FormatException(const std::exception& e) = 0;
  // Housekeeping, once per update of the owner.
  virtual void Update() = 0;
  // The value for use in the target system: references into another state are carried over.
  virtual Any ConvertToTargetInnerObject(const Any& obj, const Ref<ILuaSystem>& targetSystem) = 0;
  virtual void Dispose() = 0;
};

// A table as a read-only dictionary. Keys are 32-bit integers or texts; others fail with an ArgumentError.
class ILuaTable {
 public:
  using Pair = std::pair<Any, Any>;

  virtual ~ILuaTable() = default;
  template <class D>
  static void Describe(D& d) {
    d.Interface("QuarnCore.Lua.ILuaTable");
  }

  virtual Any Get(const Any& key) = 0;
  virtual void Set(const Any& key, const Any& value) = 0;
  Any operator[](const Any& key) { return Get(key); }

  virtual Any InnerTable() = 0;
  virtual UnionValue ToUnionValue() = 0;
  virtual Ref<ILuaSystem> System() = 0;
  virtual int32_t Length() = 0;
  // All pairs as they stand, in the table's order. Values come wrapped.
  virtual std::vector<Pair> Pairs() = 0;
  // The first pair when it was first asked for; none and none for a table that was empty then.
  virtual const Pair& First() = 0;

  virtual Any ConvertTo(const Type& type) = 0;

  // The length, not the number of pairs.
  int32_t Count() { return Length(); }
  virtual bool ContainsKey(const Any& key) = 0;
  // False, and no failure, for a key of another kind.
  virtual bool TryGetValue(const Any& key, Any& value) = 0;
  std::vector<Any> Keys();
  std::vector<Any> Values();
  // Releases the reference; the table lives on while Lua holds it.
  virtual void Dispose() = 0;
};

class ILuaFunction {
 public:
  virtual ~ILuaFunction() = default;
  template <class D>
  static void Describe(D& d) {
    d.Interface("QuarnCore.Lua.ILuaFunction");
  }

  // A script error fails with "lua call error"; the error itself goes to the error output.
  virtual Any Call(std::span<const Any> args) = 0;
  Any Call(std::initializer_list<Any> args) { return Call(std::span<const Any>(args.begin(), args.size())); }
  virtual Any InnerFunction() = 0;
  virtual Ref<ILuaSystem> System() = 0;
  virtual void Dispose() = 0;
};

}  // namespace Lua
}  // namespace QuarnCore
