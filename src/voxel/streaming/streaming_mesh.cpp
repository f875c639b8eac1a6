/*
 * Describes a mesh to reflection, and streams it as its UUID and then six lists. No names are
 * written with the lists, so writer and reader must go through them in one order.
 */
#include "voxel/streaming/streaming_mesh.h"

#include "io/input_stream.h"
#include "voxel/streaming/streaming_files.h"

namespace QuarnCore::Voxel::StreamingVoxel::Data {

QUARN_DESCRIBE(StreamingMesh) {
  d.Class("QuarnCore.Voxel.StreamingVoxel.Data.StreamingMesh", Base<IO::IExternalizable>,
          IO::MessageTypeAttribute(Codec::SCVX_MSGID + 0x80));
  QUARN_FIELD(UUID);
  QUARN_FIELD(vertices);
  QUARN_FIELD(colors);
  QUARN_FIELD(colorsID);
  QUARN_FIELD(uv);
  QUARN_FIELD(normals);
  QUARN_FIELD(triangles);
}

// Every element, even a plain number, is stored as a structure with its size.
void StreamingMesh::WriteExternal(IO::IOutputStream& output) const {
  // The comma fold keeps the order of the arguments.
  const auto put = [&](const auto&... lists) { (output.PutStructList(lists), ...); };
  output.PutUTF(UUID);
  put(vertices, colors, colorsID, uv, normals, triangles);
}

void StreamingMesh::ReadExternal(IO::IInputStream& input) {
  // The element type of each list comes from the member it fills.
  const auto get = [&]<class... T>(Ref<ArrayList<T>>&... lists) { ((lists = input.GetStructList<T>()), ...); };
  UUID = input.GetUTF();
  get(vertices, colors, colorsID, uv, normals, triangles);
}

}  // namespace QuarnCore::Voxel::StreamingVoxel::Data
