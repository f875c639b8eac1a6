#pragma once

#include <bit>
#include <concepts>
#include <cstring>
#include <functional>
#include <type_traits>
#include <typeinfo>
#include <utility>

#include "core/time/date_time.h"
#include "io/codec/object_form.h"
#include "io/data_type.h"
#include "io/io_stream.h"
#include "io/registry/type_codec.h"
#include "io/text_ref.h"

namespace QuarnCore::IO {

struct BinaryMessage;

static_assert(std::endian::native == std::endian::little, "values are stored as they lie in memory");

// A structure whose plain memory image is its stored form.
template <class T>
concept PlainStruct = std::is_trivially_copyable_v<T> && !std::is_pointer_v<T>;

// A value that writes its own body but is no object of its own, such as an element of an array of structures.
template <class T>
concept ExternalizableValue = !std::derived_from<T, Object> && requires(const T& value, IOutputStream& output) {
  value.WriteExternal(output);
};

// The typed writer. Numbers are little-endian and go straight into the byte stream's buffer where it has one.
//
// Collections take the writer of one element: an operation of the stream (`&IOutputStream::PutS32`), or a function of
// the element.
//
// Whatever finds no room in that buffer goes through the virtual `Write` operations. A writer of another encoding
// replaces those and stands on a stream without a buffer; objects, collections and tagged values then work as they are.
class IOutputStream : public IOStream {
 public:
  // A number of any width.
  template <class T, bool kVarying = false>
  [[gnu::always_inline]] void PutFixed(T value) {
    Stream* stream = _stream;
    uint8_t* room = stream->PeekRoom(sizeof(T));
    if (!room) [[unlikely]]
      return PutThrough<T, kVarying>(value);
    std::memcpy(room, &value, sizeof(T));
    // For all the compiler knows, bytes may land anywhere. Storing these behind them keeps both in registers for the
    // next number.
    stream->Pass(room + sizeof(T));
    _stream = stream;
  }
  void PutBool(bool value) { PutFixed(value); }
  void PutU8(uint8_t value) { PutFixed(value); }
  void PutS8(int8_t value) { PutFixed(value); }
  void PutU16(uint16_t value) { PutFixed(value); }
  void PutS16(int16_t value) { PutFixed(value); }
  void PutU32(uint32_t value) { PutFixed(value); }
  [[gnu::always_inline]] void PutS32(int32_t value) { PutFixed(value); }
  void PutU64(uint64_t value) { PutFixed(value); }
  void PutS64(int64_t value) { PutFixed(value); }
  void PutF32(float value) { PutFixed(value); }
  void PutF64(double value) { PutFixed(value); }
  void PutUnicode(char16_t value) { PutFixed(value); }

  // Groups of 7 bits when USE_VLQ is on, else the fixed width. Signed values are no zigzag: v is 2v, -v is 2v + 1.
  void PutVS32(int32_t value) { PutVarying(value); }
  void PutVU32(uint32_t value) { PutVarying(value); }
  void PutVS64(int64_t value) { PutVarying(value); }
  void PutVU64(uint64_t value) { PutVarying(value); }

  // At most 32766 UTF-16 units, which is one less than can be read.
  void PutUTF(TextRef text);
  static bool CanPutUTF(TextRef text);
  void PutBytes(const Ref<ByteArray>& bytes);
  void PutBytes(const ByteSegment& bytes) { WriteBlock(bytes); }
  void PutRawData(std::span<const uint8_t> bytes) { WriteRaw(bytes); }
  void PutRawData(const Ref<ByteArray>& buff, int32_t offset, int32_t count);
  template <PlainStruct T>
  void PutStruct(const T& value) {
    WriteImage(&value, sizeof(T), typeid(T).name());
  }

  void PutDateTime(DateTime time) { _stream->PeekRoom(1) ? PutVS64(time.ToBinary()) : WriteDateTime(time); }
  // Whole milliseconds, truncated toward zero.
  void PutTimeSpan(TimeSpan time) { PutVU64(static_cast<uint64_t>(time.Ticks() / TimeSpan::TicksPerMillisecond)); }
  // A value outside the width is an OverflowError.
  template <class E>
  void PutEnum8(E value) {
    PutU8(ToWidth<uint8_t>(value));
  }
  template <class E>
  void PutEnum32(E value) {
    PutS32(ToWidth<int32_t>(value));
  }
  // The low bits of a value of any enumeration.
  void PutEnum8(const Any& value) { PutU8(static_cast<uint8_t>(value.Bits())); }
  void PutEnum32(const Any& value) { PutU32(static_cast<uint32_t>(value.Bits())); }

  // ---- Objects: a head that names the type, then the body ----

  void PutObj(const Object* value);
  void PutObj(const Any& value);
  template <class T>
  void PutObj(const Ref<T>& value) {
    PutObj(AsObject(value.get()));
  }
  template <class T>
  void PutObjAs(const Ref<T>& value) {
    PutObj(value);
  }
  template <class T>
  void PutExt(const Ref<T>& value) {
    PutObj(value);
  }

