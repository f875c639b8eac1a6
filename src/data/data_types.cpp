/*
 * Describes the data types as one module, together with the modules they rest on and a function
 * that installs the XML handling on streams.
 */
#include "data/data_types.h"

#include "data/templates/func_data_template.h"
#include "data/union_value/union_value_containers.h"
#include "data/xml/xml_util.h"
#include "files/file_types.h"
#include "geometry/geometry_types.h"
#include "io/io_types.h"
#include "reflection/type.h"
#include "sync/sync_types.h"

namespace QuarnCore {

const Module& DataTypes() {
  using namespace FuncData;
  // Made on the first call and never deleted, so the reference stays valid even while other
  // statics are destroyed at exit.
  static const Module& module = *new Module{
      "QuarnCore.Data",
      {&TypeOf<UnionValue>, &TypeOf<UnionValueMap>, &TypeOf<UnionValueArray>, &TypeOf<FuncTable::FieldOperation>,
       &TypeOf<FuncTable::FuncFieldIndex>, &TypeOf<FuncTable::FuncFields>, &TypeOf<FuncTable>, &TypeOf<IFuncData>,
       &TypeOf<IFuncTemplateData>, &TypeOf<AffectFieldsUsage>, &TypeOf<AffectBindingTemplate>, &TypeOf<AffectBindings>},
      {&IoTypes, &FileTypes, &SyncTypes, &GeometryTypes},
      &Xml::XmlUtil::InstallOnStreams};
  return module;
}

}  // namespace QuarnCore
