#pragma once

namespace QuarnCore::Voxel::Extensions::Minecraft {

// Keeps the place of a second model format. It reads nothing.
class McWorldFile {};

}  // namespace QuarnCore::Voxel::Extensions::Minecraft
