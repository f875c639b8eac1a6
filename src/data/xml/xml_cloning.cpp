/*
 * Copies an object with all it holds: CloneObject picks the way for the value's run-time type, and
 * the helpers call it again for the parts. Single values come back as they are, while maps, lists,
 * arrays and objects are made anew. The nesting is counted in depth_, as in decoding.
 */
#include "core/collections/array.h"
#include "data/xml/converters.h"
#include "data/xml/limits.h"
#include "data/xml/members.h"
#include "data/xml/xml_serializer.h"
#include "reflection/access/reflection_util.h"

// A copy takes the members that a document would hold, without the way through text.
namespace QuarnCore::Xml {

Any XmlSerializer::CloneObject(const Any& data) {
  if (data.IsNull()) return data;
  const Type& type = *data.GetType();
  // A type that counts as a single value and yet has list operations goes on to be copied.
  if (IsSingleValue(type) && !type.List()) return data;
  const NestingLevel<XmlError> level(depth_);
  return type.Map() ? CloneMap(data) : type.List() ? CloneElements(data) : CloneMembers(data);
}

Any XmlSerializer::CloneMap(const Any& map) {
  const Any copy = map.GetType()->Create();
  for (const MapEntry& entry : SortedEntries(map)) {
    map.GetType()->Map()->add(copy.Address(), CloneObject(entry.key), CloneObject(entry.value));
  }
  return copy;
}

Any XmlSerializer::CloneElements(const Any& list) {
  const ListOps& ops = *list.GetType()->List();
  std::vector<int32_t> lengths;
  for (int32_t i = 0; i < ops.rank(); ++i) lengths.push_back(ops.length(list.Address(), i));
  const bool is_array = ops.rank() > 0;
  const Any copy = is_array ? ops.create(lengths) : list.GetType()->Create();
  // The index runs flat over all dimensions: 0 to 5 for an array of 2 by 3. An array has its cells
  // from the start, a list grows.
  for (int32_t i = 0; i < ops.count(list.Address()); ++i) {
    const Any element = CloneObject(ops.get(list.Address(), i));
    is_array ? ops.set(copy.Address(), i, element) : ops.add(copy.Address(), element);
  }
  return copy;
}

// A member that is none keeps what the constructor gave it.
Any XmlSerializer::CloneMembers(const Any& object) {
  const Type& type = *object.GetType();
  const Members& members = Members::Of(type);
  const Any copy = Reflection::ReflectionUtil::CreateInstance(type);
  for (const FieldInfo* field : members.Fields) {
    const Any value = AcceptField(type, *field) ? field->GetValue(object.Address()) : Any();
    if (value) field->SetValue(copy.Address(), CloneObject(value));
  }
  for (const PropertyInfo* property : members.Properties) {
    // CanWrite is asked before the read, so the getter of a read-only property isn't run.
    const Any value =
        AcceptProperty(type, *property) && property->CanWrite() ? property->GetValue(object.Address()) : Any();
    if (value) property->SetValue(copy.Address(), CloneObject(value));
  }
  return copy;
}

}  // namespace QuarnCore::Xml
