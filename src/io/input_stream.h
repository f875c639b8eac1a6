#pragma once

#include <algorithm>
#include <concepts>
#include <cstring>
#include <type_traits>
#include <utility>

#include "core/collections/array.h"
#include "core/collections/array_list.h"
#include "core/collections/hash_map.h"
#include "core/time/date_time.h"
#include "io/data_type.h"
#include "io/io_stream.h"
#include "io/output_stream.h"
#include "io/registry/type_codec.h"

namespace QuarnCore::IO {

// The typed reader, the twin of IOutputStream. Every read past the end fails with EOFException "EOF of stream".
//
// The bytes may come from anywhere: counts and lengths are checked before room is made for them, objects nest only so
// deep, and a head creates only a registered type, or one described as data, that fits the place it is read for.
//
// Collections take the reader of one element: an operation of the stream (`&IInputStream::GetS32`) or a function.
// A reader of another encoding replaces the virtual `Read` operations, as a writer does its own.
class IInputStream : public IOStream {
 public:
  // A number of any width.
  template <class T, DataType kKind = NumberKindOf<T>(), bool kVarying = false>
  [[gnu::always_inline]] T GetFixed() {
    const uint8_t* taken = _stream->TryTake(sizeof(T));
    if (!taken) [[unlikely]]
      return GetThrough<T, kKind, kVarying>();
    T value;
    std::memcpy(&value, taken, sizeof(T));
    return value;
  }
  bool GetBool() { return GetFixed<uint8_t, DataType::BOOL>() != 0; }
  uint8_t GetU8() { return GetFixed<uint8_t>(); }
  int8_t GetS8() { return GetFixed<int8_t>(); }
  uint16_t GetU16() { return GetFixed<uint16_t>(); }
  int16_t GetS16() { return GetFixed<int16_t>(); }
  uint32_t GetU32() { return GetFixed<uint32_t>(); }
  int32_t GetS32() { return GetFixed<int32_t>(); }
  uint64_t GetU64() { return GetFixed<uint64_t>(); }
  int64_t GetS64() { return GetFixed<int64_t>(); }
  float GetF32() { return GetFixed<float>(); }
  double GetF64() { return GetFixed<double>(); }
  char16_t GetUnicode() { return GetFixed<char16_t>(); }

  int32_t GetVS32() { return GetVarying<int32_t>(); }
  uint32_t GetVU32() { return GetVarying<uint32_t>(); }
  int64_t GetVS64() { return GetVarying<int64_t>(); }
  uint64_t GetVU64() { return GetVarying<uint64_t>(); }

  Text GetUTF() {
    Text text;
    ReadUTF(text);
    return text;
  }
  // The same in the room that the text has. None gives false and leaves a plain string as it is.
  void ReadUTF(Text& text);
  bool ReadUTF(std::string& text);
  Ref<ByteArray> GetBytes() { return ReadBlock(); }
  void GetRawData(std::span<uint8_t> bytes) { ReadRaw(bytes); }
  void GetRawData(const Ref<ByteArray>& buff, int32_t offset, int32_t count);
  // The next `count` bytes unfolded, which are gzip data. All that lies in one outermost object may unfold to no more
  // than the limit of a block, or a few small messages could fill the memory.
  Ref<ByteArray> GetUnfolded(int32_t count);
  template <PlainStruct T>
  T GetStruct() {
    T value{};
    ReadImage(&value, sizeof(T));
    return value;
  }

  DateTime GetDateTime() { return _stream->Peek(1) ? DateTime::FromBinary(GetVS64()) : ReadDateTime(); }
  // A span that can't be held is an OverflowError.
  TimeSpan GetTimeSpan();
  // A value outside the enumeration's own width is an OverflowError.
  template <class E>
  E GetEnum8() {
    return ToEnum<E>(GetU8());
  }
  template <class E>
  E GetEnum32() {
    return ToEnum<E>(GetS32());
  }

  // ---- Objects: a head that names the type, then the body ----