  // PutObj for each of them. Neighbours of one class share the search for their codec and are counted together, or not
  // at all when one of them fails.
  template <class T>
  void PutObjs(const Ref<T>* item, const Ref<T>* end) {
    while (item != end) {
      const Object* value = AsObject(item->get());
      const Type* type = value ? &value->RuntimeType() : nullptr;
      const TypeCodec* codec = type ? FindCodec(*type) : nullptr;
      if (!codec || !codec->WriteBehindHead || !ObjectForm::HasNoHooks(*codec)) [[unlikely]] {
        PutObj(value);
        ++item;
        continue;
      }
      const std::type_info* kind = &typeid(*value);
      const Ref<T>* first = item;
      HeadedScope bodies(*this, *type);
      do {
        PutS32(codec->MessageID);
        codec->WriteBehindHead(*this, *value);
      } while (++item != end && (value = AsObject(item->get())) && &typeid(*value) == kind);
      bodies.Done(item - first);
    }
  }

  // The body alone.
  void EncodeExternalizable(const IExternalizable& value);
  template <ExternalizableValue T>
  void EncodeExternalizable(const T& value) {
    BodyScope body(*this, TypeOf<T>());
    value.WriteExternal(*this);
    body.Done();
  }
  void EncodeSerializable(const TypeCodec& codec, const Object& value);
  // The message's bytes as they are.
  void EncodeBinaryMessage(const BinaryMessage& value);
  // The object as XML text.
  void PutXmlObject(const Any& value);

  // A presence flag, then the value when there is one.
  template <class F>
  void PutFlag(bool flag, const F& func) {
    PutBool(flag);
    if (flag) func(*this);
  }
  template <class T, class F>
  void TryPutObj(const Ref<T>& value, const F& write) {
    PutFlag(value != nullptr, [&](IOutputStream& output) { write(output, value); });
  }
  template <class T, class F>
  void Encode(const Ref<T>& value, const F& encode) {
    PutFlag(value != nullptr, [&](IOutputStream& output) { encode(value, output); });
  }
  template <class T, class F>
  void TryPutNullable(const std::optional<T>& value, const F& write) {
    PutFlag(value.has_value(), [&](IOutputStream& output) { write(output, *value); });
  }
  template <PlainStruct T>
  void TryPutStruct(const std::optional<T>& value) {
    PutFlag(value.has_value(), [&](IOutputStream& output) { output.PutStruct(*value); });
  }

  // ---- Collections: a count (-1 for none), then the elements ----

  template <class L, class F>
  void PutList(const Ref<L>& list, const F& action) {
    if (!PutCount(list ? list->Count() : -1)) return;
    for (const auto& item : *list) PutItem(action, item);
  }
  template <class A, class F>
  void PutArray(const Ref<A>& array, const F& action) {
    PutList(array, action);
  }
  template <class M, class K, class V>
  void PutMap(const Ref<M>& map, const K& k_action, const V& v_action) {
    if (!PutCount(map ? map->Count() : -1)) return;
    for (const auto& entry : *map) {
      PutItem(k_action, entry.Key);
      PutItem(v_action, entry.Value);
    }
  }
  template <class L>
  void PutUTFList(const Ref<L>& list) {
    PutList(list, &IOutputStream::PutUTF);
  }
  template <class A>
  void PutUTFArray(const Ref<A>& array) {
    PutList(array, &IOutputStream::PutUTF);
  }
  // Objects with their heads.
  template <class L>
  void PutListAny(const Ref<L>& list) {
    PutList(list, [&](const auto& item) { PutObj(item); });
  }
  template <class A>
  void PutArrayAny(const Ref<A>& array) {
    PutListAny(array);
  }
  // Bodies alone; no element may be none. The reader makes elements of the declared type.
  template <class L>
  void PutExtListNoHead(const Ref<L>& list) {
    if (!PutCount(list ? list->Count() : -1)) return;
    using T = typename L::value_type;
    if constexpr (ExternalizableValue<T>) {
      BodyScope bodies(*this, TypeOf<T>());
      for (const T& item : *list) item.WriteExternal(*this);
      bodies.Done(list->Count());
    } else {
      for (const T& item : *list) {
        if (!item) FailAtNone();
        EncodeExternalizable(*item);
      }
    }
  }
  template <class A>
  void PutExtArrayNoHead(const Ref<A>& array) {
    PutExtListNoHead(array);
  }
  template <class A>
  void PutStructArrayNoHead(const Ref<A>& array) {
    PutExtListNoHead(array);
  }
  template <class L>
  void PutStructListNoHead(const Ref<L>& list) {
    PutExtListNoHead(list);
  }
  // Plain structures, each with its size.
  template <class L>
  void PutStructList(const Ref<L>& list) {
    PutList(list, [&](const auto& item) { PutStruct(item); });
  }
  template <class A>
  void PutStructArray(const Ref<A>& array) {
    PutStructList(array);
  }
  // Objects behind a presence flag each.
  template <class L, class F>
  void EncodeList(const Ref<L>& list, const F& encode) {
    PutList(list, [&](const auto& item) { Encode(item, encode); });
  }

