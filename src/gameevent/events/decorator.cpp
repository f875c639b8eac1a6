/*
 * Scans the event classes once and answers later lookups from the result. Collect stores each
 * class under its full name and its field declarations under its type; Read makes one such record
 * by walking the fields, choosing index or name addressing and sorting. Collect must have run
 * before the lookups can find anything.
 */
#include "gameevent/events/decorator.h"

#include <algorithm>

#include "gameevent/events/base_event.h"
#include "gameevent/locks/safe_collections.h"
#include "gameevent/messages/event_message_codec.h"
#include "reflection/access/reflection_util.h"

namespace QuarnCore::GameEvent {
namespace {

struct ScannedTypes {
  HashMap<const Type*, Decorator::ArgumentOutputCollect> ArgumentFields;
  SafeDictionary<std::string, const Type*> AllEventType;
};

ScannedTypes& Scanned() {
  // Allocated and never deleted, so it stays usable while other statics are destroyed at exit.
  static ScannedTypes& scanned = *new ScannedTypes;
  return scanned;
}

// The class's own fields as they are declared, private ones among them, then those that its bases show.
std::vector<const FieldInfo*> InstanceFields(const Type& type) {
  std::vector<const FieldInfo*> fields;
  const auto add = [&](std::span<const FieldInfo> declared) {
    for (const FieldInfo& field : declared) {
      if (!field.IsStatic) fields.push_back(&field);
    }
  };
  add(type.OwnFields());
  add(type.OwnPrivateFields());
  // Public and private fields come from separate lists; sorting by offset restores their declared
  // order. The bases are added after the sort and so stay behind, the nearest first.
  std::ranges::sort(fields, {}, [](const FieldInfo* field) { return field->Offset; });
  for (const Type* base = type.BaseType(); base; base = base->BaseType()) add(base->OwnFields());
  return fields;
}

void AddDeclared(std::vector<Decorator::DeclaredField>& list, bool& indexed, const FieldInfo& field,
                 EventFieldAttribute declaration) {
  // A single named field switches the whole list to names, whatever the others declare.
  if (declaration.IsNamedField()) indexed = false;
  if (declaration.Name.empty()) declaration.Name = field.Name;
  list.push_back({&field, declaration});
}

void SortDeclared(std::vector<Decorator::DeclaredField>& list, bool indexed) {
  // Stable, so that fields with the same index keep the order of InstanceFields: the class's own
  // before those of its bases.
  std::ranges::stable_sort(list, [&](const auto& a, const auto& b) {
    return indexed ? a.Declaration.Index < b.Declaration.Index : a.Declaration.Name < b.Declaration.Name;
  });
}

}  // namespace

Decorator::ArgumentOutputCollect Decorator::Read(const Type& type) {
  ArgumentOutputCollect record;
  if (const auto* declared = type.FindMark<EventAttribute>()) record.Category = declared->Category;
  for (const FieldInfo* field : InstanceFields(type)) {
    if (const auto* argument = field->Get<EventArgumentAttribute>()) {
      // Depends on the order of the fields: an index after a name throws, while a name after
      // indexes 0 and 1 is accepted and the list is then sorted by name.
      if (!record.ArgIndex && argument->IsIndexField()) throw NotSupportedError("not support index & name");
      AddDeclared(record.Arg, record.ArgIndex, *field, *argument);
    }
    if (const auto* output = field->Get<EventOutputAttribute>()) {
      AddDeclared(record.Output, record.OutputIndex, *field, *output);
    }
  }
  SortDeclared(record.Arg, record.ArgIndex);
  SortDeclared(record.Output, record.OutputIndex);
  return record;
}

void Decorator::Collect() {
  for (const Type* type : Reflection::ReflectionUtil::GetNoneVirtualSubTypes(TypeOf<BaseEvent>(), false)) {
    Scanned().AllEventType.Add(type->FullName(), type);
    Scanned().ArgumentFields.Add(type, Read(*type));
  }
  int32_t id = 0;
  // Ids count from 1 in the order of the list, so moving an entry changes the ids of those around
  // it.
  for (const auto type : EventMessageTypes().Types) EventMessage::Codec().RegisterMessag(type(), ++id);
}

const Decorator::ArgumentOutputCollect* Decorator::Get(const Type& type) {
  return Scanned().ArgumentFields.Find(&type);
}

const Type* Decorator::GetType(const std::string& fullName) {
  return Scanned().AllEventType.Get(fullName);
}

bool Decorator::IsSyncEvent(const BaseEvent& e) {
  const ArgumentOutputCollect* record = Get(e.RuntimeType());
  // A class that was not scanned counts as not sync.
  return record && record->IsSyncEvent();
}

}  // namespace QuarnCore::GameEvent
