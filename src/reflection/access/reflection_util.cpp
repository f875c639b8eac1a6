/*
 * Keeps the process-wide registry of modules and their types, and finds, lists and creates types
 * from it. Modules enter through RegistAssembly, dependencies first. Text lookups go through
 * Resolve, which also handles container names and module suffixes; listings work on copies of the
 * registry's lists. Static methods are found and called by a text of type and method name, parted
 * by a semicolon.
 */
#include "reflection/access/reflection_util.h"

#include <algorithm>
#include <mutex>
#include <shared_mutex>
#include <vector>

#include "core/collections/hash_map.h"
#include "core/log/logger.h"
#include "core/text/text_utils.h"
#include "reflection/access/property_util.h"
#include "reflection/access/type_desc.h"
#include "reflection/comparers.h"
#include "reflection/records/builtin_types.h"
#include "reflection/records/type_records.h"

namespace QuarnCore::Reflection {
namespace {

using Detail::TypeRecords;

// Full names without regard to the case of their letters.
struct NameComparer {
  using Lookup = std::string_view;
  static bool IsMissing(Lookup) { return false; }
  // Must agree with Equals, or names that differ only in case would land under different hashes.
  // "Ab" and "aB" both give 97 * 31 + 98 = 3105.
  static size_t Hash(Lookup name) {
    size_t hash = 0;
    for (char c : name) hash = hash * 31 + static_cast<unsigned char>(c >= 'A' && c <= 'Z' ? c + ('a' - 'A') : c);
    return hash;
  }
  static bool Equals(const std::string& stored, Lookup name) { return CUtils::StringEqualsIgnoreCase(stored, name); }
};

// Where both locks are needed, the mutex for adding is taken first and the other one inside Add.
// The first is recursive because registering a module registers its needs on the same thread.
struct Registry {
  std::recursive_mutex adding;  // held until all that a module brings stands, so whoever finds it known may use it
  std::shared_mutex lock;
  ArrayList<const Module*> modules;
  TypeList types;
  HashMap<std::string, const Type*, NameComparer> names;  // the first type of each name

