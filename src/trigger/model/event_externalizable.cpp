/*
 * Stores, loads, copies and measures script nodes purely through the field descriptions of their
 * runtime class, so a derived node needs no code of its own for this. Writing and reading mirror
 * each other: the function table first, then named fields up to an end mark. Copying and measuring
 * recurse through objects and lists and have no check for cycles, so nodes must form a tree.
 */
#include "trigger/model/event_externalizable.h"

#include <algorithm>

#include "core/text/text_arg.h"
#include "io/input_stream.h"
#include "io/output_stream.h"
#include "reflection/access/instance_fields.h"
#include "reflection/access/property_util.h"
#include "reflection/xml_serializable.h"

namespace QuarnCore::EventTrigger {

QUARN_DESCRIBE(EventExternalizable) {
  d.Class("QuarnCore.EventTrigger.EventExternalizable", Base<IO::IExternalizable>, Mark::Abstract,
          Implements<FuncData::IFuncData>);
  d.Property("FuncID", &EventExternalizable::GetFuncID, &EventExternalizable::SetFuncID,
             Xml::XmlSerializableAttribute());
}

namespace {

constexpr std::string_view kEndOfFields = ".";

// Passes through the nodes around the one that failed.
QUARN_ERROR(UnreadableField, IOError);

[[noreturn]] void FailToRead(const Object& node, std::string_view field, std::exception_ptr cause = nullptr) {
  throw UnreadableField(FormatText("Can not read field '{0}' in '{1}'", field, node.RuntimeType().FullName()), cause);
}

Any ReadFieldValue(IO::IInputStream& input, const Object& node, const FieldInfo& field) {
  try {
    IO::DataType tag;
    return input.GetData(&field.FieldType(), tag);
  } catch (const IOError&) {
    // Stream errors go on unwrapped as well; other exceptions become an UnreadableField that
    // carries them as its cause.
    throw;
  } catch (const Exception&) {
    FailToRead(node, field.Name, std::current_exception());
  }
}

Any CopyStoredValue(const Any& value);

Any CopyStoredFields(const Object& source) {
  // The copy starts as a freshly created object of the same runtime class, and each stored field,
  // inherited ones included, is then overwritten.
  const Any copy = source.RuntimeType().Create();
  for (const FieldInfo& field : Reflection::InstanceFieldsOf(source.RuntimeType())) {
    field.SetValue(copy.Address(), CopyStoredValue(field.GetValue(&source)));
  }
  return copy;
}

Any CopyStoredValue(const Any& value) {
  if (const Object* object = Detail::HeldObject(value)) {
    const auto* record = dynamic_cast<const IO::IExternalizable*>(object);
    // A nested node is externalizable, so it goes through its own CloneObject, which also brings
    // its function table along. Copying just its fields would lose that.
    return record ? Any(record->CloneObject()) : CopyStoredFields(*object);
  }
  const ListOps* list = value ? value.GetType()->List() : nullptr;
  // What is neither an object nor a list, none included, is handed back as it is.
  if (!list) return value;
  const Any copy = value.GetType()->Create();
  for (int32_t i = 0; i < list->count(value.Address()); ++i) {
    list->add(copy.Address(), CopyStoredValue(list->get(value.Address(), i)));
  }
  return copy;
}

int32_t DepthOfFields(const Object& object);

int32_t DepthOf(const Any& value) {
  // Only objects add a level, lists do not: a node whose field lists two leaf nodes gets 1 from
  // the list and so has a depth of 2.
  if (const Object* object = Detail::HeldObject(value)) return 1 + DepthOfFields(*object);
  const ListOps* list = value ? value.GetType()->List() : nullptr;
  int32_t deepest = 0;
  for (int32_t i = 0; list && i < list->count(value.Address()); ++i)
    deepest = std::max(deepest, DepthOf(list->get(value.Address(), i)));
  return deepest;
}

int32_t DepthOfFields(const Object& object) {
  int32_t deepest = 0;
  for (const FieldInfo& field : Reflection::InstanceFieldsOf(object.RuntimeType()))
    deepest = std::max(deepest, DepthOf(field.GetValue(&object)));
  return deepest;
}

}  // namespace

EventExternalizable::~EventExternalizable() = default;

void EventExternalizable::SetFuncID(Ref<FuncData::FuncTable> value) {
  func_id_ = std::move(value);
}

const FieldInfo* EventExternalizable::FindField(std::string_view name) const {
  return Reflection::PropertyUtil::GetField(RuntimeType(), name);
}

int32_t EventExternalizable::Depth() const {
  return 1 + DepthOfFields(*this);
}

void EventExternalizable::WriteExternal(IO::IOutputStream& output) const {
  FuncData::FuncTableUtil::WriteFuncID(output, func_id_);
  for (const FieldInfo& field : Reflection::InstanceFieldsOf(RuntimeType())) {
    const Any value = field.GetValue(this);
    // ReadExternal rejects a value that is none, so such a field is left out of the stream
    // altogether.
    if (value.IsNull()) continue;
    output.PutUTF(field.Name);
    output.PutData(value);
  }
  output.PutUTF(kEndOfFields);
}

void EventExternalizable::ReadExternal(IO::IInputStream& input) {
  func_id_ = FuncData::FuncTableUtil::ReadFuncID(input);
  for (;;) {
    const Text name = input.GetUTF();
    if (name == kEndOfFields) return;
    const FieldInfo* field = name ? FindField(*name) : nullptr;
    const Any value = field ? ReadFieldValue(input, *this, *field) : Any();
    // For an unknown name the value is none, and that test comes first, so the null field is never
    // dereferenced.
    if (value.IsNull() || !field->Slot->Fits(value)) FailToRead(*this, name.value_or(""));
    field->SetValue(this, value);
  }
}

Ref<Object> EventExternalizable::CloneObject() const {
  auto copy = CopyStoredFields(*this).As<Ref<EventExternalizable>>();
  // The function table is not among the stored fields, so it is cloned separately; otherwise the
  // copy would come without one.
  if (func_id_) copy->func_id_ = func_id_->Clone();
  return copy;
}

}  // namespace QuarnCore::EventTrigger
