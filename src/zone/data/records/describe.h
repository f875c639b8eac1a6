#pragma once

#include <algorithm>

#include "core/text/text_arg.h"
#include "io/codec/streamed.h"
#include "reflection/access/conversions.h"
#include "reflection/desc_attributes.h"
#include "zone/data/records/field_marks.h"
#include "zone/data/records/func_record.h"

// What the source files that describe templates and scenes share.
namespace QuarnCore::GameData::Zone {

// A function table behind its presence flag.
struct FuncIDForm : IO::WireForm {
  static constexpr int32_t kLeast = 1;
  static void Put(IO::IOutputStream& output, const Ref<FuncData::FuncTable>& value) {
    FuncData::FuncTableUtil::WriteFuncID(output, value);
  }
  static void Get(IO::IInputStream& input, Ref<FuncData::FuncTable>& value) {
    value = FuncData::FuncTableUtil::ReadFuncID(input);
  }
};

// The table is a property to XML, and walks over fields pass it by. `stored` says how it travels.
template <class T, class D, class Stored = FuncIDForm>
void DescribeFuncID(D& d, const Stored& stored = {}) {
  d.PrivateField("FuncID", &T::FuncID, stored);
  d.Property("FuncID", &T::GetFuncID, &T::SetFuncID, DescAttribute("功能ID", "功能"), Xml::XmlSerializableAttribute());
}

template <class E>
constexpr bool IsOneOf(E value, std::initializer_list<E> members) {
  return std::ranges::find(members, value) != members.end();
}

// The name of an enumeration's value, those of its flags, or its number.
template <class E>
std::string MemberName(E value) {
  return CUtils::EnumToString(Any(value));
}

}  // namespace QuarnCore::GameData::Zone