  // ---- Values that name their own type ----

  // Returns the tag that was written.
  DataType PutData(const Any& value);
  // `type` is the declared type, which tells the form of a value that is none.
  DataType PutData(const Type& type, const Any& value);
  // The public fields that are not none, each behind its name, then ".".
  void PutNamedFields(const Type& type, const void* owner);
  template <class L>
  void PutDataList(const Ref<L>& list) {
    PutList(list, [this](const auto& item) { PutData(Any(item)); });
  }
  template <class A>
  void PutDataArray(const Ref<A>& array) {
    PutDataList(array);
  }
  template <class M>
  void PutDataMap(const Ref<M>& map) {
    auto put = [this](const auto& item) { PutData(Any(item)); };
    PutMap(map, put, put);
  }

  // The count in front of a collection, -1 for none. True when elements follow.
  bool PutCount(int32_t count) {
    if (count > ARRAY_LIMIT) FailAtCount(count);
    PutVS32(count);
    return count > 0;
  }
  // Numbers of one width, as they lie in memory.
  template <class T>
  void PutFixedRun(const T* first, size_t count) {
    const size_t size = count * sizeof(T);
    if (uint8_t* room = _stream->TryRoom(size)) {
      std::memcpy(room, first, size);
    } else {
      WriteNumbers(NumberKindOf<T>(), first, size);
    }
  }

 protected:
  IOutputStream(Stream* stream, const IExternalizableFactory* factory) : IOStream(stream, factory, true) {}

  // `size` bytes of values of one kind, as they lie in memory.
  virtual void WriteNumbers(DataType kind, const void* first, size_t size);
  virtual void WriteVarying(DataType kind, const void* value, size_t size);
  virtual void WriteText(TextRef text);
  virtual void WriteDateTime(DateTime time) { PutVS64(time.ToBinary()); }
  virtual void WriteBlock(const ByteSegment& bytes);
  virtual void WriteRaw(std::span<const uint8_t> bytes) { _stream->Write(bytes); }
  virtual void WriteImage(const void* image, size_t size, const char* type);

 private:
  static constexpr size_t kMostGroups = 10;

  // Apart, so that the usual way needs no place for the value in memory.
  template <class T, bool kVarying>
  [[gnu::cold, gnu::noinline]] void PutThrough(T value) {
    kVarying ? WriteVarying(NumberKindOf<T>(), &value, sizeof(T)) : WriteNumbers(NumberKindOf<T>(), &value, sizeof(T));
  }

  static uint64_t SignedToGroups(int64_t value) {
    const auto bits = static_cast<uint64_t>(value);
    return value < 0 ? 1 - 2 * bits : 2 * bits;
  }
  static uint8_t* StoreGroups(uint8_t* room, uint64_t value) {
    for (; value >= 0x80; value >>= 7) *room++ = static_cast<uint8_t>(value | 0x80);
    *room++ = static_cast<uint8_t>(value);
    return room;
  }
  template <class T>
  void PutVarying(T value) {
    if (!USE_VLQ) return PutFixed<T, true>(value);
    uint8_t* room = _stream->PeekRoom(kMostGroups);
    if (!room) return PutThrough<T, true>(value);
    if constexpr (std::is_signed_v<T>) {
      _stream->Pass(StoreGroups(room, SignedToGroups(value)));
    } else {
      _stream->Pass(StoreGroups(room, value));
    }
  }
  void EncodeBody(const Type& type, const TypeCodec* codec, TypeCodec::WriteFunction write, const Object& value);

  template <class W, class E>
  static W ToWidth(E value) {
    const auto number = static_cast<std::underlying_type_t<E>>(value);
    if (!std::in_range<W>(number)) FailAtWidth();
    return static_cast<W>(number);
  }
  [[noreturn]] static void FailAtWidth();

  template <class F, class T>
  void PutItem(const F& action, const T& item) {
    if constexpr (std::is_member_function_pointer_v<F>) {
      (this->*action)(item);
    } else if constexpr (std::is_invocable_v<const F&, IOutputStream&, const T&>) {
      action(*this, item);
    } else {
      action(item);
    }
  }
  [[noreturn]] static void FailAtNone();

  template <class T>
  static const Object* AsObject(const T* value) {
    if constexpr (std::derived_from<T, Object>) {
      return value;
    } else {
      return dynamic_cast<const Object*>(value);
    }
  }

  void PutEnumData(const Any& value);
  void PutArrayData(const Any& value);
  void PutListData(const Any& value);
  void PutMapData(const Any& value);
  void PutFieldsData(const Any& value);
};

}  // namespace QuarnCore::IO
