#include "data/union_value/union_value_serializer.h"

#include <algorithm>
#include <vector>

#include "core/log/logger.h"
#include "data/union_value/union_value_containers.h"
#include "reflection/access/property_util.h"
#include "reflection/access/reflection_util.h"

namespace QuarnCore {
namespace {

using KeepTypes = UnionValueSerializer::KeepTypes;

bool IsKept(const Type& type, KeepTypes keepTypes) {
  return std::any_of(keepTypes.begin(), keepTypes.end(), [&](const Type* kept) { return kept->Accepts(type); });
}

class Dismantler {
 public:
  explicit Dismantler(KeepTypes keepTypes) : keepTypes_(keepTypes) {}

  UnionValue Value(const Any& object) {
    if (UnionValue value; object.Is<UnionValue>() && object.TryGet(value)) return value;
    const UnionValue held = UnionValue::Create(object);
    const bool has_parts = held.IsExternal() && !held.IsInteger();  // a decimal number has none
    if (!has_parts || IsKept(*object.GetType(), keepTypes_)) return held;
    const void* self = object.Address();
    if (path_.size() == kMostNested || std::find(path_.begin(), path_.end(), self) != path_.end()) {
      return held;
    }
    path_.push_back(self);
    UnionValue value;
    try {
      const Type& type = *object.GetType();
      value = type.List() ? List(object) : type.Map() ? Dict(object) : Fields(object);
    } catch (const std::exception&) {
      value = held;
    }
    path_.pop_back();
    return value;
  }

  UnionValue List(const Any& object) {
    const ListOps* list = object.GetType()->List();
    if (!list || list->rank() > 1) object.ThrowInvalidCast(TypeOf<ArrayList<Any>>());
    const auto array = New<UnionValueArray>();
    for (int32_t i = 0; i < list->count(object.Address()); ++i) array->Add(Value(list->get(object.Address(), i)));
    return array;
  }

  UnionValue Dict(const Any& object) {
    const auto map = New<UnionValueMap>();
    object.GetType()->Map()->ForEach(object.Address(),
                                     [&](const Any& key, const Any& value) { map->Set(Value(key), Value(value)); });
    return map;
  }

  UnionValue Fields(const Any& object) {
    const auto map = New<UnionValueMap>();
    for (const FieldInfo* field : Reflection::PropertyUtil::GetFields(*object.GetType(), false)) {
      if (!field->IsStatic) map->Set(field->Name, Value(field->GetValue(object.Address())));
    }
    return map;
  }

 private:
  KeepTypes keepTypes_;
  std::vector<const void*> path_;  // the objects around the current one
};

Any Convert(const UnionValue& value, const Type& type) {
  return &type == &TypeOf<uint64_t>() ? Any(value.ToUInt64()) : value.ToType(&type);
}

Ref<UnionValueArray> ArrayFor(const UnionValue& value, const Type& type) {
  const auto array = value.Arr();
  if (!array) throw InvalidDataError("An array is needed for " + type.FullName());
  return array;
}

// A slip in a name would otherwise leave its member as created, without a word.
void TellUnknownMembers(const UnionValue& value, const Type& type, const std::vector<std::string_view>& members) {
  std::string unknown, known;
  const auto add = [](std::string& list, std::string_view name) { list.append(list.empty() ? "" : ", ").append(name); };
  value.ForEachElement([&](const UnionValue& key, const UnionValue&) {
    const std::string name = value.IsMap() ? key.ToString() : "value without a name";
    if (!std::ranges::count(members, name) && unknown != name) add(unknown, name);
  });
  if (unknown.empty()) return;
  for (const std::string_view member : members) add(known, member);
  const auto log = Log::LoggerFactory::GetLogger("UnionValueSerializer");
  log->Error(FormatText("{0} has no {1}, only {2}", type.FullName(), unknown, known));
}

class Builder {
 public:
  explicit Builder(KeepTypes keepTypes) : keepTypes_(keepTypes) {}

  Any Object(const UnionValue& value, const Type& type) {
    if (&type == &TypeOf<UnionValue>()) return Any(value);
    if (!value.IsNull() && type.Accepts(*value.Value().GetType())) return value.Value();
    if (UnionValue::IsNativeType(type) || &type == &TypeOf<Decimal>()) {
      return value.IsNative() || &type == &TypeOf<DateTime>() ? Convert(value, type) : Any();
    }
    if (IsKept(type, keepTypes_)) return value.Value();
    if (!value.IsArray() && !value.IsMap()) return Any();
    const NestingLevel<InvalidDataError> level(depth_);
    if (type.List()) return type.Rank() > 0 ? Array(value, type) : List(value, type);
    if (type.Map()) return Dict(value, type);
    return Fields(value, type);
  }

