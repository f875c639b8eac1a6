#pragma once

#include <functional>
#include <memory>
#include <span>

#include "core/collections/hash_map.h"
#include "core/log/logger.h"
#include "io/registry/type_codec.h"

namespace QuarnCore::IO {

// One type of a generated codec table. Functions may be absent.
struct CodecRow {
  int32_t id;
  const Type& (*type)();
  TypeCodec::ReadFunction read;
  TypeCodec::WriteFunction write;
  TypeCodec::CloneFunction clone;
  TypeCodec::CreateFunction create;
};
using CodecTable = std::span<const CodecRow>;

// The registry of one family of formats: type ids, codecs, and the settings of every stream bound to it. Its owner
// fills it before any stream uses it; afterwards it is only read, from any thread.
class MessageFactoryGenerator : public IExternalizableFactory {
 public:
  // `name` is the logger's.
  explicit MessageFactoryGenerator(std::string_view name = "MessageFactoryGenerator");

  int32_t ArrayLimit() const override { return array_limit; }
  int32_t BytesLimit() const override { return bytes_limit; }
  int32_t NestingLimit() const override { return nesting_limit; }
  bool UseVLQ() const override { return use_vlq; }
  bool EnableNoTypeID() const { return enable_no_type_id; }
  bool Verbose() const { return verbose; }
  void SetArrayLimit(int32_t value) { array_limit = value; }
  void SetBytesLimit(int32_t value) { bytes_limit = value; }
  void SetNestingLimit(int32_t value) { nesting_limit = value; }
  void SetUseVLQ(bool value) { use_vlq = value; }
  // Whether types without an id are found by name.
  void SetEnableNoTypeID(bool value) { enable_no_type_id = value; }
  // Whether registrations are logged.
  void SetVerbose(bool value) { verbose = value; }

  // Lookups give null, or 0, for what is not registered. A generic class is registered once for all its closed forms.
  const TypeCodec* GetCodec(int32_t id) const override;
  const TypeCodec* GetCodec(const Type& type) const override;
  const TypeCodec* GetCodecByName(std::string_view name) const override;
  const Type* GetType(int32_t id) const override;
  const Type* GetTypeByName(std::string_view name) const override;
  int32_t GetTypeID(const Type& type) const override;
  std::vector<const TypeCodec*> AllTypes() const override;
  std::vector<const TypeCodec*> ListAllCodec() const { return AllTypes(); }

  // Registrations answer true also for a type that is known already: it keeps its first codec.
  // Without `do_clone` a copy is a write and a read.
  bool RegistClass(int32_t msgid, const Type& type, TypeCodec::ReadFunction do_read, TypeCodec::WriteFunction do_write,
                   TypeCodec::CloneFunction do_clone = nullptr, TypeCodec::CreateFunction create = nullptr);
  // The same with functions of T itself: RegistClass<Hero, &ReadHero, &WriteHero>(7).
  template <class T, void (*do_read)(IInputStream&, T&), void (*do_write)(IOutputStream&, const T&)>
  bool RegistClass(int32_t msgid) {
    return RegistClass(
        msgid, TypeOf<T>(), [](IInputStream& input, Object& value) { do_read(input, static_cast<T&>(value)); },
        [](IOutputStream& output, const Object& value) { do_write(output, static_cast<const T&>(value)); });
  }
  // A type that writes and reads itself. The id its class declares replaces `msgid`; 0 registers it without one.
  bool RegistExternalizable(const Type& type, int32_t msgid = 0);
  bool RegistExternalizable(int32_t msgid, const Type& type) { return RegistExternalizable(type, msgid); }
  // Every concrete externalizable type of the modules that the filter, if any, lets pass.
  using TypeFilter = std::function<bool(const Type&)>;
  void RegistExternalizableAssembly(const TypeFilter& filter, std::span<const Module* const> modules);
  void RegistExternalizableAssembly(std::span<const Module* const> modules) {
    RegistExternalizableAssembly(nullptr, modules);
  }
  // A generated table, whole or in parts, in ascending id order whatever order it has.
  void RegistCodeGenFields(std::string_view codec, std::span<const CodecTable> parts);
  void RegistCodeGenFields(std::string_view codec, CodecTable rows) { RegistCodeGenFields(codec, std::span(&rows, 1)); }
  // All types of another registry.
  void RegistCodec(const MessageFactoryGenerator& codec);

  static int32_t Compare(const Type& x, const Type& y);
  static int32_t Compare(const TypeCodec& x, const TypeCodec& y);
  // One line for each type: prefix, id and full name.
  std::string ListAll(std::string_view prefix) const;
  void SyncAll() { dirty_sync = false; }

 protected:
  const Ref<Log::Logger> log;

 private:
  bool TryAddType(const std::shared_ptr<const TypeCodec>& codec);
  bool AddChecked(const std::shared_ptr<const TypeCodec>& codec);
  void RegistFieldTypes(const Type& type);

  HashMap<const Type*, const TypeCodec*> types_c2i;
  HashMap<int32_t, const TypeCodec*> types_i2c;
  // The names are those of the types' records; generic classes stand under their definition's.
  HashMap<std::string_view, std::shared_ptr<const TypeCodec>> all_types;
  int32_t array_limit;
  int32_t bytes_limit;
  int32_t nesting_limit;
  bool dirty_sync = true;
  bool enable_no_type_id = true;
  bool use_vlq = false;
  bool verbose = false;
};

}  // namespace QuarnCore::IO
