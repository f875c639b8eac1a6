#include "data/data_types.h"

#include "data/func_data_template.h"
#include "data/union_value_containers.h"

namespace QuarnCore {

const Module& DataTypes() {
  using namespace FuncData;
  static const Module& module =
      *new Module{"QuarnCore.Data",
                  {&TypeOf<UnionValue>, &TypeOf<UnionValueMap>, &TypeOf<UnionValueArray>,
                   &TypeOf<FuncTable::FieldOperation>, &TypeOf<FuncTable::FuncFieldIndex>,
                   &TypeOf<FuncTable::FuncFields>, &TypeOf<FuncTable>, &TypeOf<IFuncData>, &TypeOf<IFuncTemplateData>,
                   &TypeOf<AffectFieldsUsage>, &TypeOf<AffectBindingTemplate>, &TypeOf<AffectBindings>}};
  return module;
}

}  // namespace QuarnCore