  // An object that is no T is an InvalidCastError; none gives null.
  template <class T>
  Ref<T> GetObj() {
    return CastTo<T>(ReadObject(&TypeOf<T>(), nullptr));
  }
  template <class T>
  Ref<T> GetObjAs() {
    return GetObj<T>();
  }
  Ref<Object> GetObjAny() { return ReadObject(nullptr, nullptr); }
  // Fills and returns `ret` when it is of the stored type.
  template <class T>
  Ref<T> GetExt(const Ref<T>& ret = nullptr) {
    return CastTo<T>(ReadObject(&TypeOf<T>(), AsObject(ret)));
  }
  Ref<IExternalizable> GetExtAny();
  // GetObj `count` times, each added to the list. Neighbours of one type share the search for their codec.
  template <class T>
  void GetObjs(int32_t count, ArrayList<Ref<T>>& list) {
    while (count > 0) {
      const TypeCodec* codec = PeekPlainCodec(TypeOf<T>());
      if (!codec) [[unlikely]] {
        list.Add(GetObj<T>());
        --count;
        continue;
      }
      HeadedScope bodies(*this, codec->MessageType);
      do {
        _stream->TryTake(kHeadSize);
        last_name_ = &codec->MessageType.FullName();
        Ref<Object> value = codec->CreateToFill();
        codec->ReadBehindHead(*this, *value);
        bodies.Done();
        list.Add(CastTo<T>(std::move(value)));
      } while (--count > 0 && PeekHead() == codec->MessageID);
    }
  }

  // The body alone, into the given object.
  void DecodeExternalizable(IExternalizable& value);
  template <class T>
  requires(!std::derived_from<T, Object>) void DecodeExternalizable(T& value) {
    BodyScope body(*this, TypeOf<T>());
    value.ReadExternal(*this);
    body.Done();
  }
  void DecodeSerializable(const TypeCodec& codec, Object& value);
  // A copy of `count` bytes at `offset` of the whole memory buffer below. The position stays.
  BinaryMessage DecodeBinaryMessage(int32_t route, int32_t offset, int32_t count);
  template <class T>
  Ref<T> GetXmlObject() {
    return GetXmlObject(TypeOf<T>()).template As<Ref<T>>();
  }
  Any GetXmlObject(const Type& type);

  // The full name of the type that was read last.
  const std::string& LastResolvedHead() const { return last_name_ ? *last_name_ : last_unknown_; }

  // A presence flag, then the value when there is one.
  template <class F>
  bool GetFlag(const F& func) {
    const bool flag = GetBool();
    if (flag) func(*this);
    return flag;
  }
  // `read` fills a new T, or gives the value itself.
  template <class T, class F>
  Ref<T> TryGetObj(const F& read) {
    if (!GetBool()) return nullptr;
    if constexpr (std::is_invocable_v<const F&, IInputStream&>) {
      return read(*this);
    } else {
      auto value = New<T>();
      read(*this, value);
      return value;
    }
  }
  template <class T, class F>
  Ref<T> Decode(const F& decode) {
    return GetBool() ? Decoded(New<T>(), decode) : nullptr;
  }
  template <class T, class F>
  Ref<T> Decode(const Ref<T>& value, const F& decode) {
    return GetBool() ? Decoded(value, decode) : nullptr;
  }
  template <class T, class F>
  std::optional<T> TryGetNullable(const F& read) {
    return GetBool() ? std::optional<T>(read(*this)) : std::nullopt;
  }
  template <PlainStruct T>
  std::optional<T> TryGetStruct() {
    return GetBool() ? std::optional<T>(GetStruct<T>()) : std::nullopt;
  }

  // ---- Collections ----
  // The forms with a container add to it and give the count, -1 for none.

  template <class T, class F, class L>
  int32_t GetList(const F& action, L& src) {
    const int32_t count = GetCount();
    AddItems<T>(count, action, src);
    return count;
  }
  template <class T, class F>
  Ref<ArrayList<T>> GetList(const F& action) {
    return GetGenericList<ArrayList<T>, T>(action);
  }
  template <class L, class T, class F>
  Ref<L> GetGenericList(const F& action) {
    auto list = New<L>();
    return GetList<T>(action, *list) < 0 ? nullptr : list;
  }
  template <class T, class F>
  Ref<Array<T>> GetArray(const F& action) {
    const int32_t count = GetCount();
    return count < 0 ? nullptr : NewArray<T>(count, action);
  }
  template <class K, class V, class FK, class FV, class M>
  int32_t GetMap(const FK& k_action, const FV& v_action, M& src) {
    const int32_t count = GetCount();
    if (count > 0) src.EnsureCapacity(src.Count() + Room(count));
    for (int32_t i = 0; i < count; ++i) {
      K key = GetItem<K>(k_action);
      src.Put(std::move(key), GetItem<V>(v_action));
    }
    return count;
  }
  template <class K, class V, class FK, class FV>
  Ref<HashMap<K, V>> GetMap(const FK& k_action, const FV& v_action) {
    return GetGenericMap<HashMap<K, V>, K, V>(k_action, v_action);
  }
  template <class M, class K, class V, class FK, class FV>
  Ref<M> GetGenericMap(const FK& k_action, const FV& v_action) {
    auto map = New<M>();
    return GetMap<K, V>(k_action, v_action, *map) < 0 ? nullptr : map;
  }

