/*
 * Fills and searches a registry that ties message types to their codecs. Single functions,
 * self-writing types, whole modules, generated tables and other registries all lead to TryAddType,
 * which logs failures, and on to AddChecked, where the three maps are changed. all_types owns the
 * codecs under their definition names, while types_i2c and types_c2i hold bare pointers to those
 * with an id other than 0. Nothing is ever removed, so these pointers last as long as the
 * registry.
 */
#include "io/registry/message_factory_generator.h"

#include <algorithm>
#include <ranges>

#include "io/codec/object_form.h"
#include "io/io_stream.h"
#include "reflection/access/instance_fields.h"

namespace QuarnCore::IO {

namespace {

void RefuseNullCode(const Type& type, int32_t msgid) {
  if (msgid == IOStream::NULL_MESSAGE_CODE) {
    throw Exception(FormatText("Type [{0}] MessageTypeID [{1}] NULL_MESSAGE_CODE !!!", type.FullName(), msgid));
  }
}

[[noreturn]] void FailInvalidCode(const Type& type, int32_t msgid) {
  throw Exception(FormatText("Type [{0}] MessageTypeID [{1}] INVALID_MESSAGE_CODE !!!", type.FullName(), msgid));
}

int32_t Sign(std::strong_ordering order) {
  return order < 0 ? -1 : order > 0 ? 1 : 0;
}

}  // namespace

MessageFactoryGenerator::MessageFactoryGenerator(std::string_view name)
    : log(Log::LoggerFactory::GetLogger(name)),
      array_limit(IOStream::DEFAULT_ARRAY_LIMIT),
      bytes_limit(IOStream::DEFAULT_BYTES_LIMIT),
      nesting_limit(IOStream::DEFAULT_NESTING_LIMIT) {}

// ---- Lookups ----

const TypeCodec* MessageFactoryGenerator::GetCodec(int32_t id) const {
  return types_i2c.Get(id);
}

// Looks for the exact type by address, then lets a closed generic form fall back on its
// definition's name. If Box<int> was registered with id 7 and is externalizable, Box<long> gets
// that codec too. A type registered with id 0 is not found here, only by name.
const TypeCodec* MessageFactoryGenerator::GetCodec(const Type& type) const {
  if (const TypeCodec* codec = types_c2i.Get(&type)) return codec;
  const std::string_view definition = type.DefinitionName();
  if (definition == type.FullName()) return nullptr;
  const TypeCodec* codec = GetCodecByName(definition);
  // The functions of one closed form can't serve another, but objects that write themselves need none.
  return codec && codec->MessageID != 0 && codec->IsExternalizable ? codec : nullptr;
}

const TypeCodec* MessageFactoryGenerator::GetCodecByName(std::string_view name) const {
  const auto* codec = all_types.Find(name);
  return codec ? codec->get() : nullptr;
}

const Type* MessageFactoryGenerator::GetType(int32_t id) const {
  const TypeCodec* codec = GetCodec(id);
  return codec ? &codec->MessageType : nullptr;
}

const Type* MessageFactoryGenerator::GetTypeByName(std::string_view name) const {
  const TypeCodec* codec = GetCodecByName(name);
  return codec ? &codec->MessageType : nullptr;
}

// A 0 does not tell an unknown type from one that was registered without an id.
int32_t MessageFactoryGenerator::GetTypeID(const Type& type) const {
  const TypeCodec* codec = GetCodec(type);
  return codec ? codec->MessageID : 0;
}

std::vector<const TypeCodec*> MessageFactoryGenerator::AllTypes() const {
  std::vector<const TypeCodec*> codecs;
  codecs.reserve(all_types.Count());
  for (const auto& entry : all_types) codecs.push_back(entry.Value.get());
  return codecs;
}

// ---- Registration ----

bool MessageFactoryGenerator::TryAddType(const std::shared_ptr<const TypeCodec>& codec) {
  try {
    return AddChecked(codec);
  } catch (const std::exception& error) {
    log->Error("Add codec Error : " + codec->MessageType.FullName(), error);
    throw;
  }
}

// Every check that throws comes before the first Add, so a refused type leaves the maps as they
// were. A class without a default constructor only brings a warning and is still registered.
bool MessageFactoryGenerator::AddChecked(const std::shared_ptr<const TypeCodec>& codec) {
  const Type& type = codec->MessageType;
  const std::string& name = type.FullName();
  if (type.IsAbstract()) throw Exception("Can Not Regist Abstract Class: " + name + " ");
  if (type.PassesForBase()) throw Exception("Can Not Regist Class Without Its Own RuntimeType : " + name);
  if (type.IsClass() && !type.CanCreate()) {
    log->Warn("No default null arguments constructor : " + name + "\n    " + std::string(type.Name()) + "();");
  }
  const std::string_view key = type.DefinitionName();
  const int32_t id = codec->MessageID;
  if (id != 0) {
    // The name is tested before the id, so adding a type twice succeeds instead of failing as a
    // duplicate id. A type added as 7 and then as 9 stays under 7, and 9 remains free. A second
    // closed form of a generic class also ends here, which is why types_c2i knows only the first.
    if (all_types.ContainsKey(key)) return true;
    if (const TypeCodec* holder = types_i2c.Get(id)) {
      throw Exception("Duplicate Type : id = 0x" + TypeCodec::IdText(id) + " with \"" + name + "\" - \"" +
                      holder->MessageType.FullName() + "\"");
    }
    all_types.Add(key, codec);
    types_c2i.Add(&type, codec.get());
    types_i2c.Add(id, codec.get());
    dirty_sync = true;
    if (verbose) log->Info("RegistClass : 0x" + TypeCodec::IdText(id, 8) + " : " + name);
    return true;
  }
  // Without an id the codec goes into all_types alone. With the setting off nothing is stored,
  // though the answer is still true.
  if (enable_no_type_id && all_types.TryAdd(key, codec)) dirty_sync = true;
  if (verbose) log->Info("RegistClass : " + name);
  return true;
}

bool MessageFactoryGenerator::RegistClass(int32_t msgid, const Type& type, TypeCodec::ReadFunction do_read,
                                          TypeCodec::WriteFunction do_write, TypeCodec::CloneFunction do_clone,
                                          TypeCodec::CreateFunction create) {
  RefuseNullCode(type, msgid);
  if (msgid == IOStream::INVALID_MESSAGE_CODE) FailInvalidCode(type, msgid);
  return TryAddType(std::make_shared<TypeCodec>(type, msgid, do_read, do_write, do_clone, create));
}

bool MessageFactoryGenerator::RegistExternalizable(const Type& type, int32_t msgid) {
  if (!IsExternalizable(type)) throw Exception("Type [" + type.FullName() + "] Not a IExternalizable !!!");
  if (const auto* attribute = type.FindMark<MessageTypeAttribute>()) {
    if (attribute->MessageTypeID == IOStream::INVALID_MESSAGE_CODE) FailInvalidCode(type, msgid);
    msgid = attribute->MessageTypeID;
  }
  // Checked after a declared id has replaced the argument, so the test covers whichever of the two
  // is used.
  RefuseNullCode(type, msgid);
  return TryAddType(
      std::make_shared<TypeCodec>(type, msgid, &TypeCodec::ReadExternal, &TypeCodec::WriteExternal, nullptr));
}

void MessageFactoryGenerator::RegistExternalizableAssembly(const TypeFilter& filter,
                                                           std::span<const Module* const> modules) {
  for (const Module* module : modules) {
    if (verbose) log->Info("Get Assembly Types : " + module->Name);
    for (auto type_of : module->Types) {
      const Type& type = type_of();
      if (type.IsAbstract() || !IsExternalizable(type) || (filter && !filter(type))) continue;
      try {
        // With 0 the id is left to the class's own mark; a class without one can be found by name
        // only.
        RegistExternalizable(type, 0);
      } catch (const std::exception& error) {
        // Adds the type's name to the message and carries the first exception along. The scan ends
        // here, and types registered before this one stay registered.
        const Exception failure(error.what() + ("@" + type.FullName()), std::current_exception());
        log->Error(failure.Message(), failure);
        throw failure;
      }
    }
  }
}

// Rows with id 0 are dropped at the start. An id that occurs twice in the table is refused before
// anything is registered, while a later failure leaves the rows before it in the registry.
void MessageFactoryGenerator::RegistCodeGenFields(std::string_view codec, std::span<const CodecTable> parts) {
  const std::string prefix = "Regist codec Error : Codec=" + std::string(codec);
  size_t rows = 0;
  for (const CodecTable part : parts) rows += part.size();
  std::vector<const CodecRow*> ordered;
  ordered.reserve(rows);
  for (const CodecRow& row : parts | std::views::join) {
    if (row.id != 0) ordered.push_back(&row);
  }
  // Equal ids must stand side by side for adjacent_find to see them. The sort is stable, so of two
  // rows with one id the later in the table is the one reported.
  std::ranges::stable_sort(ordered, {}, &CodecRow::id);

  auto same = std::ranges::adjacent_find(ordered, {}, &CodecRow::id);
  if (same != ordered.end()) {
    // A type named Game.Hero is reported as codec_ID_Game_Hero.
    std::string field = "codec_ID_" + (*std::next(same))->type().FullName();
    std::ranges::replace(field, '.', '_');
    const DuplicateKeyError failure("An item with the same key has already been added.");
    log->Error(prefix + " Field=" + field, failure);
    throw failure;
  }

  const auto count = static_cast<int32_t>(ordered.size());
  all_types.EnsureCapacity(all_types.Count() + count);
  types_c2i.EnsureCapacity(types_c2i.Count() + count);
  types_i2c.EnsureCapacity(types_i2c.Count() + count);
  for (auto at = ordered.begin(); at != ordered.end(); ++at) {
    const CodecRow* row = *at;
    const Type& type = row->type();
    try {
      // RegistClass also answers true for a known type, so only an unchanged count shows that
      // nothing was added. An earlier row with the same type then means the table has it twice:
      // ids 3 and 5 on one type fail at 5. With no such row the type came from a previous
      // registration, and that is allowed.
      const int32_t known = all_types.Count();
      RegistClass(row->id, type, row->read, row->write, row->clone, row->create);
      // A type may be known from before, but not from this table.
      const auto is_same = [&type](const CodecRow* earlier) { return &earlier->type() == &type; };
      if (all_types.Count() == known && std::any_of(ordered.begin(), at, is_same)) ContainerErrors::DuplicateKey();
    } catch (const std::exception& error) {
      log->Error(prefix + " MessageTypeID=" + std::to_string(row->id) + " MessageType=" + type.FullName(), error);
      throw;
    }
  }
  // Waits until all rows are in, so that a self-writing type with a row of its own gets that row's
  // codec and isn't registered from its mark first.
  for (const CodecRow* row : ordered) RegistFieldTypes(row->type());
}

// Types that write themselves are in no table; those that stand as fields of its types are found here.
void MessageFactoryGenerator::RegistFieldTypes(const Type& type) {
  // Goes one level deep: the fields of a type registered here are not searched in turn.
  for (const FieldInfo& field : Reflection::InstanceFieldsOf(type)) {
    // Asking a container for its type would make its record, which few processes ever need.
    if (field.Slot->container) continue;
    const Type& declared = field.FieldType();
    if (declared.IsAbstract() || !IsExternalizable(declared) || types_c2i.ContainsKey(&declared)) continue;
    if (declared.FindMark<MessageTypeAttribute>()) RegistExternalizable(declared);
  }
}

// The codecs are shared, not copied, so they stay alive if the other registry goes first. An id
// that another type holds here stops the loop, and the types taken over until then remain.
void MessageFactoryGenerator::RegistCodec(const MessageFactoryGenerator& codec) {
  for (const auto& entry : codec.all_types) TryAddType(entry.Value);
}

// ---- Listing ----

int32_t MessageFactoryGenerator::Compare(const Type& x, const Type& y) {
  const auto* a = x.FindMark<MessageTypeAttribute>();
  const auto* b = y.FindMark<MessageTypeAttribute>();
  if (a && b) return Sign(a->MessageTypeID <=> b->MessageTypeID);
  if (a || b) return a ? 1 : -1;
  return Sign(x.FullName() <=> y.FullName());
}

// The registered id decides, not the declared one. Within one registry only codecs with id 0 can
// tie and go on to the comparison of types.
int32_t MessageFactoryGenerator::Compare(const TypeCodec& x, const TypeCodec& y) {
  return x.MessageID != y.MessageID ? Sign(x.MessageID <=> y.MessageID) : Compare(x.MessageType, y.MessageType);
}

std::string MessageFactoryGenerator::ListAll(std::string_view prefix) const {
  auto codecs = AllTypes();
  // The codecs come from a hash map, so the listing's order rests on this sort. Those with id 0
  // stand after negative ids and before positive ones.
  std::ranges::stable_sort(codecs, [](const TypeCodec* x, const TypeCodec* y) { return Compare(*x, *y) < 0; });
  std::string text;
  for (const TypeCodec* codec : codecs) {
    text.append(prefix).append("0x").append(TypeCodec::IdText(codec->MessageID, 8)).append(" - ");
    text.append(codec->MessageType.FullName()).append("\n");
  }
  return text;
}

}  // namespace QuarnCore::IO
