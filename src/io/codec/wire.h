#pragma once

#include <concepts>
#include <type_traits>

#include "io/codec/wire_order.h"
#include "io/input_stream.h"
#include "io/output_stream.h"

namespace QuarnCore::IO {

// The stored form of a field of C++ type F, and of each element where F is a container:
//
//   numbers, bool     their fixed width            Ref<T>                a head, then the object
//   enumerations      one byte                     Ref<ArrayList<E>>     a count, then each E
//   Text              PutUTF                       Ref<Array<E>>         the same; of bytes one block
//   DateTime, TimeSpan  their own                  Ref<HashMap<K, V>>    a count, then each key and value
//   structures that write themselves  their body   Any                   a value that names its own type
//
// `Put` writes, `Get` reads, and `kLeast` is the fewest bytes that can take. A type of a higher folder that has a form
// of its own specialises this. Any other has no form, and its field names one of WireAs.
template <class F>
struct Wire;

// Whether `Item` carries a T as an object behind its head.
template <class Item, class T>
concept HeadedObjects = std::same_as<Item, Wire<T>> && std::derived_from<typename T::element_type, Object>;

// Containers of elements that `Item` writes and reads. Their code is made once, not in every class that holds one.
template <class Item>
struct ListWire {
  static constexpr int32_t kLeast = 1;
  template <class L>
  [[gnu::noinline]] static void Put(IOutputStream& output, const Ref<L>& list) {
    if (!output.PutCount(list ? list->Count() : -1)) return;
    using T = typename L::value_type;
    if constexpr (std::is_arithmetic_v<T> && std::is_same_v<Item, Wire<T>>) {
      output.PutFixedRun(list->begin(), list->Count());
    } else if constexpr (HeadedObjects<Item, T>) {
      output.PutObjs(list->begin(), list->end());
    } else {
      for (const auto& item : *list) Item::Put(output, item);
    }
  }
  template <class T>
  [[gnu::noinline]] static void Get(IInputStream& input, Ref<ArrayList<T>>& list) {
    const int32_t count = input.GetCount(Item::kLeast);
    list = count < 0 ? nullptr : New<ArrayList<T>>(input.Room(count));
    if constexpr (HeadedObjects<Item, T>) {
      if (count > 0) input.GetObjs(count, *list);
    } else {
      for (int32_t i = 0; i < count; ++i) {
        T item{};
        Item::Get(input, item);
        list->Add(std::move(item));
      }
    }
  }
  template <class T>
  static void Get(IInputStream& input, Ref<Array<T>>& array) {
    Ref<ArrayList<T>> items;
    Get(input, items);
    array = items ? New<Array<T>>(items->Count()) : nullptr;
    if (items) std::move(items->begin(), items->end(), array->begin());
  }
};
template <class KeyItem, class ValueItem>
struct MapWire {
  static constexpr int32_t kLeast = 1;
  template <class M>
  [[gnu::noinline]] static void Put(IOutputStream& output, const Ref<M>& map) {
    if (!output.PutCount(map ? map->Count() : -1)) return;
    for (const auto& entry : *map) {
      KeyItem::Put(output, entry.Key);
      ValueItem::Put(output, entry.Value);
    }
  }
  template <class M>
  [[gnu::noinline]] static void Get(IInputStream& input, Ref<M>& map) {
    const int32_t count = input.GetCount(KeyItem::kLeast + ValueItem::kLeast);
    map = count < 0 ? nullptr : New<M>(input.Room(count));
    for (int32_t i = 0; i < count; ++i) {
      map->PutFilled([&input](auto& key, auto& value) {
        KeyItem::Get(input, key);
        ValueItem::Get(input, value);
      });
    }
  }
};

template <class F>
requires std::is_arithmetic_v<F>
struct Wire<F> {
  static constexpr int32_t kLeast = sizeof(F);
  [[gnu::always_inline]] static void Put(IOutputStream& output, F value) { output.PutFixed(value); }
  [[gnu::always_inline]] static void Get(IInputStream& input, F& value) { value = input.GetFixed<F>(); }
};
template <>
struct Wire<bool> {
  static constexpr int32_t kLeast = 1;
  static void Put(IOutputStream& output, bool value) { output.PutBool(value); }
  static void Get(IInputStream& input, bool& value) { value = input.GetBool(); }
};
template <class F>
requires std::is_enum_v<F>
struct Wire<F> {
  static constexpr int32_t kLeast = 1;
  static void Put(IOutputStream& output, F value) { output.PutEnum8(value); }
  static void Get(IInputStream& input, F& value) { value = input.GetEnum8<F>(); }
};
template <>
struct Wire<Text> {
  static constexpr int32_t kLeast = 2;
  static void Put(IOutputStream& output, const Text& value) { output.PutUTF(value); }
  static void Get(IInputStream& input, Text& value) { input.ReadUTF(value); }
};
// A text that is always present reads none as the empty text.
template <>
struct Wire<std::string> {
  static constexpr int32_t kLeast = 2;
  static void Put(IOutputStream& output, const std::string& value) { output.PutUTF(value); }
  static void Get(IInputStream& input, std::string& value) {
    if (!input.ReadUTF(value)) value.clear();
  }
};
template <>
struct Wire<DateTime> {
  static constexpr int32_t kLeast = 1;
  static void Put(IOutputStream& output, DateTime value) { output.PutDateTime(value); }
  static void Get(IInputStream& input, DateTime& value) { value = input.GetDateTime(); }
};
template <>
struct Wire<TimeSpan> {
  static constexpr int32_t kLeast = 1;
  static void Put(IOutputStream& output, TimeSpan value) { output.PutTimeSpan(value); }
  static void Get(IInputStream& input, TimeSpan& value) { value = input.GetTimeSpan(); }
};
template <>
struct Wire<Any> {
  static constexpr int32_t kLeast = 1;
  static void Put(IOutputStream& output, const Any& value) { output.PutData(value); }
  static void Get(IInputStream& input, Any& value) { value = input.GetData(); }
};
template <ExternalizableValue F>
struct Wire<F> {
  static constexpr int32_t kLeast = 0;
  static void Put(IOutputStream& output, const F& value) { value.WriteExternal(output); }
  static void Get(IInputStream& input, F& value) { value.ReadExternal(input); }
};
template <class T>
struct Wire<Ref<T>> {
  static constexpr int32_t kLeast = 4;
  static void Put(IOutputStream& output, const Ref<T>& value) { output.PutObj(value); }
  static void Get(IInputStream& input, Ref<T>& value) { value = input.GetObj<T>(); }
};
template <class T>
struct Wire<Ref<ArrayList<T>>> : ListWire<Wire<T>> {};
template <class T>
struct Wire<Ref<Array<T>>> : ListWire<Wire<T>> {};
template <>
struct Wire<Ref<Array<uint8_t>>> {
  static constexpr int32_t kLeast = 4;
  static void Put(IOutputStream& output, const Ref<ByteArray>& value) { output.PutBytes(value); }
  static void Get(IInputStream& input, Ref<ByteArray>& value) { value = input.GetBytes(); }
};
// The key of a map; none is no key.
template <class K>
struct KeyWire : Wire<K> {};
template <>
struct KeyWire<std::string> : Wire<std::string> {
  static void Get(IInputStream& input, std::string& value) {
    if (!input.ReadUTF(value)) ContainerErrors::MissingKey();
  }
};
template <class K, class V, class C>
struct Wire<Ref<HashMap<K, V, C>>> : MapWire<KeyWire<K>, Wire<V>> {};

// ---- Other forms ----

namespace WireAs {

// Integers whose width the stream decides.
struct VS32 : WireForm {
  static constexpr int32_t kLeast = 1;
  static void Put(IOutputStream& output, int32_t value) { output.PutVS32(value); }
  static void Get(IInputStream& input, int32_t& value) { value = input.GetVS32(); }
};
struct VU32 : WireForm {
  static constexpr int32_t kLeast = 1;
  static void Put(IOutputStream& output, uint32_t value) { output.PutVU32(value); }
  static void Get(IInputStream& input, uint32_t& value) { value = input.GetVU32(); }
};
struct VS64 : WireForm {
  static constexpr int32_t kLeast = 1;
  static void Put(IOutputStream& output, int64_t value) { output.PutVS64(value); }
  static void Get(IInputStream& input, int64_t& value) { value = input.GetVS64(); }
};
struct VU64 : WireForm {
  static constexpr int32_t kLeast = 1;
  static void Put(IOutputStream& output, uint64_t value) { output.PutVU64(value); }
  static void Get(IInputStream& input, uint64_t& value) { value = input.GetVU64(); }
};
// An enumeration in four bytes.
struct Enum32 : WireForm {
  static constexpr int32_t kLeast = 4;
  template <class E>
  static void Put(IOutputStream& output, E value) {
    output.PutEnum32(value);
  }
  template <class E>
  static void Get(IInputStream& input, E& value) {
    value = input.GetEnum32<E>();
  }
};
// The memory image of a plain structure, behind its size.
struct Image : WireForm {
  static constexpr int32_t kLeast = 2;
  template <PlainStruct T>
  static void Put(IOutputStream& output, const T& value) {
    output.PutStruct(value);
  }
  template <PlainStruct T>
  static void Get(IInputStream& input, T& value) {
    value = input.GetStruct<T>();
  }
};
// No bytes: the field is cloned, but doesn't travel, or a hand-written body sees to it.
struct Nothing : WireForm {
  static constexpr int32_t kLeast = 0;
  static void Put(IOutputStream&, const auto&) {}
  static void Get(IInputStream&, auto&) {}
};
// An object that is read into the one the field holds, when that is of the stored type.
struct InPlace : WireForm {
  static constexpr int32_t kLeast = 4;
  template <class T>
  static void Put(IOutputStream& output, const Ref<T>& value) {
    output.PutExt(value);
  }
  template <class T>
  static void Get(IInputStream& input, Ref<T>& value) {
    value = input.GetExt<T>(value);
  }
};
// The body of an object, or of a structure that writes itself, without a head.
struct NoHead : WireForm {
  static constexpr int32_t kLeast = 0;
  template <class T>
  static void Put(IOutputStream& output, const T& value) {
    output.EncodeExternalizable(value);
  }
  template <class T>
  static void Get(IInputStream& input, T& value) {
    input.DecodeExternalizable(value);
  }
  template <class T>
  static void Put(IOutputStream& output, const Ref<T>& value) {
    if (!value) throw NullReferenceError("An object without a head can't be none");
    output.EncodeExternalizable(*value);
  }
  template <class T>
  static void Get(IInputStream& input, Ref<T>& value) {
    value = New<T>();
    input.DecodeExternalizable(*value);
  }
};
struct Xml : WireForm {
  static constexpr int32_t kLeast = 4;
  template <class T>
  static void Put(IOutputStream& output, const Ref<T>& value) {
    output.PutXmlObject(value);
  }
  template <class T>
  static void Get(IInputStream& input, Ref<T>& value) {
    value = input.GetXmlObject<T>();
  }
};
// Containers whose elements travel in one of these forms: WireAs::List<WireAs::VS32>().
template <class Item>
struct List : WireForm, ListWire<Item> {};
template <class KeyItem, class ValueItem>
struct Map : WireForm, MapWire<KeyItem, ValueItem> {};

}  // namespace WireAs

}  // namespace QuarnCore::IO