  Any Array(const UnionValue& value, const Type& type) {
    const auto elements = ArrayFor(value, type);
    const ListOps& ops = *type.List();
    Any array = ops.create(elements->Count());
    for (int32_t i = 0; i < elements->Count(); ++i) {
      const Any element = Object((*elements)[i], ops.element());
      if (!element.IsNull()) ops.set(array.Address(), i, element);
    }
    return array;
  }

  Any List(const UnionValue& value, const Type& type) {
    const auto elements = ArrayFor(value, type);
    Any list = Reflection::ReflectionUtil::CreateInstance(type);
    const ListOps& ops = *list.GetType()->List();
    for (int32_t i = 0; i < elements->Count(); ++i) {
      ops.add(list.Address(), Object((*elements)[i], ops.element()));
    }
    return list;
  }

  Any Dict(const UnionValue& value, const Type& type) {
    const auto entries = value.Map();
    if (!entries) throw InvalidDataError("A map is needed for " + type.FullName());
    Any map = Reflection::ReflectionUtil::CreateInstance(type);
    const MapOps& ops = *map.GetType()->Map();
    for (const auto& entry : *entries) {
      const Any key = Object(entry.Key, ops.key());
      ops.add(map.Address(), key, Object(entry.Value, ops.value()));
    }
    return map;
  }

  Any Fields(const UnionValue& value, const Type& type) {
    Any object = Reflection::ReflectionUtil::CreateInstance(type);
    std::vector<std::string_view> members;
    const auto fill = [&](std::string_view name, const Type& memberType, auto&& set) {
      members.push_back(name);
      const UnionValue element = value.GetElement(name);
      const Any member = element.IsNull() ? Any() : Object(element, memberType);
      if (!member.IsNull()) set(member);
    };
    for (const FieldInfo* field : Reflection::PropertyUtil::GetFields(type, false)) {
      fill(field->Name, field->FieldType(), [&](const Any& member) { field->SetValue(object.Address(), member); });
    }
    for (const PropertyInfo* property : Reflection::PropertyUtil::GetProperties(type)) {
      if (!property->CanWrite()) continue;
      fill(property->Name, property->PropertyType(),
           [&](const Any& member) { property->SetValue(object.Address(), member); });
    }
    TellUnknownMembers(value, type, members);
    return object;
  }

 private:
  KeepTypes keepTypes_;
  int32_t depth_ = 0;
};

}  // namespace

UnionValue UnionValueSerializer::Serialize(const Any& object, KeepTypes keepTypes) {
  return Dismantler(keepTypes).Value(object);
}
UnionValue UnionValueSerializer::SerializeList(const Any& list, KeepTypes keepTypes) {
  return Dismantler(keepTypes).List(list);
}
UnionValue UnionValueSerializer::SerializeDict(const Any& map, KeepTypes keepTypes) {
  return Dismantler(keepTypes).Dict(map);
}
UnionValue UnionValueSerializer::SerializeFieldsProperties(const Any& object, KeepTypes keepTypes) {
  return Dismantler(keepTypes).Fields(object);
}

Any UnionValueSerializer::Deserialize(const UnionValue& value, const Type& type, KeepTypes keepTypes) {
  return Builder(keepTypes).Object(value, type);
}
Any UnionValueSerializer::DeserializeArray(const UnionValue& value, const Type& type, KeepTypes keepTypes) {
  return Builder(keepTypes).Array(value, type);
}
Any UnionValueSerializer::DeserializeList(const UnionValue& value, const Type& type, KeepTypes keepTypes) {
  return Builder(keepTypes).List(value, type);
}
Any UnionValueSerializer::DeserializeDict(const UnionValue& value, const Type& type, KeepTypes keepTypes) {
  return Builder(keepTypes).Dict(value, type);
}
Any UnionValueSerializer::DeserializeFieldsProperties(const UnionValue& value, const Type& type, KeepTypes keepTypes) {
  return Builder(keepTypes).Fields(value, type);
}

const Type* UnionValueSerializer::ReflectionGetType(std::string_view fullName) {
  return Reflection::ReflectionUtil::GetType(fullName);
}
Any UnionValueSerializer::ReflectionCreateInstance(const Type& type, std::span<const Any> args) {
  return Reflection::ReflectionUtil::CreateInstance(type, args);
}

}  // namespace QuarnCore
