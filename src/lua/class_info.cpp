/*
 * Keeps one ClassInfo per C++ type for the whole process, found by type id or by description under
 * a single lock. Entries are made on first request and never move, so the references handed out
 * stay valid while the maps grow.
 */
#include "lua/class_info.h"

#include <cxxabi.h>

#include <memory>
#include <mutex>
#include <typeindex>
#include <unordered_map>

#include "core/type_names.h"

namespace QuarnCore::Lua {
namespace {

// Classes are few, never go away, and are first met at start-up: one lock does.
struct Registry {
  std::mutex lock;
  std::unordered_map<std::type_index, std::unique_ptr<ClassInfo>> byId;
  std::unordered_map<const Type*, ClassInfo*> byDescription;
};
Registry& registry() {
  // Never deleted, so lookups still work while static objects are being destroyed.
  static Registry& instance = *new Registry;
  return instance;
}

}  // namespace

ClassInfo& FindClass(const std::type_info& id, bool isObject) {
  const std::lock_guard guard(registry().lock);
  auto& info = registry().byId[id];
  if (!info) info = std::make_unique<ClassInfo>(id, Demangled(id.name()), isObject);
  return *info;
}

void NoteDescription(ClassInfo& info) {
  const std::lock_guard guard(registry().lock);
  registry().byDescription[info.Description] = &info;
}

const ClassInfo* FindClass(const Type& description) {
  const std::lock_guard guard(registry().lock);
  auto found = registry().byDescription.find(&description);
  return found == registry().byDescription.end() ? nullptr : found->second;
}

const ClassInfo* FindActualClass(const std::type_info& actual) {
  {
    // The block releases the lock before the recursion below, which locks the same non-recursive
    // mutex again.
    const std::lock_guard guard(registry().lock);
    const auto found = registry().byId.find(actual);
    if (found != registry().byId.end() && found->second->IsBound) return found->second.get();
  }
  if (const auto* single = dynamic_cast<const abi::__si_class_type_info*>(&actual)) {
    return FindActualClass(*single->__base_type);
  }
  if (const auto* several = dynamic_cast<const abi::__vmi_class_type_info*>(&actual)) {
    // Callers get no adjusted address, so only a base at offset 0 can stand for the object.
    const auto& first = several->__base_info[0];
    if (!first.__is_virtual_p() && first.__offset() == 0) return FindActualClass(*first.__base_type);
  }
  return nullptr;
}

}  // namespace QuarnCore::Lua
