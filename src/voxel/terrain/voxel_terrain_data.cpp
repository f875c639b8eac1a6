/*
 * Loads a voxel terrain from XML and cuts rectangular parts out of one. The two descriptions name
 * the fields for reflection, while SetExportedField accepts the exporter's shorter element names
 * for the same fields. LoadFromXML ties these together: it registers the voxel types, subscribes
 * that handler, and only then decodes the document.
 */
#include "voxel/terrain/voxel_terrain_data.h"

#include <pugixml.hpp>

#include "core/numbers/colors.h"
#include "data/xml/xml_serializer.h"
#include "reflection/access/reflection_util.h"
#include "voxel/voxel_types.h"

namespace QuarnCore::Voxel::Data {

QUARN_DESCRIBE(VoxelNodeData) {
  d.Class("QuarnCore.Voxel.Data.VoxelNodeData", Base<Object>, Mark::Data);
  QUARN_FIELD(Color);
  QUARN_FIELD(Upward);
  QUARN_FIELD(Downward);
}

QUARN_DESCRIBE(VoxelTerrainData) {
  d.Class("QuarnCore.Voxel.Data.VoxelTerrainData", Base<Object>, Mark::Data);
  QUARN_FIELD(GridSize);
  QUARN_FIELD(Grids);
}

namespace {

bool SetExportedField(Xml::XmlSerializer* serializer, const Any& owner, const pugi::xml_node& element) {
  // Reports whether the element's name matched, so the || chains below stop at the first match and
  // decode an element into one field at most.
  const auto read = [&]<class T>(std::string_view name, T& field) {
    if (element.name() != name) return false;
    field = serializer->DecodeFromXml<T>(element);
    return true;
  };
  if (Ref<VoxelNodeData> span; owner.TryGet(span)) {
    return read("color", span->Color) || read("upward", span->Upward) || read("downward", span->Downward);
  }
  Ref<VoxelTerrainData> data;
  return owner.TryGet(data) && (read("size", data->GridSize) || read("voxels", data->Grids));
}

}  // namespace

Ref<VoxelTerrainData> VoxelTerrainData::LoadFromXML(const pugi::xml_document& doc) {
  Reflection::ReflectionUtil::RegistAssembly(VoxelTypes());
  Xml::XmlSerializer serializer;
  serializer.OnTrySetField.Subscribe(&SetExportedField);
  return serializer.XmlToObject<Ref<VoxelTerrainData>>(doc);
}

Ref<VoxelTerrainData> VoxelTerrainData::Clip(int32_t sx, int32_t sy, int32_t wc, int32_t hc) const {
  auto part = New<VoxelTerrainData>();
  part->GridSize = GridSize;
  part->Grids = New<Columns>(wc, hc);
  for (int32_t x = 0; x < wc; ++x) {
    // Copies the reference, not the column: Clip(2, 3, 4, 4) puts source cell (2, 3) at (0, 0),
    // and a change inside that column shows in both grids.
    for (int32_t y = 0; y < hc; ++y) (*part->Grids)(x, y) = (*Grids)(sx + x, sy + y);
  }
  return part;
}

uint32_t VoxelTerrainData::FromARGB(int32_t a, int32_t r, int32_t g, int32_t b) {
  // The masks wrap instead of clamping: 256 becomes 0 and -1 becomes 255.
  return Colors::EncodeARGB(r & 0xFF, g & 0xFF, b & 0xFF, a & 0xFF);
}

}  // namespace QuarnCore::Voxel::Data
