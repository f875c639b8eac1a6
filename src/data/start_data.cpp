/*
 * Registers two lists of types with the reflection system, the ground types first and then those
 * of the data folder, and afterwards installs the XML support on streams. Each list is a module
 * built on first use and kept until the process ends.
 */
#include "data/start_data.h"

#include "data/templates/func_data_template.h"
#include "data/union_value/union_value_containers.h"
#include "data/xml/xml_util.h"
#include "files/properties.h"
#include "geometry/shapes/bounding_box.h"
#include "geometry/shapes/bounding_box_2d.h"
#include "geometry/vectors/location.h"
#include "geometry/vectors/quaternion.h"
#include "geometry/vectors/vector4.h"
#include "reflection/access/reflection_util.h"
#include "sync/bit_set_fields.h"
#include "sync/serial_data.h"

namespace QuarnCore {
namespace {

// The folders below this one have no start of their own.
const Module& GroundTypes() {
  using namespace Geometry;
  // Never deleted, so the module stays valid even while other static objects are destroyed at
  // exit. The list holds the addresses of the TypeOf functions and does not call them.
  static const Module& module = *new Module{
      "QuarnCore",
      {&TypeOf<IO::ISerializable>, &TypeOf<IO::IExternalizable>, &TypeOf<Properties>, &TypeOf<BitSet8>,
       &TypeOf<BitSet16>, &TypeOf<BitSet32>, &TypeOf<BitSet64>, &TypeOf<BitSetVector>, &TypeOf<BitSetFields>,
       &TypeOf<DiffTrackingBitSetFields>, &TypeOf<SerialData>, &TypeOf<Vector2>, &TypeOf<Vector3>, &TypeOf<Vector4>,
       &TypeOf<Quaternion>, &TypeOf<Location3D>, &TypeOf<Size3D>, &TypeOf<BoundingBox>, &TypeOf<BoundingBox2D>}};
  return module;
}

}  // namespace

void StartData() {
  using namespace FuncData;
  // The static covers only the building of the list; the three calls below run each time StartData
  // does.
  static const Module& module =
      *new Module{"QuarnCore.Data",
                  {&TypeOf<UnionValue>, &TypeOf<UnionValueMap>, &TypeOf<UnionValueArray>,
                   &TypeOf<FuncTable::FieldOperation>, &TypeOf<FuncTable::FuncFieldIndex>,
                   &TypeOf<FuncTable::FuncFields>, &TypeOf<FuncTable>, &TypeOf<IFuncData>, &TypeOf<IFuncTemplateData>,
                   &TypeOf<AffectFieldsUsage>, &TypeOf<AffectBindingTemplate>, &TypeOf<AffectBindings>}};
  Reflection::ReflectionUtil::RegistAssembly(GroundTypes());
  Reflection::ReflectionUtil::RegistAssembly(module);
  Xml::XmlUtil::InstallOnStreams();
}

}  // namespace QuarnCore
