#pragma once

#include "reflection/type.h"

namespace QuarnCore::Xml {

enum class XmlSerializableProperty : uint32_t {
  Mark = 0,
  IgnoreClone = 1,
  NoSerialize = 2,
};

// Makes a property part of an object's XML form. Fields are part of it without a mark.
struct XmlSerializableAttribute : Attribute {
  constexpr explicit XmlSerializableAttribute(XmlSerializableProperty prop = XmlSerializableProperty::Mark)
      : Prop(prop) {}
  constexpr std::string_view AttributeName() const override { return "XmlSerializableAttribute"; }

  constexpr bool IgnoreClone() const { return Has(XmlSerializableProperty::IgnoreClone); }
  constexpr bool NoSerialize() const { return Has(XmlSerializableProperty::NoSerialize); }

  XmlSerializableProperty Prop;

 private:
  constexpr bool Has(XmlSerializableProperty flag) const {
    return (static_cast<uint32_t>(Prop) & static_cast<uint32_t>(flag)) != 0;
  }
};

}  // namespace QuarnCore::Xml
