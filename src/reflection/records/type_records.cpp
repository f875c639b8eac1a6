/*
 * Makes the records of types and keeps them, and turns composed names into container types.
 * MakeType makes a record on first request and publishes it through the caller's atomic, while
 * List, Map and Array go through Narrow, which looks a container up by full name and makes a
 * record when none is found. FindContainer reads a name recursively and hands its parts to those
 * three. One Store behind one recursive lock holds the containers by name, so that a name already
 * entered leads to the same record.
 */
#include "reflection/records/type_records.h"

#include <mutex>
#include <vector>

#include "core/collections/array.h"
#include "core/collections/array_list.h"
#include "core/collections/hash_map.h"
#include "reflection/records/builtin_types.h"

namespace QuarnCore::Detail {
namespace {

constexpr int kMaxRank = 3;

}  // namespace

// Rank 2 over an element "X" gives "X[,]", with rank - 1 commas; rank 0 over "K" and "V" gives
// "QuarnCore.HashMap`2[[K],[V]]". Narrow looks records up by this text but enters them by
// FullName(), so the two must agree.
std::string ContainerName(std::initializer_list<const Type*> arguments, int rank) {
  if (rank > 0) return (*arguments.begin())->FullName() + "[" + std::string(static_cast<size_t>(rank - 1), ',') + "]";
  std::string name(arguments.size() == 1 ? kListDefinition : kMapDefinition);
  char separator = '[';
  for (const Type* argument : arguments) {
    name.append(1, separator).append("[").append(argument->FullName()).append("]");
    separator = ',';
  }
  return name + "]";
}

constinit const ContainerClass* ContainerClass::last = nullptr;

struct TypeRecords::Store {
  std::recursive_mutex lock;  // the record of a class makes that of its base
  HashMap<std::string, const Type*> containers;
  int32_t narrowed = 0;  // of them
  const ContainerClass* known = nullptr;

  // Makes the records of all containers of the program's code. After that no name can stand for a second one.
  void MakeKnown() {
    // New entries are expected at the head of the list, so the walk from there to `known` meets
    // those added since the last call.
    const ContainerClass* last = ContainerClass::last;
    for (const ContainerClass* each = last; each != known; each = each->next) each->type();
    known = last;
  }
};

TypeRecords::Store& TypeRecords::Current() {
  static Store& store = *new Store;  // read until the last thread is gone
  return store;
}

template <class F>
const Type* TypeRecords::Describe(F&& describe) {
  Type* type = ::new (RecordArena::Room<Type>()) Type;
  TypeBuilder::Draft draft(*type);
  TypeBuilder builder(draft);
  describe(builder);
  builder.Close();
  return type;
}

const Type& MakeType(std::atomic<const Type*>& made, void (*describe)(TypeBuilder&)) {
  auto& store = TypeRecords::Current();
  std::lock_guard guard(store.lock);
  // Checked under the lock, so of several threads that come at once the first makes the record and
  // the others get it. The lock orders this load; the release store below is for readers that load
  // with acquire and without the lock.
  if (const Type* type = made.load(std::memory_order_relaxed)) return *type;
  const Type* type = TypeRecords::Describe(describe);
  if (type->List() || type->Map()) store.containers.TryAdd(type->FullName(), type);
  made.store(type, std::memory_order_release);
  return *type;
}

template <class F>
const Type& TypeRecords::Narrow(const std::string& fullName, const Type& wide, F&& describe) {
  constexpr int kLimit = 4096;  // names from outside ask for containers too, and records stay
  Reflection::BuiltinTypes();   // the common containers come first
  auto& store = Current();
  std::lock_guard guard(store.lock);
  store.MakeKnown();
  if (auto found = store.containers.Find(fullName)) return **found;
  // The limit counts records made here, not lookups: with 4096 made, a name already entered still
  // gets its own record.
  if (store.narrowed == kLimit) return wide;
  const Type* type = Describe(describe);
  store.containers.Add(type->FullName(), type);
  ++store.narrowed;
  return *type;
}

const Type& TypeRecords::List(const Type& element) {
  return Narrow(ContainerName({&element}, 0), TypeOf<ArrayList<Any>>(),
                [&](TypeBuilder& builder) { builder.Container(kListCode<ArrayList<Any>, 0>, &element); });
}

const Type& TypeRecords::Map(const Type& key, const Type& value) {
  return Narrow(ContainerName({&key, &value}, 0), TypeOf<HashMap<Any, Any>>(),
                [&](TypeBuilder& builder) { builder.Container(kMapCode<HashMap<Any, Any>>, &key, &value); });
}

const Type& TypeRecords::Array(const Type& element, int rank) {
  const ListCode* codes[] = {&kListCode<QuarnCore::Array<Any>, 1>, &kListCode<MultiArray<Any, 2>, 2>,
                             &kListCode<MultiArray<Any, 3>, 3>};
  const Type* wide[] = {&TypeOf<QuarnCore::Array<Any>>(), &TypeOf<MultiArray<Any, 2>>(), &TypeOf<MultiArray<Any, 3>>()};
  if (rank < 1 || rank > kMaxRank) throw NotSupportedError("Not Support Array Rank : " + std::to_string(rank));
  return Narrow(ContainerName({&element}, rank), *wide[rank - 1],
                [&](TypeBuilder& builder) { builder.Container(*codes[rank - 1], &element); });
}

const Type* TypeRecords::Close(const Type& definition, std::span<const Type* const> arguments) {
  if (definition.FullName() == kListDefinition && arguments.size() == 1) return &List(*arguments[0]);
  if (definition.FullName() == kMapDefinition && arguments.size() == 2) return &Map(*arguments[0], *arguments[1]);
  return nullptr;
}

namespace {

// The position of the first comma outside brackets, or npos.
size_t FindComma(std::string_view text) {
  // In "A[[B],[C]], M" the comma between the arguments has depth 1, so the one before M, at
  // position 10, is found.
  int depth = 0;
  for (size_t i = 0; i < text.size(); ++i) {
    if (text[i] == '[') ++depth;
    if (text[i] == ']') --depth;
    if (text[i] == ',' && depth == 0) return i;
  }
  return std::string_view::npos;
}

struct NameReader {
  const Type* (*find)(std::string_view);

