#include "io/registry/type_codec.h"

#include <cstdio>

#include "io/codec/clone_utils.h"
#include "io/codec/object_form.h"

namespace QuarnCore::IO {

TypeCodec::TypeCodec(const Type& type, int32_t msg_id, ReadFunction do_read, WriteFunction do_write,
                     CloneFunction do_clone, CreateFunction create)
    : MessageType(type),
      MessageID(msg_id),
      IsExternalizable(IO::IsExternalizable(type)),
      DoRead(do_read),
      DoWrite(do_write),
      DoClone(do_clone),
      ReadBehindHead(IsExternalizable ? &ReadExternal : do_read),
      WriteBehindHead(IsExternalizable ? &WriteExternal : do_write),
      create_(create) {}

void TypeCodec::ReadExternal(IInputStream& input, Object& value) {
  static_cast<IExternalizable&>(value).ReadExternal(input);
}

void TypeCodec::WriteExternal(IOutputStream& output, const Object& value) {
  static_cast<const IExternalizable&>(value).WriteExternal(output);
}

Ref<Object> TypeCodec::Create(const Type& type) {
  const Any value = type.Create();
  return {value.Pointer(), static_cast<Object*>(value.Address())};
}

Ref<Object> TypeCodec::Clone(const IExternalizableFactory& factory, const Object& value) const {
  // The closed forms of a generic class share one codec, which then has no functions of a class.
  const Type& type = value.RuntimeType();
  if (!MessageType.Accepts(type) &&
      (DoClone || !IsExternalizable || type.DefinitionName() != MessageType.DefinitionName())) {
    FailInvalidCast();
  }
  return DoClone ? DoClone(factory, value) : CloneUtils::CloneThroughStream(factory, this, value);
}

std::string TypeCodec::ToString() const {
  return "TypeCodec : " + MessageType.FullName() + " (" + std::to_string(MessageID) + ")";
}

std::string TypeCodec::IdText(int32_t id, int digits) {
  char text[9];
  std::snprintf(text, sizeof text, "%0*X", digits, static_cast<unsigned>(id));
  return text;
}

int32_t TypeCodec::GetAttributeRoute(const Type& type) {
  const auto* attribute = type.FindMark<MessageTypeAttribute>();
  return attribute ? attribute->MessageTypeID : 0;
}

}  // namespace QuarnCore::IO
