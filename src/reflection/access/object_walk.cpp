#include "reflection/access/instance_fields.h"
#include "reflection/access/property_util.h"
#include "reflection/access/walk_path.h"

// The walks of PropertyUtil through graphs of objects.
namespace QuarnCore::Reflection {
namespace {

bool IsObject(const Any& value) {
  return !value.IsNull() && value.GetType()->IsClass() && !value.GetType()->IsString() && value.Address();
}

// Calls `each(key, value)` for the entries of a map or the elements of another container; false when it is none.
template <class F>
bool EachElement(const Any& container, F&& each) {
  if (const MapOps* map = container.GetType()->Map()) {
    map->ForEach(container.Address(), each);
    return true;
  }
  const ListOps* list = container.GetType()->List();
  for (int32_t i = 0; list && i < list->count(container.Address()); ++i)
    each(Any(i), list->get(container.Address(), i));
  return list != nullptr;
}

}  // namespace

void PropertyUtil::CollectFieldValues(const Any& data, const CollectFieldValue& action) {
  WalkPath path;
  auto walk = [&](const Any& object, auto& self) -> void {
    if (!IsObject(object)) return;
    path.Enter(object, [&] {
      if (EachElement(object, [&](const Any& key, const Any& value) {
            action(object, nullptr, key, value);
            self(value, self);
          })) {
        return;
      }
      for (const FieldInfo& field : InstanceFieldsOf(*object.GetType())) {
        const Any value = field.GetValue(object.Address());
        if (action(object, &field, Any(), value)) return;
        self(value, self);
      }
    });
  };
  walk(data, walk);
}

void PropertyUtil::VisitValues(const Any& data, bool objectsOnly, const std::function<void(const Any&)>& visit) {
  WalkPath path;
  auto walk = [&](const Any& object, auto& self) -> void {
    if (object.IsNull()) return;
    if (!IsObject(object)) return visit(object);
    path.Enter(object, [&] {
      visit(object);
      if (EachElement(object, [&](const Any&, const Any& value) { self(value, self); })) return;
      for (const FieldInfo& field : InstanceFieldsOf(*object.GetType())) {
        const Type& declared = field.FieldType();
        if (!objectsOnly || !(declared.IsValueType() || declared.IsString()))
          self(field.GetValue(object.Address()), self);
      }
    });
  };
  walk(data, walk);
}

void PropertyUtil::VisitFields(const Any& data,
                               const std::function<bool(const Any& owner, const FieldInfo&, const Any& value)>& visit) {
  WalkPath path;
  auto walk = [&](const Any& object, auto& self) -> void {
    if (!IsObject(object)) return;
    path.Enter(object, [&] {
      if (EachElement(object, [&](const Any&, const Any& value) { self(value, self); })) return;
      for (const FieldInfo& field : InstanceFieldsOf(*object.GetType())) {
        const Any value = field.GetValue(object.Address());
        if (!value.IsNull() && !visit(object, field, value)) self(value, self);
      }
    });
  };
  walk(data, walk);
}

}  // namespace QuarnCore::Reflection