  void Add(const Module& module) {
    TypeList added(static_cast<int32_t>(module.Types.size()));
    // The descriptions are fetched before the lock is taken: it isn't recursive, so a lookup by
    // name made while one is being built would otherwise block forever.
    for (auto type : module.Types) added.Add(&type());
    std::unique_lock guard(lock);
    modules.Add(&module);
    types.AddRange(added);
    // An earlier type keeps its name, the built-in ones above all, since they are entered when the
    // registry is made. A later namesake is still listed among the types.
    for (const Type* type : added) names.TryAdd(type->FullName(), type);
  }
};

Registry& Current() {
  static Registry& registry = *[] {
    auto made = new Registry;                                                      // read until the last thread is gone
    for (auto type : BuiltinTypes()) made->names.Add(type().FullName(), &type());  // named, but in no listing
    return made;
  }();
  return registry;
}

// The lock ends with this call, so Resolve can go on to LiesIn, which takes it again.
const Type* FindNamed(std::string_view name) {
  Registry& registry = Current();
  std::shared_lock guard(registry.lock);
  return registry.names.Get(name);
}

// The built-in types lie in no module of ours: whatever a peer calls theirs will do.
bool LiesIn(const Type& type, std::string_view moduleName) {
  // Tells a type that belongs to other modules only, which is refused, from one that no module
  // lists, which passes under any module name.
  bool listed = false;
  for (const Module* module : ReflectionUtil::CurrentAssembies()) {
    if (std::ranges::none_of(module->Types, [&](auto each) { return &each() == &type; })) continue;
    // Only the part before the first comma counts. The search goes on after a mismatch, as another
    // module may list the same type.
    if (CUtils::Split(module->Name, ',')[0] == moduleName) return true;
    listed = true;
  }
  return !listed;
}

// A plain name is found in either case; one with its module behind it has to be exact.
const Type* Resolve(std::string_view text, const Type* (*find)(std::string_view)) {
  const Type* type = TypeRecords::FindContainer(text, find);
  const size_t comma = text.find(',');
  // A bracket before the first comma means that the comma parts type arguments, not a module name.
  // So "Ns.Foo, Core" goes on to the exact checks below, where "ns.foo, Core" fails although
  // "ns.foo" alone is found.
  if (!type || comma == text.npos || text.find('[') < comma) return type;
  const std::string_view module = CUtils::Split(text.substr(comma + 1), ',')[0];
  return type->FullName() == text.substr(0, comma) && LiesIn(*type, CUtils::Trim(module)) ? type : nullptr;
}

template <class Accept>
TypeList Select(const TypeList& types, bool sort, Accept&& accept) {
  TypeList found;
  for (const Type* type : types) {
    if (accept(*type)) found.Add(type);
  }
  if (sort) {
    std::stable_sort(found.begin(), found.end(), TypeComparer());
  }
  return found;
}

TypeList TypesOf(const Module& module) {
  TypeList types;
  for (auto type : module.Types) types.Add(&type());
  return types;
}

bool IsConcreteSubType(const Type& superType, const Type& type) {
  return type.IsClass() && !type.IsAbstract() && superType.Accepts(type);
}

// Types without a description are dropped. The order is that of the entries' text, not of the
// types, which is why callers ask for the types unsorted.
ArrayList<TypeDescAttribute> Described(const TypeList& types, bool sort) {
  ArrayList<TypeDescAttribute> described;
  for (const Type* type : types) {
    if (TypeDescAttribute entry(*type); entry.Desc) described.Add(entry);
  }
  if (sort) std::stable_sort(described.begin(), described.end(), ToStringComparer<TypeDescAttribute>());
  return described;
}

Any Construct(const Type& type, std::span<const Any> args) {
  if (type.Kind() == TypeKind::Array) {
    ArrayList<int32_t> lengths;
    // The arguments of an array are its lengths, and those beyond its rank are ignored: 3, 4 and 9
    // for rank 2 give 3 by 4. The minimum is needed since first() must not be asked for more than
    // the span holds.
    for (const Any& length : args.first(std::min(args.size(), static_cast<size_t>(type.Rank())))) {
      lengths.Add(length.As<int32_t>());
    }
    return type.List()->create({lengths.begin(), lengths.end()});
  }
  if (args.empty()) return type.Create();
  // The first constructor that accepts the arguments is taken, not the closest match, so the order
  // of the constructors matters.
  for (const ConstructorInfo& constructor : type.Constructors()) {
    if (constructor.Accepts(args)) return constructor.Invoke(args);
  }
  throw InvalidOperationError("No constructor takes these arguments");
}

}  // namespace

void ReflectionUtil::RegistAssembly(const Module& module) {
  Registry& registry = Current();
  const std::lock_guard guard(registry.adding);
  // Reading the list without the inner lock works because it is changed only by Add, which runs
  // with this mutex held.
  if (registry.modules.Contains(&module)) return;
  // Needs go first, so their types are known by the time this module's hooks run and win any clash
  // of names. They must not form a circle, since a module is listed only after its needs.
  for (const auto need : module.Needs) RegistAssembly(need());
  // A failure is logged and not passed on, so the caller can continue with other modules. If only
  // the hooks fail, the module stays listed and a second call returns early.
  try {
    registry.Add(module);
    if (module.InstallHooks) module.InstallHooks();
  } catch (const std::exception& error) {
    static Log::ConsoleLogger log("");
    log.Error("Add Assembly Error : " + module.Name + " : " + error.what());
  }
}

// Returns a copy made under the lock, so callers can loop over it while other modules are being
// added.
ArrayList<const Module*> ReflectionUtil::CurrentAssembies() {
  Registry& registry = Current();
  std::shared_lock guard(registry.lock);
  return registry.modules;
}

TypeList ReflectionUtil::CurrentTypes() {
  Registry& registry = Current();
  std::shared_lock guard(registry.lock);
  return registry.types;
}

const Type* ReflectionUtil::GetType(std::string_view text) {
  return Resolve(text, &FindNamed);
}

// The record of a container stays once it is made, so none is made for a name that is refused anyway.
const Type* ReflectionUtil::GetDataType(std::string_view text, const Type* expected) {
  // Only these expectations can be met by a list, map or array; for any other, a text with a
  // bracket is refused before Resolve could create a record.
  const bool takes_containers = !expected || expected->Kind() == TypeKind::Object || expected->IsInterface() ||
                                expected->List() || expected->Map();
  if (!takes_containers && text.find('[') != text.npos) return nullptr;
  const Type* type = Resolve(text, [](std::string_view name) -> const Type* {
    const Type* named = FindNamed(name);
    // Definitions pass here because a generic container's text names one; the check at the end
    // then refuses a definition that stands alone. Every other name inside the text has to be a
    // data type itself.
    return named && (named->IsData() || named->Kind() == TypeKind::Definition) ? named : nullptr;
  });
  return type && type->IsData() && (!expected || expected->Accepts(*type)) ? type : nullptr;
}

TypeList ReflectionUtil::GetSubTypes(const Type& superType, bool sort) {
  return Select(CurrentTypes(), sort, [&](const Type& type) { return type.IsClass() && superType.Accepts(type); });
}

TypeList ReflectionUtil::GetNoneVirtualSubTypes(const Type& superType, bool sort) {
  return Select(CurrentTypes(), sort, [&](const Type& type) { return IsConcreteSubType(superType, type); });
}

TypeList ReflectionUtil::GetNoneVirtualSubTypes(const Type& superType, const Module& module, bool sort) {
  return Select(TypesOf(module), sort, [&](const Type& type) { return IsConcreteSubType(superType, type); });
}

ArrayList<TypeDescAttribute> ReflectionUtil::GetNoneVirtualSubDescTypes(const Type& superType, bool sort) {
  return Described(GetNoneVirtualSubTypes(superType, false), sort);
}

ArrayList<TypeDescAttribute> ReflectionUtil::GetNoneVirtualSubDescTypes(const Type& superType, const Module& module,
                                                                        bool sort) {
  return Described(GetNoneVirtualSubTypes(superType, module, false), sort);
}

// Takes the first match in the module's order, and unlike the subtype searches it lets abstract
// types and interfaces through.
const Type* ReflectionUtil::FindTypeFromAssembly(const Module& module, const Type& baseType) {
  for (auto type : module.Types) {
    if (baseType.Accepts(type())) return &type();
  }
  return nullptr;
}

TypeList ReflectionUtil::FindTypesFromAssembly(const Module& module, const Type& baseType) {
  return Select(TypesOf(module), false, [&](const Type& type) { return baseType.Accepts(type); });
}

TypeList ReflectionUtil::FindTypesFromAssembly(const Module& module,
                                               const std::function<bool(const Type&)>& predicate) {
  return Select(TypesOf(module), false, predicate);
}

Any ReflectionUtil::CreateInstance(const Type& type, Arguments args) {
  try {
    return Construct(type, args);
  } catch (const std::exception& error) {
    // The original exception is kept inside the new one, and the type's name is added to its
    // message.
    throw Exception(std::string(error.what()) + " : " + type.FullName(), std::current_exception());
  }
}

Any ReflectionUtil::CreateInstance(std::string_view typeName, Arguments args) {
  const Type* type = GetType(typeName);
  if (!type) throw Exception("Can not find type : " + std::string(typeName));
  return CreateInstance(*type, args);
}

Any ReflectionUtil::CreateGenericArrayList(const Type& element) {
  return TypeRecords::List(element).Create();
}

Any ReflectionUtil::CreateGenericHashMap(const Type& key, const Type& value) {
  return TypeRecords::Map(key, value).Create();
}

Any ReflectionUtil::CreateGenericInstance(const Type& definition, std::span<const Type* const> typeArguments) {
  const Type* closed = TypeRecords::Close(definition, typeArguments);
  if (!closed) throw ArgumentError("Wrong type arguments for " + definition.FullName());
  return closed->Create();
}

// In "Ns.Tool;Run(int,string)" the semicolon is at 7 and the bracket at 11, so the name is the 3
// characters from 8, "Run". Without a parameter list the nearest method of that name is taken.
const MethodInfo* ReflectionUtil::GetStaticMethod(std::string_view fulltext) {
  const size_t split = fulltext.find(';');
  if (split == std::string_view::npos || split == 0 || split + 1 == fulltext.size()) return nullptr;
  const Type* type = GetType(fulltext.substr(0, split));
  if (!type) return nullptr;
  const size_t open = fulltext.find('(');
  if (open == std::string_view::npos || open < split || open + 1 == fulltext.size()) {
    return PropertyUtil::GetMethod(*type, fulltext.substr(split + 1));
  }
  const size_t close = fulltext.rfind(')');
  if (close == std::string_view::npos || close < open) return nullptr;
  std::vector<const Type*> parameters;
  // Commas part the parameters, so their type names must contain none. Empty parts are skipped,
  // which makes "()" mean no parameters; an unknown type stays in the list as null, so the count
  // isn't shortened to that of another overload.
  for (std::string_view name : CUtils::Split(fulltext.substr(open + 1, close - open - 1), ',')) {
    if (!name.empty()) parameters.push_back(GetType(name));
  }
  const std::string_view name = fulltext.substr(split + 1, open - split - 1);
  for (const MethodInfo* method : PropertyUtil::GetMethods(*type)) {
    if (method->Name == name && method->ParameterTypes() == parameters) return method;
  }
  return nullptr;
}

// Looks at the name only and takes no parameter list. Null may mean that nothing was found or that
// the method returned it. An instance method of that name fails with a cast error, as there is no
// object to run it on.
Any ReflectionUtil::CallStaticMethod(std::string_view fulltext, Arguments args) {
  const size_t split = fulltext.find(';');
  const Type* type = split == std::string_view::npos ? nullptr : GetType(fulltext.substr(0, split));
  const MethodInfo* method = type ? PropertyUtil::GetMethod(*type, fulltext.substr(split + 1)) : nullptr;
  return method ? PropertyUtil::Invoke(*method, Any(), args) : Any();
}

const Type& ReflectionUtil::GetArrayType(const Type& element, int32_t rank) {
  return TypeRecords::Array(element, rank);
}

}  // namespace QuarnCore::Reflection
