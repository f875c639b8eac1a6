#include <algorithm>

#include "core/log/logger.h"
#include "reflection/access/property_util.h"

// The walks of PropertyUtil through graphs of objects.
namespace QuarnCore::Reflection {
namespace {

// Calls `visit` for each instance field, own ones first, until it answers false.
template <class F>
void EachField(const Type& type, F&& visit) {
  for (const Type* each = &type; each; each = each->BaseType()) {
    for (const FieldInfo& field : each->OwnFields()) {
      if (!field.IsStatic && !visit(field)) return;
    }
  }
}

// The way from the root of a walk to where it stands.
class Path {
 public:
  // Runs `walk` inside the object, unless the way leads through it already or is too long.
  template <class F>
  void Enter(const Any& object, F&& walk) {
    constexpr size_t kLimit = 1000;
    if (std::ranges::find(way_, object.Address()) != way_.end()) return;
    if (way_.size() == kLimit) {
      static Log::LazyLogger log("PropertyUtil");
      if (!reported_) log.Error("Nested too deep : " + object.GetType()->FullName());
      reported_ = true;
      return;
    }
    way_.push_back(object.Address());
    walk();
    way_.pop_back();
  }

 private:
  std::vector<const void*> way_;
  bool reported_ = false;
};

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
  Path path;
  auto walk = [&](const Any& object, auto& self) -> void {
    if (!IsObject(object)) return;
    path.Enter(object, [&] {
      if (EachElement(object, [&](const Any& key, const Any& value) {
            action(object, nullptr, key, value);
            self(value, self);
          })) {
        return;
      }
      EachField(*object.GetType(), [&](const FieldInfo& field) {
        const Any value = field.GetValue(object.Address());
        if (action(object, &field, Any(), value)) return false;
        self(value, self);
        return true;
      });
    });
  };
  walk(data, walk);
}

void PropertyUtil::VisitValues(const Any& data, const std::function<void(const Any&)>& visit) {
  Path path;
  auto walk = [&](const Any& object, auto& self) -> void {
    if (object.IsNull()) return;
    if (!IsObject(object)) return visit(object);
    path.Enter(object, [&] {
      visit(object);
      if (EachElement(object, [&](const Any&, const Any& value) { self(value, self); })) return;
      EachField(*object.GetType(), [&](const FieldInfo& field) {
        self(field.GetValue(object.Address()), self);
        return true;
      });
    });
  };
  walk(data, walk);
}

void PropertyUtil::VisitFields(const Any& data,
                               const std::function<bool(const Any& owner, const FieldInfo&, const Any& value)>& visit) {
  Path path;
  auto walk = [&](const Any& object, auto& self) -> void {
    if (!IsObject(object)) return;
    path.Enter(object, [&] {
      if (EachElement(object, [&](const Any&, const Any& value) { self(value, self); })) return;
      EachField(*object.GetType(), [&](const FieldInfo& field) {
        const Any value = field.GetValue(object.Address());
        if (!value.IsNull() && !visit(object, field, value)) self(value, self);
        return true;
      });
    });
  };
  walk(data, walk);
}

}  // namespace QuarnCore::Reflection
