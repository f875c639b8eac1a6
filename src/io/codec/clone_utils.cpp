#include "io/codec/clone_utils.h"

#include "io/codec/object_form.h"
#include "io/io_stream_object_pool.h"
#include "reflection/access/property_util.h"

namespace QuarnCore::IO {

namespace {

thread_local int32_t clone_depth = 0;

const MethodInfo* FindCloneMethod(const Type& type) {
  for (const Type* owner = &type; owner; owner = owner->BaseType()) {
    for (const MethodInfo& method : owner->OwnMethods()) {
      if (method.Name == "Clone" && method.Parameters.empty() && !method.IsStatic) return &method;
    }
  }
  return nullptr;
}

// What is declared as a message or record is copied as one, also when it has a copy operation of its own.
Any CloneItem(const IExternalizableFactory& factory, const Type& declared, const Any& item) {
  if (!TypeOf<ISerializable>().Accepts(declared)) return CloneUtils::CloneAny(factory, item);
  return Any(CloneUtils::CloneObject(factory, QuarnCore::Detail::HeldObject(item)));
}

}  // namespace

CloneUtils::CloneLevel::CloneLevel(const IExternalizableFactory& factory)
    : NestingLevel(clone_depth, factory.NestingLimit()) {}

Ref<Object> CloneUtils::CloneObject(const IExternalizableFactory& factory, const Object* src) {
  if (!src) return nullptr;
  CloneLevel level(factory);
  const Type& type = src->RuntimeType();
  if (const TypeCodec* codec = factory.GetCodec(type)) return codec->Clone(factory, *src);
  if (IsExternalizable(type)) return CloneThroughStream(factory, nullptr, *src);
  throw Exception("Can Not Clone Type : " + type.FullName());
}

Ref<Object> CloneUtils::CloneThroughStream(const IExternalizableFactory& factory, const TypeCodec* codec,
                                           const Object& src) {
  const Type& type = src.RuntimeType();
  const Ref<Object> copy = codec && &codec->MessageType == &type ? codec->CreateToFill() : TypeCodec::Create(type);
  auto stream = IOStreamObjectPool::AllocAutoRelease(&factory);
  if (codec && !codec->IsExternalizable) {
    codec->DoWrite(stream.Output(), src);
    stream.Flip();
    codec->DoRead(stream.Input(), *copy);
  } else {
    stream.Output().EncodeExternalizable(static_cast<const IExternalizable&>(src));
    stream.Flip();
    stream.Input().DecodeExternalizable(static_cast<IExternalizable&>(*copy));
  }
  return copy;
}

Any CloneUtils::CloneAny(const IExternalizableFactory& factory, const Any& src) {
  if (src.IsNull()) return src;
  const Type& type = *src.GetType();
  if (const MethodInfo* clone = FindCloneMethod(type)) return clone->Invoke(src.Address(), {});
  if (TypeOf<ISerializable>().Accepts(type)) {
    return Any(CloneObject(factory, QuarnCore::Detail::HeldObject(src)));
  }
  if (IsValueType(type)) return src;
  const CloneLevel level(factory);
  if (const ListOps* list = type.List()) {
    const int32_t count = list->count(src.Address());
    Any copy = list->createLike(src.Address());
    for (int32_t i = 0; i < count; ++i) {
      const Any item = CloneItem(factory, list->element(), list->get(src.Address(), i));
      list->grows() ? list->add(copy.Address(), item) : list->set(copy.Address(), i, item);
    }
    return copy;
  }
  if (const MapOps* map = type.Map()) {
    Any copy = map->create(map->count(src.Address()));
    map->ForEach(src.Address(), [&](const Any& key, const Any& value) {
      map->put(copy.Address(), key, CloneItem(factory, map->value(), value));
    });
    return copy;
  }
  const Any copy = type.Create();
  Reflection::PropertyUtil::CopyFieldsTo(src, copy);
  return copy;
}

}  // namespace QuarnCore::IO
