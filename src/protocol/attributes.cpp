/*
 * Tells which persistence strategy a field is marked with; the named checks each hand one strategy
 * to IsPersistenceStrategy.
 */
#include "protocol/attributes.h"

namespace QuarnCore::ORM {

// A field without the attribute matches no strategy, not even CacheInMemory, whose value is 0.
bool PersistFieldAttribute::IsPersistenceStrategy(const MemberInfo& field, PersistStrategy strategy) {
  const auto* attribute = field.Get<PersistFieldAttribute>();
  return attribute && attribute->Strategy == strategy;
}

bool PersistFieldAttribute::IsCacheInMemory(const MemberInfo& field) {
  return IsPersistenceStrategy(field, PersistStrategy::CacheInMemory);
}

bool PersistFieldAttribute::IsLoadImmediately(const MemberInfo& field) {
  return IsPersistenceStrategy(field, PersistStrategy::LoadImmediately);
}

bool PersistFieldAttribute::IsSaveImmediately(const MemberInfo& field) {
  return IsPersistenceStrategy(field, PersistStrategy::SaveImmediately);
}

// Strategies are compared as whole values, not as flags: a field marked SaveLoadImmediately (3)
// fails IsLoadImmediately (1) and IsSaveImmediately (2).
bool PersistFieldAttribute::IsSaveLoadImmediately(const MemberInfo& field) {
  return IsPersistenceStrategy(field, PersistStrategy::SaveLoadImmediately);
}

bool PersistFieldAttribute::IsPrimary(const MemberInfo& field) {
  return IsPersistenceStrategy(field, PersistStrategy::Primary);
}

}  // namespace QuarnCore::ORM
