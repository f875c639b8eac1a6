#pragma once

#include "core/collections/array_list.h"
#include "data/templates/func_table.h"

// One function at one level as its sheet describes it, and which templates each function touches.
namespace QuarnCore::FuncData {

struct FuncDataTemplate;

// A cell that gives a value to a field of the objects a function is applied to.
struct FuncFieldCellData {
  FuncFieldCellData(const Ref<FuncDataTemplate>& table, std::string fieldName, Text fieldType, Any fieldData)
      : Table(table),
        FieldName(std::move(fieldName)),
        FieldType(std::move(fieldType)),
        FieldData(std::move(fieldData)) {}

  const WeakRef<FuncDataTemplate> Table;
  const std::string FieldName;
  const Text FieldType;  // only for objects whose full type name ends so; none or empty for all
  const Any FieldData;   // as it stands in the sheet

  // Whether the cell is for objects of the type.
  bool Accepts(const Type& ownerType) const;
  // "Hp", or "Hp@UnitInfo".
  std::string ToString() const;
};

struct FuncDataTemplate {
  // By field; several cells of one field serve different types.
  using CellsByField = HashMap<std::string, Ref<ArrayList<Ref<FuncFieldCellData>>>>;

  Text FuncID;
  int32_t FuncLevel = 0;
  Text FuncName;
  Text FuncDesc;
  Text SheetName;
  Text FileName;
  Text FilePath;
  CellsByField FieldsTable;
  HashMap<std::string, Any> Attributes;  // the other columns of the row

  bool AcceptField(const Type& ownerType, std::string_view fieldName) const;
  // "Fireball(F1)".
  std::string ToString() const;
};

struct AffectFieldsUsage : Object {
  int32_t TemplateID = 0;
  Ref<ArrayList<Text>> FieldsUsage = New<ArrayList<Text>>();

  AffectFieldsUsage() = default;
  explicit AffectFieldsUsage(int32_t templateID) : TemplateID(templateID) {}

  const Type& RuntimeType() const override { return TypeOf<AffectFieldsUsage>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("QuarnCore.FuncData.AffectFieldsUsage", Base<Object>, Mark::Data);
    d.Field("TemplateID", &AffectFieldsUsage::TemplateID);
    d.Field("FieldsUsage", &AffectFieldsUsage::FieldsUsage);
  }
};

// The templates that one function touches, by the type of the template and its id.
struct AffectBindingTemplate : Object {
  using AffectsById = HashMap<std::string, Ref<AffectFieldsUsage>>;

  Text FuncID;
  Ref<HashMap<const Type*, Ref<AffectsById>>> TypeTemplateIDAffects = New<HashMap<const Type*, Ref<AffectsById>>>();

  AffectBindingTemplate() = default;
  explicit AffectBindingTemplate(Text funcID) : FuncID(std::move(funcID)) {}

  // Null, and false, when the type is no template or nothing is bound. Makes no entries.
  bool TryGetTemplateRootAffectFieldsUsage(const Type& type, const std::string& templateID, Ref<AffectsById>& affects,
                                           Ref<AffectFieldsUsage>& usage) const;

  const Type& RuntimeType() const override { return TypeOf<AffectBindingTemplate>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("QuarnCore.FuncData.AffectBindingTemplate", Base<Object>, Mark::Data);
    d.Field("FuncID", &AffectBindingTemplate::FuncID);
    d.Field("TypeTemplateIDAffects", &AffectBindingTemplate::TypeTemplateIDAffects);
  }
};

struct AffectBindings : Object {
  Ref<HashMap<Text, Ref<AffectBindingTemplate>>> FuncIDAffects = New<HashMap<Text, Ref<AffectBindingTemplate>>>();

  const Type& RuntimeType() const override { return TypeOf<AffectBindings>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("QuarnCore.FuncData.AffectBindings", Base<Object>, Mark::Data);
    d.Field("FuncIDAffects", &AffectBindings::FuncIDAffects);
  }
};

// Marks the field that receives the function's id when an object is filled from function data.
struct FuncKeyFieldAttribute final : Attribute {
  constexpr std::string_view AttributeName() const override { return "FuncKeyFieldAttribute"; }
};
struct OwnerFuncIDAttribute final : Attribute {
  constexpr std::string_view AttributeName() const override { return "OwnerFuncIDAttribute"; }
};
// `FillFromFuncIDAttribute(&TypeOf<Buff>)`.
struct FillFromFuncIDAttribute final : Attribute {
  constexpr explicit FillFromFuncIDAttribute(const Type& (*elementType)()) : ElementType(elementType) {}
  constexpr std::string_view AttributeName() const override { return "FillFromFuncIDAttribute"; }

  const Type& (*ElementType)();
};

}  // namespace QuarnCore::FuncData
