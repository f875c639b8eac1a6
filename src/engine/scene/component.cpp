/*
 * Carries a component from creation to its end. Creation, SetEnabled, retirement and NotifyDestroy
 * all lead to Refresh, which works out from the flags whether the component runs and calls
 * OnEnable or OnDisable when that has changed. The end has two steps: NotifyDestroy tells the
 * component while it still has its owner, then Detach cuts that link.
 */
#include "engine/scene/component.h"

#include "engine/log/engine_log.h"
#include "engine/scene/scene.h"
#include "reflection/access/instance_fields.h"
#include "reflection/access/property_util.h"
#include "reflection/type.h"

namespace QuarnCore::Engine {

QUARN_DESCRIBE(Component) {
  d.Class("QuarnCore.Engine.Component", Base<EngineObject>);
}

namespace {

bool HoldsComponents(const Type& type) {
  return TypeOf<Component>().Accepts(type.List() ? type.List()->element() : type);
}

// Components that name each other would keep each other for ever.
void ForgetOtherComponents(Component& component) {
  for (const FieldInfo& field : Reflection::InstanceFieldsOf(component.RuntimeType())) {
    if (HoldsComponents(field.FieldType())) field.SetValue(static_cast<Object*>(&component), {});
  }
}

}  // namespace

Ref<SceneObject> Component::Owner() const {
  return RefTo(owner_);
}

Ref<Transform> Component::GetTransform() const {
  return owner_ ? owner_->transform_ : nullptr;
}

const std::string& Component::Name() const {
  return owner_ ? owner_->Name() : name_;
}

void Component::SetName(std::string name) {
  Required(owner_).SetName(std::move(name));
}

void Component::SetEnabled(bool enabled) {
  enabled_ = enabled;
  Refresh();
}

bool Component::IsRetired() const {
  if (retired_ || destroyed_) return true;
  for (const SceneObject* object = owner_; object; object = object->parent_) {
    if (object->retired_) return true;
  }
  return false;
}

Routine Component::StartRoutine(Routine routine) {
  routine.StartOn(*this);
  return routine;
}

bool Component::OnMessage(std::string_view name, const Any& argument) {
  const MethodInfo* method = Reflection::PropertyUtil::GetMethod(RuntimeType(), name);
  if (!method || method->Parameters.size() > 1) return false;
  method->Invoke(static_cast<Object*>(this), {&argument, method->Parameters.size()});
  return true;
}

void Component::Create() {
  if (created_ || !owner_ || !owner_->inScene_) return;
  // While creating_ is set Refresh takes the component as not running, so SetEnabled(false) inside
  // OnCreate causes neither OnEnable nor OnDisable.
  created_ = creating_ = true;
  order_ = ExecutionOrder();
  Guarded([&] { OnCreate(); });
  creating_ = false;
  Refresh();
}

// Enable and disable alternate whatever their handlers do, since the state changes before the call.
void Component::Refresh() {
  // Detach clears owner_ but also sets destroyed_, so IsRetired is true and a null owner isn't
  // followed here.
  const bool runs = created_ && !creating_ && !notifiedOfEnd_ && enabled_ && !IsRetired() && owner_->IsActiveInTree();
  if (runs == running_) return;
  running_ = runs;
  const Ref<Component> self = RefTo(this);
  // A component switched off and on before its start is queued twice; StartNewComponents passes
  // over the second entry.
  if (runs && !started_) Scene::Current().unstarted_.push_back(self);
  Guarded([&] { runs ? OnEnable() : OnDisable(); });
}

void Component::Retire() {
  Refresh();
}

void Component::NotifyDestroy() {
  // Setting the flag first makes Refresh find the component not running, so OnDisable comes before
  // OnDestroy.
  if (!created_ || std::exchange(notifiedOfEnd_, true)) return;
  Refresh();
  Guarded([&] { OnDestroy(); });
}

void Component::Dismantle() {
  NotifyDestroy();
  if (owner_) std::erase_if(owner_->components_, [&](const Ref<Component>& other) { return other.get() == this; });
  Detach();
}

void Component::Detach() {
  if (!owner_) return;
  // Name() reads the owner's name, so a copy is kept for the time after.
  name_ = owner_->Name();
  owner_ = nullptr;
  destroyed_ = true;
  // With no bits left, the scene drops the component from each phase list when it next calls that
  // phase.
  phases_ = 0;
  StopRoutines();
  ForgetOtherComponents(*this);
}

}  // namespace QuarnCore::Engine
