#pragma once

#include "core/collections/array.h"
#include "core/collections/hash_map.h"
#include "io/serializable.h"

// Function tables: which functions change the fields of a template or record, and how, field by field.
namespace QuarnCore::FuncData {

// Every carrier writes and reads its table through FuncTableUtil.
struct FuncTable final : IO::IExternalizable {
  enum class FieldOperation : uint8_t { SET = 0, ADD = 1, SUB = 2 };

  // How one function affects one field.
  struct FuncFieldIndex : Object {
    int32_t Index = 0;  // in a cell of several values, when `IsInclude` is set
    bool IsExclude = false;
    bool IsInclude = false;
    FieldOperation OP = FieldOperation::SET;

    std::string ToString() const;

    const Type& RuntimeType() const override { return TypeOf<FuncFieldIndex>(); }
    template <class D>
    static void Describe(D& d) {
      d.Class("QuarnCore.FuncData.FuncTable+FuncFieldIndex", Base<Object>, Mark::Data);
      d.Field("Index", &FuncFieldIndex::Index);
      d.Field("IsExclude", &FuncFieldIndex::IsExclude);
      d.Field("IsInclude", &FuncFieldIndex::IsInclude);
      d.Field("OP", &FuncFieldIndex::OP);
    }
  };
  using FieldMap = HashMap<std::string, Ref<FuncFieldIndex>>;

  // One function at one level. Its value replaces every field that `Fields` doesn't name.
  struct FuncFields final : IO::IExternalizable {
    Text ID;
    int32_t Level = 0;
    Ref<FieldMap> Fields;

    Ref<FuncFieldIndex> GetFieldIndex(std::string_view fieldName) const;
    bool TryGetFieldIndex(std::string_view fieldName, Ref<FuncFieldIndex>& index) const;
    // "F1(Hp[+],Def[╳])", or "F1-Lv2(...)".
    std::string ToString(bool hasLevel = false) const;
    // Shares the field entries.
    Ref<FuncFields> Clone() const;

    void WriteExternal(IO::IOutputStream& output) const override;
    void ReadExternal(IO::IInputStream& input) override;
    const Type& RuntimeType() const override { return TypeOf<FuncFields>(); }
    template <class D>
    static void Describe(D& d) {
      d.Class("QuarnCore.FuncData.FuncTable+FuncFields", Base<IO::IExternalizable>);
      d.Field("ID", &FuncFields::ID);
      d.Field("Level", &FuncFields::Level);
      d.Field("Fields", &FuncFields::Fields);
    }
  };

  FuncTable() = default;
  explicit FuncTable(Ref<FuncFields> fd);

  // Only a damaged XML file leaves a null element here. Such a table can't be written to a stream.
  Ref<Array<Ref<FuncFields>>> FuncID;

  // Levels by function; the later reference counts.
  HashMap<Text, int32_t> GetOwnerFuncs() const;
  // The first reference to the function, at that level if one is given.
  Ref<FuncFields> GetFuncFields(const Text& id) const;
  bool TryGetFuncFields(const Text& id, Ref<FuncFields>& fields) const;
  bool TryGetFuncFields(const Text& id, int32_t level, Ref<FuncFields>& fields) const;
  std::string ToString() const;
  Ref<FuncTable> Clone() const;

  void WriteExternal(IO::IOutputStream& output) const override;
  void ReadExternal(IO::IInputStream& input) override;
  const Type& RuntimeType() const override { return TypeOf<FuncTable>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("QuarnCore.FuncData.FuncTable", Base<IO::IExternalizable>);
    d.Field("FuncID", &FuncTable::FuncID);
  }
};

template <class D>
void Describe(D& d, FuncTable::FieldOperation*) {
  d.Enum("QuarnCore.FuncData.FuncTable+FieldOperation");
  d.Value("SET", FuncTable::FieldOperation::SET);
  d.Value("ADD", FuncTable::FieldOperation::ADD);
  d.Value("SUB", FuncTable::FieldOperation::SUB);
}

// An object with a function table, which may be null.
struct IFuncData {
  virtual ~IFuncData() = default;
  virtual const Ref<FuncTable>& GetFuncID() const = 0;
  virtual void SetFuncID(Ref<FuncTable> value) = 0;

  template <class D>
  static void Describe(D& d) {
    d.Interface("QuarnCore.FuncData.IFuncData");
  }
};

// A template that function data can be bound to.
struct IFuncTemplateData {
  virtual ~IFuncTemplateData() = default;
  virtual Text TemplateIDText() const = 0;
  virtual Text TemplateName() const = 0;

  template <class D>
  static void Describe(D& d) {
    d.Interface("QuarnCore.FuncData.IFuncTemplateData");
  }
};

struct FuncTableUtil {
  // A presence flag, then the table.
  static void WriteFuncID(IO::IOutputStream& output, const Ref<FuncTable>& func);
  static Ref<FuncTable> ReadFuncID(IO::IInputStream& input);
  // Also for a table without references.
  static bool HasFuncID(const IFuncData& func) { return func.GetFuncID() && func.GetFuncID()->FuncID; }
  // "+", "-" or nothing.
  static std::string_view ToShortString(FuncTable::FieldOperation op);
};

}  // namespace QuarnCore::FuncData