  Ref<ArrayList<Text>> GetUTFList() { return GetList<Text>(&IInputStream::GetUTF); }
  template <class L>
  int32_t GetUTFList(L& src) {
    return GetList<Text>(&IInputStream::GetUTF, src);
  }
  Ref<Array<Text>> GetUTFArray() { return GetArray<Text>(&IInputStream::GetUTF); }
  template <class L>
  Ref<L> GetGenericUTFList() {
    return GetGenericList<L, Text>(&IInputStream::GetUTF);
  }
  // Objects with their heads.
  template <class T>
  Ref<ArrayList<Ref<T>>> GetListAny() {
    return GetList<Ref<T>>(&IInputStream::GetExtOf<T>);
  }
  template <class T, class L>
  int32_t GetListAny(L& src) {
    return GetList<Ref<T>>(&IInputStream::GetExtOf<T>, src);
  }
  template <class L, class T>
  Ref<L> GetGenericListAny() {
    return GetGenericList<L, Ref<T>>(&IInputStream::GetExtOf<T>);
  }
  // Bodies alone, each read into a new T.
  template <class T>
  Ref<ArrayList<Ref<T>>> GetExtListNoHead() {
    return GetList<Ref<T>>(&IInputStream::GetNewBody<T>);
  }
  template <class T, class L>
  int32_t GetExtListNoHead(L& src) {
    return GetList<Ref<T>>(&IInputStream::GetNewBody<T>, src);
  }
  template <class L, class T>
  Ref<L> GetGenericExtListNoHead() {
    return GetGenericList<L, Ref<T>>(&IInputStream::GetNewBody<T>);
  }
  template <class T>
  Ref<Array<Ref<T>>> GetExtArrayNoHead() {
    return GetArray<Ref<T>>(&IInputStream::GetNewBody<T>);
  }
  template <class T>
  Ref<Array<T>> GetStructArrayNoHead() {
    return GetValueBodies<T>([&](int32_t count, const auto& read) { return NewArray<T>(count, read); });
  }
  template <class T>
  Ref<ArrayList<T>> GetStructListNoHead() {
    return GetValueBodies<T>([this](int32_t count, const auto& read) {
      auto list = New<ArrayList<T>>();
      AddItems<T>(count, read, *list);
      return list;
    });
  }
  // Plain structures, each with its size.
  template <class T>
  Ref<ArrayList<T>> GetStructList() {
    return GetList<T>(&IInputStream::GetStruct<T>);
  }
  template <class T>
  Ref<Array<T>> GetStructArray() {
    return GetArray<T>(&IInputStream::GetStruct<T>);
  }
  // Objects behind a presence flag each. `create` is called for every element, also for one that is none.
  template <class T, class F>
  Ref<ArrayList<Ref<T>>> DecodeList(const F& decode) {
    return GetList<Ref<T>>([&] { return Decode<T>(decode); });
  }
  template <class T, class C, class F>
  Ref<ArrayList<Ref<T>>> DecodeList(const C& create, const F& decode) {
    return GetList<Ref<T>>([&] {
      Ref<T> value = create();
      return Decode<T>(value, decode);
    });
  }

  // ---- Values that name their own type ----

