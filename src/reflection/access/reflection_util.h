#pragma once

#include <functional>
#include <span>
#include <string>
#include <string_view>

#include "core/collections/array_list.h"
#include "reflection/type.h"

namespace QuarnCore::Reflection {

struct TypeDescAttribute;
using TypeList = ArrayList<const Type*>;

// The process-wide registry of described types, and the creation of objects by type and by name.
//
// Every listing without an order of its own follows the registry: modules in the order they were registered, types in
// the order of their module. Modules are registered at start-up, before anything is read. Usable from any thread.
struct ReflectionUtil {
  // ---- Modules ----

  // Makes the types of a module known to names in files, streams and scripts, after those of the modules that it needs.
  // It must live as long as the process. Whoever reads them may call it: a module already known adds nothing. One whose
  // types can't be described is logged and left out as a whole.
  static void RegistAssembly(const Module& module);
  static ArrayList<const Module*> CurrentAssembies();
  static TypeList CurrentTypes();
  static TypeList GetAllTypes() { return CurrentTypes(); }

  // ---- Names ----

  // The type of that full name, or null. Letter case doesn't count. Arrays ("Name[]", "Name[,]") and closed generic
  // types ("QuarnCore.ArrayList`1[[System.Int32]]") are found by the names of their parts.
  static const Type* GetType(std::string_view text);
  // For names that come from streams, files and scripts: the same, but only a type marked as data (or a plain value, a
  // text or a container) that may stand where `expected` is declared; null `expected` admits every place.
  static const Type* GetDataType(std::string_view text, const Type* expected);

  // ---- Listings ----

  // Every class that `superType` accepts, itself included. Sorted by full name, or in registry order.
  static TypeList GetSubTypes(const Type& superType, bool sort);
  // The same without abstract classes.
  static TypeList GetNoneVirtualSubTypes(const Type& superType, bool sort);
  static TypeList GetNoneVirtualSubTypes(const Type& superType, const Module& module, bool sort);
  // Those that are described, themselves or by a base; sorted by description.
  static ArrayList<TypeDescAttribute> GetNoneVirtualSubDescTypes(const Type& superType, bool sort);
  static ArrayList<TypeDescAttribute> GetNoneVirtualSubDescTypes(const Type& superType, const Module& module,
                                                                 bool sort);
  // The first type of the module that `baseType` accepts, interfaces and abstract classes included, or null.
  static const Type* FindTypeFromAssembly(const Module& module, const Type& baseType);
  static TypeList FindTypesFromAssembly(const Module& module, const Type& baseType);
  static TypeList FindTypesFromAssembly(const Module& module, const std::function<bool(const Type&)>& predicate);

  // ---- Creation ----

  using Arguments = std::span<const Any>;

  // An object by the described constructor that takes `args`, an array by its lengths (missing ones are 0), a default
  // value without arguments. A failure names the type behind its cause, which is attached. An unknown name fails with
  // "Can not find type : ".
  static Any CreateInstance(const Type& type, Arguments args = {});
  static Any CreateInstance(std::string_view typeName, Arguments args = {});
  template <class T>
  static Ref<T> CreateInterface(const Type& type, Arguments args = {}) {
    return CreateInstance(type, args).As<Ref<T>>();
  }
  template <class T>
  static Ref<T> CreateInterface(std::string_view typeName, Arguments args = {}) {
    return CreateInstance(typeName, args).As<Ref<T>>();
  }

  // Empty containers of the given element types.
  static Any CreateGenericArrayList(const Type& element);
  static Any CreateGenericHashMap(const Type& key, const Type& value);
  // The type of arrays with `rank` dimensions; CreateInstance takes their lengths.
  static const Type& GetArrayType(const Type& element, int32_t rank = 1);
  // An empty object of a generic type ("QuarnCore.ArrayList`1") closed over `typeArguments`. An ArgumentError when it
  // takes others.
  static Any CreateGenericInstance(const Type& definition, std::span<const Type* const> typeArguments);

  // ---- Static methods named by text ----

  // "Full.Type.Name;Method", or with the types of its parameters "Full.Type.Name;Method(System.Int32,System.String)".
  // Null when there is none.
  static const MethodInfo* GetStaticMethod(std::string_view fulltext);
  // "Full.Type.Name;Method". None when there is no such method.
  static Any CallStaticMethod(std::string_view fulltext, Arguments args = {});
  template <class T>
  static T CallStaticMethod(std::string_view fulltext, Arguments args = {}) {
    return CallStaticMethod(fulltext, args).As<T>();
  }

  // ---- Code modules in files ----
  //
  // A code module is a library whose one exported function gives its types:
  //
  //   extern "C" const QuarnCore::Module* QuarnModule() { return &kTypes; }
  //
  // It is built with the program that loads it, as cmake/code_modules.cmake shows, and uses what the program exports.
  // One of another build is refused before any code of it runs. Nothing is ever unloaded. None of these registers the
  // types; AssemblyLoader does. What can't be loaded, or has other classes under a known name, is logged and left out.

  // The first module of exactly that name, registered or loaded, or null.
  static const Module* ExistAssembly(std::string_view name);

  using FileFilter = std::function<bool(const std::string& file)>;
  // Loads what the folder (the program's own) holds, in the order of the names: the files that `filter` accepts, or
  // those that end in ".dll". `verbos` is 0 for no log, 1 for a line on each failure, 2 for all.
  static ArrayList<const Module*> LoadDlls(int32_t verbos);
  static ArrayList<const Module*> LoadDlls(const std::string& folder, int32_t verbos) {
    return LoadDlls(folder, nullptr, verbos);
  }
  static ArrayList<const Module*> LoadDlls(const std::string& folder, const FileFilter& filter, int32_t verbos);

  // The first type of the module that stands for a `T`, or an object of it. Null when there is none.
  static const Type* LoadTypeFromDLL(const std::string& path, const Type& baseType);
  template <class T>
  static const Type* LoadTypeFromDLL(const std::string& path) {
    return LoadTypeFromDLL(path, TypeOf<T>());
  }
  template <class T>
  static Ref<T> LoadInterfaceFromDLL(const std::string& path) {
    const Type* type = LoadTypeFromDLL<T>(path);
    return type ? CreateInterface<T>(*type) : nullptr;
  }
  template <class T>
  static Ref<T> LoadInterfaceFromAssemblyName(std::string_view name) {
    const Module* module = ExistAssembly(name);
    const Type* type = module ? FindTypeFromAssembly(*module, TypeOf<T>()) : nullptr;
    return type ? CreateInterface<T>(*type) : nullptr;
  }
};

}  // namespace QuarnCore::Reflection
