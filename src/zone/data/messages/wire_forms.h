#pragma once

#include "io/codec/written_body.h"
#include "io/tagged/tagged_values.h"
#include "sync/bit_set.h"
#include "zone/data/position_codec.h"

// For the source files of messages: the forms in which some of their fields travel.
namespace QuarnCore::IO::WireAs {

// An object behind its head. One of a foreign class is read as none.
struct OrNone : WireForm {
  static constexpr int32_t kLeast = 4;
  template <class T>
  static void Put(IOutputStream& output, const Ref<T>& value) {
    output.PutObj(value);
  }
  template <class T>
  static void Get(IInputStream& input, Ref<T>& value) {
    value = As<T>(input.GetObjAny());
  }
};

// A value that names its own type, or none: see PutDataOrNone.
struct DataOrNone : Wire<Any>, WireForm {
  static void Put(IOutputStream& output, const Any& value) { PutDataOrNone(output, value); }
};

// An optional value that a flag has announced.
struct Announced : WireForm {
  template <class T>
  static void Put(IOutputStream& output, const std::optional<T>& value) {
    if (!value) throw InvalidOperationError("Nullable object must have a value.");
    Wire<T>::Put(output, *value);
  }
  template <class T>
  static void Get(IInputStream& input, std::optional<T>& value) {
    Wire<T>::Get(input, value.emplace());
  }
};

// A container for which the count of none is read as an empty one.
template <class Form>
struct NoneAsEmpty : Form {
  template <class C>
  static void Get(IInputStream& input, Ref<C>& value) {
    Form::Get(input, value);
    if (!value) value = New<C>();
  }
};

// For a count that is no VS32, or may not be that of none: fails as the stream does for its own.
void CheckCount(const IOStream& stream, int64_t count);

// A list that is always there, behind a count in the form `Counter`. Room is made as the elements arrive.
template <class Counter, class Item>
struct Counted : WireForm {
  template <class T>
  static void Put(IOutputStream& output, const Ref<ArrayList<T>>& list) {
    CheckCount(output, list->Count());
    Counter::Put(output, list->Count());
    for (const T& item : *list) Item::Put(output, item);
  }
  template <class T>
  static void Get(IInputStream& input, Ref<ArrayList<T>>& list) {
    int32_t count = 0;
    Counter::Get(input, count);
    CheckCount(input, count);
    list = New<ArrayList<T>>();
    for (; count > 0; --count) {
      T item{};
      Item::Get(input, item);
      list->Add(std::move(item));
    }
  }
};

// Counters beside VS32.
struct S32 : WireForm, Wire<int32_t> {};
struct ByteCount {
  static void Put(IOutputStream& output, int32_t count);
  static void Get(IInputStream& input, int32_t& count) { count = input.GetU8(); }
};

}  // namespace QuarnCore::IO::WireAs

namespace QuarnCore::GameData {

namespace WireAs = IO::WireAs;

}  // namespace QuarnCore::GameData