  // `type` receives the tag. `expect` is the type of the place the value is read for, if there is one.
  Any GetData(const Type* expect, DataType& type);
  Any GetData(DataType& type) { return GetData(nullptr, type); }
  Any GetData() {
    DataType type;
    return GetData(nullptr, type);
  }
  // A value of another kind is an InvalidCastError.
  template <class T>
  T GetData() {
    DataType type;
    return GetData(&TypeOf<T>(), type).template As<T>();
  }
  // Sets the public fields that are named, up to ".". An unknown name, or a value that is none, is an error.
  void GetNamedFields(const Type& type, void* owner);
  template <class T>
  Ref<ArrayList<T>> GetDataList() {
    return GetList<T>(&IInputStream::GetDataOf<T>);
  }
  template <class T, class L>
  int32_t GetDataList(L& src) {
    return GetList<T>(&IInputStream::GetDataOf<T>, src);
  }
  template <class T>
  Ref<Array<T>> GetDataArray() {
    return GetArray<T>(&IInputStream::GetDataOf<T>);
  }
  template <class K, class V>
  Ref<HashMap<K, V>> GetDataMap() {
    return GetMap<K, V>(&IInputStream::GetDataOf<K>, &IInputStream::GetDataOf<V>);
  }
  template <class K, class V, class M>
  int32_t GetDataMap(M& src) {
    return GetMap<K, V>(&IInputStream::GetDataOf<K>, &IInputStream::GetDataOf<V>, src);
  }

  // Fails when no `count` values of so many bytes each can follow. For those who make room ahead.
  void Demand(int64_t count, int32_t bytes_each = 1) const {
    const bool is_near = count <= INT32_MAX && _stream->Peek(static_cast<size_t>(count * bytes_each));
    if (!is_near && count > MostBytesLeft() / bytes_each) IOUtil::FailAtEnd();
  }
  // The count in front of a collection whose elements take at least `least` bytes each; -1 for none.
  int32_t GetCount(int32_t least = 0);
  // For how many of `count` elements to make room ahead. Each byte of the input pays for one element, once, so that
  // collections inside one another can't each claim room for all that is left.
  int32_t Room(int32_t count) { return count <= kFreeRoom ? count : ClaimRoom(count); }

 protected:
  IInputStream(Stream* stream, const IExternalizableFactory* factory) : IOStream(stream, factory, false) {}

  // One value of `size` bytes, as it lies in memory.
  virtual void ReadNumber(DataType kind, void* value, size_t size);
  virtual void ReadVarying(DataType kind, void* value, size_t size);
  // False for none, which leaves `text` as it is.
  virtual bool ReadText(std::string& text);
  virtual DateTime ReadDateTime() { return DateTime::FromBinary(GetVS64()); }
  virtual Ref<ByteArray> ReadBlock();
  virtual void ReadRaw(std::span<uint8_t> bytes);
  virtual void ReadImage(void* image, size_t size);
  // No more bytes of values than this can follow. Where nobody knows, it is the limit of a block.
  virtual int64_t MostBytesLeft() const { return MostBytesIn(*_stream); }
  int64_t MostBytesIn(const Stream& stream) const { return stream.HasLength() ? stream.BytesLeft() : BYTES_LIMIT; }

 private:
  void ReadThrough(void* data, size_t size);
  // Apart, so that the usual way needs no place for the value in memory.
  template <class T, DataType kKind, bool kVarying>
  [[gnu::cold, gnu::noinline]] T GetThrough() {
    T value;
    kVarying ? ReadVarying(kKind, &value, sizeof(T)) : ReadNumber(kKind, &value, sizeof(T));
    return value;
  }
  // The next text in the place that `make` gives, if it is there, short and plain, and lies in the window.
  template <class Make>
  bool TryShortText(const Make& make);
  void ReadOtherText(Text& text);

  static int64_t GroupsToSigned(uint64_t groups) {
    const auto half = static_cast<int64_t>(groups >> 1);
    if ((groups & 1) == 0) return half;
    return half == 0 ? INT64_MIN : -half;  // the smallest number has no image but the 1 that nothing else has
  }
  template <class T>
  T GetVarying() {
    if (!USE_VLQ) return GetFixed<T, NumberKindOf<T>(), true>();
    const uint8_t* first = _stream->TryTake(1);
    if (!first) return GetThrough<T, NumberKindOf<T>(), true>();
    const uint64_t groups = *first < 0x80 ? *first : GetLongGroups(*first);
    return std::is_signed_v<T> ? static_cast<T>(GroupsToSigned(groups)) : static_cast<T>(groups);
  }
  uint64_t GetLongGroups(uint8_t first);

