#pragma once

#include <string>

#include "data/templates/func_table.h"
#include "io/serializable.h"

// In place of QUARN_DESCRIBED, for a class that nodes derive from.
#define QUARN_NODE_BASE(T) \
  using NodeBase = T;      \
  QUARN_DESCRIBED(T)

namespace QuarnCore::EventTrigger {

class EventStringBuilder;

// The base of every node of a designer's script. Its description is all that a node needs to be stored, copied and
// printed; trigger/model/node_builder.h shows how one is written.
//
// Zones share their nodes, also across threads: running one never changes it.
class EventExternalizable : public IO::IExternalizable, public FuncData::IFuncData {
 public:
  ~EventExternalizable() override;

  // The sentence without its mark-up; the error's message where it has none that is well-formed.
  std::string ToString() const;
  // Prints the sentence of the description, if that has one.
  virtual void ToFunctionText(EventStringBuilder& sw) const;

  // The function table, then name and tagged value of each field that is not none, own class first, then ".".
  void WriteExternal(IO::IOutputStream& output) const override;
  // Fields that are not named keep their values. An unknown name, and a value that is none or does not fit its field,
  // fail with "Can not read field '{0}' in '{1}'".
  void ReadExternal(IO::IInputStream& input) override;
  // A copy of the whole tree.
  Ref<Object> CloneObject() const override;

  const Ref<FuncData::FuncTable>& GetFuncID() const override { return func_id_; }
  void SetFuncID(Ref<FuncData::FuncTable> value) override;

  // How many nodes and records lie in one another where the tree is deepest, this one included.
  int32_t Depth() const;

  // The stored field of that name, own or inherited; null without one.
  const FieldInfo* FindField(std::string_view name) const;

  QUARN_NODE_BASE(EventExternalizable);

 private:
  Ref<FuncData::FuncTable> func_id_;
};

}  // namespace QuarnCore::EventTrigger
