#include "data/start_data.h"

#include "data/templates/func_data_template.h"
#include "data/union_value/union_value_containers.h"
#include "data/xml/xml_util.h"
#include "reflection/access/reflection_util.h"

namespace QuarnCore {

void StartData() {
  using namespace FuncData;
  static const Module& module =
      *new Module{"QuarnCore.Data",
                  {&TypeOf<UnionValue>, &TypeOf<UnionValueMap>, &TypeOf<UnionValueArray>,
                   &TypeOf<FuncTable::FieldOperation>, &TypeOf<FuncTable::FuncFieldIndex>,
                   &TypeOf<FuncTable::FuncFields>, &TypeOf<FuncTable>, &TypeOf<IFuncData>, &TypeOf<IFuncTemplateData>,
                   &TypeOf<AffectFieldsUsage>, &TypeOf<AffectBindingTemplate>, &TypeOf<AffectBindings>}};
  Reflection::ReflectionUtil::RegistAssembly(module);
  Xml::XmlUtil::InstallOnStreams();
}

}  // namespace QuarnCore