  template <class E>
  static E ToEnum(int32_t number) {
    using U = std::underlying_type_t<E>;
    if (!std::in_range<U>(number)) FailAtWidth();
    return static_cast<E>(static_cast<U>(number));
  }
  [[noreturn]] static void FailAtWidth();

  static constexpr int32_t kFreeRoom = 16;
  int32_t ClaimRoom(int32_t count);

  template <class T, class F>
  T GetItem(const F& action) {
    if constexpr (std::is_member_function_pointer_v<F>) {
      return (this->*action)();
    } else if constexpr (std::is_invocable_v<const F&, IInputStream&>) {
      return action(*this);
    } else {
      return action();
    }
  }
  template <class T, class F, class L>
  void AddItems(int32_t count, const F& action, L& list) {
    if (count > 0) list.EnsureCapacity(list.Count() + Room(count));
    for (int32_t i = 0; i < count; ++i) list.Add(GetItem<T>(action));
  }
  template <class T, class F>
  Ref<Array<T>> NewArray(int32_t count, const F& action) {
    // Made behind its elements: arrays inside one another could each claim room for all the bytes left.
    ArrayList<T> items;
    AddItems<T>(count, action, items);
    auto array = New<Array<T>>(count);
    std::move(items.begin(), items.end(), array->begin());
    return array;
  }
  template <class T>
  Ref<T> GetExtOf() {
    return CastTo<T>(ReadObject(&TypeOf<T>(), nullptr, true));
  }
  template <class T>
  Ref<T> GetNewBody() {
    auto value = New<T>();
    DecodeExternalizable(*value);
    return value;
  }
  // Structures are counted together: they are many and small.
  template <class T, class F>
  auto GetValueBodies(const F& gather) -> decltype(gather(0, [] { return T(); })) {
    const int32_t count = GetCount();
    if (count < 0) return nullptr;
    BodyScope bodies(*this, TypeOf<T>());
    auto items = gather(count, [this] {
      T value{};
      value.ReadExternal(*this);
      return value;
    });
    bodies.Done(count);
    return items;
  }
  template <class T>
  T GetDataOf() {
    return GetData().As<T>();
  }
  template <class T, class F>
  Ref<T> Decoded(Ref<T> value, const F& decode) {
    decode(value, *this);
    return value;
  }

  template <class T>
  static Ref<T> CastTo(Ref<Object> value) {
    if constexpr (std::derived_from<T, Object>) {
      return StaticCast<T>(std::move(value));
    } else {
      return As<T>(std::move(value));
    }
  }
  template <class T>
  static Ref<Object> AsObject(const Ref<T>& value) {
    if constexpr (std::derived_from<T, Object>) {
      return value;
    } else {
      return As<Object>(value);
    }
  }

  // The head that comes next, without passing it; that of none when it is not in the byte stream's window.
  int32_t PeekHead() const {
    int32_t id = NULL_MESSAGE_CODE;
    if (const uint8_t* head = _stream->Peek(kHeadSize)) std::memcpy(&id, head, kHeadSize);
    return id;
  }
  // The codec of the next object, if that fits `expected` as it is and takes nothing but the codec's function to read.
  const TypeCodec* PeekPlainCodec(const Type& expected);
  // The object fits `expected`; `offered` is filled instead of a new one when it is of the stored type. A place for one
  // object tells what it is, whatever the writer calls its class; in a list of many kinds only the name does.
  Ref<Object> ReadObject(const Type* expected, const Ref<Object>& offered, bool isOneOfMany = false);
  // The type behind a head that names no registered id, or the failure of one that should.
  const Type& ReadTypeName(int32_t id, const Type* expected, bool isOneOfMany, const TypeCodec*& codec);
  void DecodeBody(const Type& type, const TypeCodec* codec, TypeCodec::ReadFunction read, Object& value);

  int32_t GetDataCount(int32_t least);
  Any GetEnumData(const Type* expect);
  Any GetArrayData(const Type* expect);
  Any GetListData(const Type* expect);
  Any GetMapData(const Type* expect);
  Any GetFieldsData(const Type* expect);

  int64_t left_at_claim_ = 0;
  int64_t unclaimed_ = 0;
  const std::string* last_name_ = nullptr;  // of a described type
  std::string last_unknown_;                // a name as it was read
};

}  // namespace QuarnCore::IO