  const Type* Read(std::string_view text, int depth) const {
    constexpr int kNestingLimit = 16;
    if (depth == kNestingLimit) return nullptr;
    text = text.substr(0, FindComma(text));
    if (text.size() < 3 || text.back() != ']') return find(text);
    // Steps back over commas: in "X[,]" the search starts at position 2 and stops at the bracket
    // at 1, so the rank is 4 - 1 - 1 = 2. For closed arguments it stops at another character.
    const size_t open = text.find_last_not_of(',', text.size() - 2);
    if (open != std::string_view::npos && text[open] == '[') {
      const size_t rank = text.size() - 1 - open;
      const Type* element = Read(text.substr(0, open), depth + 1);
      // Checked before the call, so too high a rank gives null instead of the error that Array
      // throws.
      return element && rank <= kMaxRank ? &TypeRecords::Array(*element, static_cast<int>(rank)) : nullptr;
    }
    return ReadClosed(text.substr(0, text.find('[')), text.substr(text.find('[') + 1), depth);
  }

  const Type* ReadClosed(std::string_view definition, std::string_view list, int depth) const {
    // Drops the bracket that closes the whole list: "[K, M],[V]]" becomes "[K, M],[V]". The first
    // argument is then read as "K, M", where Read cuts off the module.
    list.remove_suffix(1);
    std::vector<const Type*> arguments;
    for (size_t comma = 0; comma != std::string_view::npos;) {
      comma = FindComma(list);
      std::string_view argument = list.substr(0, comma);
      if (argument.starts_with('[') && argument.ends_with(']')) argument = argument.substr(1, argument.size() - 2);
      arguments.push_back(Read(argument, depth + 1));
      if (!arguments.back()) return nullptr;
      if (comma != std::string_view::npos) list.remove_prefix(comma + 1);
    }
    const Type* generic = find(definition);
    if (!generic) return nullptr;
    return TypeRecords::Close(*generic, arguments);
  }
};

}  // namespace

const Type* TypeRecords::FindContainer(std::string_view text, const Type* (*find)(std::string_view)) {
  return NameReader{find}.Read(text, 0);
}

}  // namespace QuarnCore::Detail
