/*
 * Reads and writes voxel worlds as one sequence: file head, name, terrain, optional path finder,
 * attributes. The static loaders narrow step by step, from file to bytes to stream to the reading
 * constructor, and saving goes the other way through Save. The constructor and Save must keep the
 * same order, since each part is read from where the one before it ended.
 */
#include "voxel/world/voxel_world.h"

#include <chrono>
#include <cstdio>

#include "core/text/text_arg.h"
#include "files/resource.h"
#include "io/files/file_stream.h"
#include "io/memory_streams.h"
#include "voxel/terrain/voxel_io.h"
#include "voxel/world/voxel_world_manager.h"

namespace QuarnCore::Voxel::Data {
namespace {

using Stopwatch = std::chrono::steady_clock;

void PrintTimeUsed(std::string_view format, const Text& fileName, Stopwatch::time_point start) {
  // Counts in units of 100 nanoseconds, so one millisecond is 10000 ticks.
  const auto ticks = (Stopwatch::now() - start) / std::chrono::nanoseconds(100);
  std::puts(FormatText(format, fileName, TimeSpan(ticks)).c_str());
}

}  // namespace

// Without a folder, find_last_of gives npos, and adding 1 wraps it to 0, which keeps the whole
// name. "maps/a.voxw" becomes "a.voxw".
VoxelWorld::VoxelWorld(std::string_view fileName, Ref<VoxelTerrain3D> terrain, Ref<IVoxelAstar> pathFinder)
    : FileName(fileName.substr(fileName.find_last_of("/\\") + 1)),
      Terrain(std::move(terrain)),
      PathFinder(std::move(pathFinder)),
      Attributes(New<AttributeMap>()) {}

VoxelWorld::VoxelWorld(IO::IInputStream& input) {
  const auto start = Stopwatch::now();
  VoxelIO::GetFileHead(input, FILE_HEAD);
  FileName = input.GetUTF();
  Terrain = New<VoxelTerrain3D>(input);
  // Needs the terrain read just before. The finder is null when no known finder block follows, and
  // the attributes are then read from the same place.
  PathFinder = VoxelWorldManager::Instance().LoadVoxelAstar(Terrain, input);
  Attributes = input.GetXmlObject<AttributeMap>();
  PrintTimeUsed("Load Voxel World Use : {0} : {1}", FileName, start);
}

void VoxelWorld::Save(IO::IOutputStream& output) const {
  const auto start = Stopwatch::now();
  VoxelIO::PutFileHead(output, FILE_HEAD);
  output.PutUTF(FileName);
  Terrain->Save(output);
  // A missing finder leaves no mark in the output; the reader notices it by the absent block head.
  if (PathFinder) PathFinder->Save(output);
  output.PutXmlObject(Attributes);
  PrintTimeUsed("Save Voxel World Use : {0} : {1}", FileName, start);
}

Ref<VoxelWorld> VoxelWorld::LoadFromBin(const Ref<IO::ByteArray>& bin) {
  IO::MemoryStream stream(bin);
  return LoadFromStream(stream);
}

Ref<VoxelWorld> VoxelWorld::LoadFromStream(IO::Stream& stream) {
  IO::InputStream input(&stream, nullptr);
  return LoadFromStream(input);
}

Ref<VoxelWorld> VoxelWorld::LoadFromStream(IO::IInputStream& input) {
  return New<VoxelWorld>(input);
}

Ref<VoxelWorld> VoxelWorld::LoadFromFile(const std::string& voxFile) {
  const Ref<IO::ByteArray> bin = IO::Resource::LoadData(voxFile);
  if (!bin) throw IOError("No such resource");
  return LoadFromBin(bin);
}

void VoxelWorld::SaveToBin(const VoxelWorld& world, Ref<IO::ByteArray>& bin) {
  IO::MemoryOutputStream output;
  world.Save(output);
  bin = output.Buffer()->ToArray();
}

void VoxelWorld::SaveToFile(const VoxelWorld& world, const std::string& voxFilePath) {
  Ref<IO::ByteArray> bin;
  SaveToBin(world, bin);
  // The world is fully encoded by now, so an error while encoding is raised before the target file
  // is touched.
  IO::ReplaceFile(voxFilePath, [&](IO::Stream& file) { file.Write({bin->begin(), bin->end()}); });
}

}  // namespace QuarnCore::Voxel::Data
