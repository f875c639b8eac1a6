#pragma once

#include <atomic>
#include <string>
#include <string_view>
#include <vector>

#include "io/serializable.h"

namespace QuarnCore::IO {

class IExternalizableFactory;

// One registered type: its id and its functions. Never changes once made, so threads and streams share it.
class TypeCodec {
 public:
  // The functions get and give instances of exactly the registered type; they write and read no head.
  using ReadFunction = void (*)(IInputStream& input, Object& value);
  using WriteFunction = void (*)(IOutputStream& output, const Object& value);
  using CloneFunction = Ref<Object> (*)(const IExternalizableFactory& factory, const Object& value);
  using CreateFunction = Ref<Object> (*)();

  TypeCodec(const Type& type, int32_t msg_id, ReadFunction do_read, WriteFunction do_write, CloneFunction do_clone,
            CreateFunction create = nullptr);

  const Type& MessageType;
  const int32_t MessageID;      // 0 for a type registered without id
  const bool IsExternalizable;  // the objects write and read themselves
  const ReadFunction DoRead;
  const WriteFunction DoWrite;
  const CloneFunction DoClone;  // null: the copy is a write and a read
  // The body behind a head: an object that writes and reads itself does so whatever functions were registered.
  const ReadFunction ReadBehindHead;
  const WriteFunction WriteBehindHead;

  // The functions of every IExternalizable.
  static void ReadExternal(IInputStream& input, Object& value);
  static void WriteExternal(IOutputStream& output, const Object& value);

  // An object to read or copy into, which may lack the containers and objects that its constructor would give it.
  Ref<Object> CreateToFill() const { return create_ ? create_() : Create(MessageType); }
  // A whole object, as its constructor makes it.
  static Ref<Object> Create(const Type& type);
  // An object of another class is an InvalidCastError.
  Ref<Object> Clone(const IExternalizableFactory& factory, const Object& value) const;
  std::string ToString() const;
  // An id as hexadecimal digits, as many as it needs but at least `digits`.
  static std::string IdText(int32_t id, int digits = 1);

  // The id that the type or a base of it declares, or 0.
  static int32_t GetAttributeRoute(const Type& type);

 private:
  friend class ObjectForm;
  static constexpr uint8_t kHooksUnasked = 0x80;

  const CreateFunction create_;
  mutable std::atomic<uint8_t> hooks_ = kHooksUnasked;
};

// How streams look types up. Filled before use and only read afterwards, from any thread.
class ISerializerFactory {
 public:
  virtual ~ISerializerFactory() = default;
  virtual std::vector<const TypeCodec*> AllTypes() const = 0;
  virtual const TypeCodec* GetCodec(int32_t id) const = 0;
  virtual const TypeCodec* GetCodec(const Type& type) const = 0;
  virtual const TypeCodec* GetCodecByName(std::string_view name) const = 0;
};

class IExternalizableFactory : public ISerializerFactory {
 public:
  // What a stream bound to the factory takes over.
  virtual int32_t ArrayLimit() const = 0;
  virtual int32_t BytesLimit() const = 0;
  virtual int32_t NestingLimit() const = 0;
  virtual bool UseVLQ() const = 0;

  virtual int32_t GetTypeID(const Type& type) const = 0;  // 0 for none
  virtual const Type* GetType(int32_t id) const = 0;
  virtual const Type* GetTypeByName(std::string_view name) const = 0;
};

}  // namespace QuarnCore::IO
