#pragma once

#include <optional>
#include <span>
#include <string_view>
#include <tuple>

#include "core/collections/array_list.h"
#include "reflection/type.h"

// What the data classes tell the editors about themselves. Derived classes inherit these marks.
namespace QuarnCore::Reflection {

// What a class or member is, in the editor's words, and the group that it stands in.
struct DescAttribute : Attribute {
  constexpr std::string_view AttributeName() const override { return "DescAttribute"; }

  std::string_view Desc;
  std::string_view Category;
  bool Editable = true;
  std::optional<std::string_view> Detail;

  constexpr DescAttribute() : Detail("") {}
  constexpr explicit DescAttribute(std::string_view desc, std::string_view category = {}, bool editable = true,
                                   std::optional<std::string_view> detail = {})
      : Desc(desc), Category(category), Editable(editable), Detail(detail) {}
  constexpr DescAttribute(std::string_view desc, std::same_as<bool> auto /*displayName*/) : Desc(desc) {}
};

// A property, a getter or a setter that counts as a data member of its class.
struct DynamicPropertyAttribute : Attribute {
  constexpr std::string_view AttributeName() const override { return "DynamicPropertyAttribute"; }
};
struct DynamicGetMethodAttribute : Attribute {
  constexpr std::string_view AttributeName() const override { return "DynamicGetMethodAttribute"; }
};
struct DynamicSetMethodAttribute : Attribute {
  constexpr std::string_view AttributeName() const override { return "DynamicSetMethodAttribute"; }
};

// The field counts only while a boolean member of its object has the expected value. A field may have several.
struct DependOnPropertyAttribute : Attribute {
  constexpr std::string_view AttributeName() const override { return "DependOnPropertyAttribute"; }

  std::string_view PropertyName;
  bool Expect;

  constexpr DependOnPropertyAttribute(std::string_view property_name, bool expect)
      : PropertyName(property_name), Expect(expect) {}

  // Whether all of the field's dependencies hold for `data`. A switch that can't be read counts as false.
  static bool IsDepend(const MemberInfo& field, const Any& data) { return IsDepend(field.Marks, data); }
  static bool IsDepend(const Attributes& depends, const Any& data);
};

// Classes for a mark: `ListAttribute(Types<Buff, Aura>)`.
template <class... T>
struct TypesTag {
  static constexpr const Type& (*kTypes[sizeof...(T)])() = {&TypeOf<T>...};
};
template <class... T>
inline constexpr TypesTag<T...> Types;

// What a list may hold.
struct ListAttribute : Attribute {
  constexpr std::string_view AttributeName() const override { return "ListAttribute"; }

  template <class... T>
  constexpr explicit ListAttribute(TypesTag<T...> types) : types_(types.kTypes) {}

  // The given classes; in place of an abstract one all that can stand for it, in registry order. A class that is
  // reached twice fails with a DuplicateKeyError.
  ArrayList<const Type*> ElementTypes() const;

 private:
  std::span<const Type& (*const)()> types_;
};

// The field that identifies an object of a table.
struct TableClassAttribute : Attribute {
  constexpr std::string_view AttributeName() const override { return "TableClassAttribute"; }
  std::string_view PrimaryKey;
  constexpr explicit TableClassAttribute(std::string_view key) : PrimaryKey(key) {}
};

// The values to choose from: `OptionalValueAttribute(1, 2, 5)`.
struct OptionalValues : Attribute {
  constexpr std::string_view AttributeName() const override { return "OptionalValueAttribute"; }
  virtual ArrayList<Any> Values() const = 0;
};
template <class... V>
struct OptionalValueAttribute : OptionalValues {
  std::tuple<V...> values;
  constexpr explicit OptionalValueAttribute(V... values) : values(values...) {}
  ArrayList<Any> Values() const override {
    return std::apply([](const auto&... value) { return ArrayList<Any>{Any(value)...}; }, values);
  }
};

// Hints without a value of their own.
struct ExpandableAttribute : Attribute {
  constexpr std::string_view AttributeName() const override { return "ExpandableAttribute"; }
};
struct NotNullAttribute : Attribute {
  constexpr std::string_view AttributeName() const override { return "NotNullAttribute"; }
};
struct ReadOnlyAttribute : Attribute {
  constexpr std::string_view AttributeName() const override { return "ReadOnlyAttribute"; }
};
struct Int32ColorAttribute : Attribute {
  constexpr std::string_view AttributeName() const override { return "Int32ColorAttribute"; }
};
struct FilePathAttribute : Attribute {
  constexpr std::string_view AttributeName() const override { return "FilePathAttribute"; }
  bool IsImage;
  constexpr explicit FilePathAttribute(bool isImage = false) : IsImage(isImage) {}
};
struct DirectoryPathAttribute : Attribute {
  constexpr std::string_view AttributeName() const override { return "DirectoryPathAttribute"; }
};
struct LocalizationTextAttribute : Attribute {
  constexpr std::string_view AttributeName() const override { return "LocalizationTextAttribute"; }
};

}  // namespace QuarnCore::Reflection

// Data classes everywhere in the framework carry them.
namespace QuarnCore {
using Reflection::DependOnPropertyAttribute;
using Reflection::DescAttribute;
using Reflection::DirectoryPathAttribute;
using Reflection::DynamicGetMethodAttribute;
using Reflection::DynamicPropertyAttribute;
using Reflection::DynamicSetMethodAttribute;
using Reflection::ExpandableAttribute;
using Reflection::FilePathAttribute;
using Reflection::Int32ColorAttribute;
using Reflection::ListAttribute;
using Reflection::LocalizationTextAttribute;
using Reflection::NotNullAttribute;
using Reflection::OptionalValueAttribute;
using Reflection::ReadOnlyAttribute;
using Reflection::TableClassAttribute;
using Reflection::Types;
}  // namespace QuarnCore
