/*
 * Turns a type name or a type into an event, makes it a root of the manager, and moves data
 * between the event's fields and its Arg and Output. StartEvent registers an event before it lists
 * it as a root; the registry entry is what later tells the update that a started root is still
 * live, and UnRegisterEvent retires it. Both field conversions work from the record that Decorator
 * holds for the event's runtime type.
 */
#include "data/union_value/union_value_serializer.h"
#include "gameevent/event_types.h"
#include "gameevent/events/decorator.h"
#include "gameevent/kinds/immediates.h"
#include "gameevent/managers/event_manager.h"
#include "gameevent/remote/remote_server_event.h"
#include "reflection/access/reflection_util.h"
#include "reflection/statistics/type_alloc_recorder.h"

// How a manager makes and starts events, and fills and reads their declared fields.
namespace QuarnCore::GameEvent {
namespace {

// A field declared with Index 1 and Name "hp" goes by the key 1 in an indexed record, and by "hp"
// in any other.
UnionValue KeyOf(const EventFieldAttribute& declaration, bool indexed) {
  return indexed ? UnionValue(declaration.Index) : UnionValue(declaration.Name);
}

}  // namespace

void EventManager::Init() {
  Reflection::ReflectionUtil::RegistAssembly(EventTypes());
  Decorator::Collect();
}

Ref<BaseEvent> EventManager::CreateEvent(const std::string& eType) {
  const Type* type = Decorator::GetType(eType);
  if (!type) throw Exception("not find " + eType + " ");
  // The overload for a type is virtual, so an override of it also serves creation by name and,
  // through CreateServerEntityEvent, the requests of other managers.
  return CreateEvent(*type);
}

Ref<BaseEvent> EventManager::CreateEvent(const Type& t) {
  if (!TypeOf<BaseEvent>().Accepts(t) || !t.CanCreate()) throw Exception(FormatText("not support type {0}", t.Name()));
  return Reflection::ReflectionUtil::CreateInterface<BaseEvent>(t);
}

Ref<BaseEvent> EventManager::CreateServerEntityEvent(const std::string& eType, const UnionValue& arg) {
  Ref<BaseEvent> e = CreateEvent(eType);
  e->Arg = arg;
  return e;
}

Ref<BaseEvent> EventManager::StartEvent(const Ref<BaseEvent>& e, bool force) {
  try {
    if (closed_) throw ObjectDisposedError("The event manager is disposed");
    const Ref<BaseEvent> continued = e->onlyContinue_ ? e->ChildAt(0) : nullptr;
    // When the child to be continued already has a manager, its container takes no first step
    // here, not even with `force`, and is left to a later pass over the roots.
    const bool stepsAlready = continued && continued->Mgr();
    RegisterEvent(e);
    rootEvents_.Add(e);
    if ((IsInUpdate() || force) && !stepsAlready) {
      const auto updating = LockUpdating();
      // The wait for the lock may have let an update on another thread step the event already. A
      // forced start from outside the update therefore looks at the state again, and steps only an
      // event that has not started.
      if (IsInUpdate() || e->State() == EventState::NotStart) e->InternalUpdate(0);
    }
    return e;
  } catch (const std::exception&) {
    // While the manager starts this may throw, so null is returned only for an error that was
    // logged.
    TryFixException(std::current_exception());
    return nullptr;
  }
}

void EventManager::QueueAction(BaseEvent::Action act) {
  StartEvent(New<ActionEvent>(std::move(act)));
}

std::vector<Text> EventManager::RootEventsDesc() {
  std::vector<Text> descriptions;
  rootEvents_.Foreach([&](const Ref<BaseEvent>& e) { descriptions.push_back(e->Desc()); });
  return descriptions;
}

void EventManager::RegisterEvent(const Ref<BaseEvent>& e) {
  events_.Add(e);  // first, for an event with a manager that does not know it counts as over
  e->JoinManager(weak_from_this());
}

void EventManager::UnRegisterEvent(const Ref<BaseEvent>& e) {
  events_.Retire(e);
  BaseEvent::AllocRecorder().RecordDispose(e->RuntimeType());
  if (const auto served = As<RemoteServerEvent>(e)) served_.Remove(served->Message->MessageID.value_or(""));
}

void EventManager::OnFixArgument(BaseEvent& e) const {
  const auto* record = Decorator::Get(e.RuntimeType());
  if (!record || record->Arg.empty() || e.Arg.IsNull()) return;
  const std::vector<const Type*> kept = UnionValueKeepTypes();
  for (const auto& [field, declaration] : record->Arg) {
    const UnionValue given = e.Arg[KeyOf(declaration, record->ArgIndex)];
    // A null element leaves the field at the value it has, and so does one whose conversion gives
    // nothing.
    if (given.IsNull()) continue;
    if (const Any value = UnionValueSerializer::Deserialize(given, field->FieldType(), kept)) {
      field->SetValue(static_cast<Object*>(&e), value);
    }
  }
}

void EventManager::OnFixOutput(BaseEvent& e) const {
  const auto* record = Decorator::Get(e.RuntimeType());
  // An event type without declared outputs keeps whatever its Output holds already; otherwise the
  // collection built below replaces it as a whole.
  if (!record || record->Output.empty()) return;
  const std::vector<const Type*> kept = UnionValueKeepTypes();
  UnionValue output = record->OutputIndex ? UnionValue::NewArray() : UnionValue::NewMap();
  for (const auto& [field, declaration] : record->Output) {
    output.SetElement(KeyOf(declaration, record->OutputIndex),
                      UnionValueSerializer::Serialize(field->GetValue(static_cast<Object*>(&e)), kept));
  }
  e.Output = output;
}

}  // namespace QuarnCore::GameEvent
