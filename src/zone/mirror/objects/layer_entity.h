#pragma once

#include "geometry/shapes/voxel_shapes.h"
#include "geometry/space/space_cell.h"
#include "zone/mirror/objects/layer_object.h"

namespace QuarnCore::GameData::Data {
struct IZoneShape;
}

namespace QuarnCore::Game3D::Slave {

using GameData::Data::IZoneShape;

// What has a body and a place in the space index: units, items and decorations.
class ILayerZoneEntity {
 public:
  using ZoneUserCellNode = Space::SpaceUserTag<ILayerZoneEntity>;

  virtual ~ILayerZoneEntity() = default;
  virtual Vector3 Position() const = 0;
  virtual float RadiusSize() const = 0;
  virtual float BodyHeight() const = 0;
  virtual bool IsStaticBlock() const { return false; }
  // Its footprint, where that is not its round body.
  virtual const IZoneShape* ZoneShape() const { return nullptr; }

  Geometry::VoxelCylinder VoxelBody() const { return {Position(), RadiusSize(), BodyHeight()}; }
  ZoneUserCellNode& CurrentCellNode() { return handle_; }
  // Null while it is in no cell.
  Space::SpaceCellNode<ILayerZoneEntity>* CurrentSpaceCellNode() const { return handle_.SpaceCell(); }

 private:
  ZoneUserCellNode handle_{*this};
};

class LayerZoneEntity : public LayerZoneObject, public ILayerZoneEntity {
 public:
  Vector3 Position() const override { return mPos; }
  float RadiusSize() const override { return BodyBlockSize(); }
  float BodyHeight() const override = 0;

  // Moves it to the cell of its new position.
  bool InternalEndUpdate() override;

 protected:
  using LayerZoneObject::LayerZoneObject;

 private:
  Vector3 last_position_;
};

}  // namespace QuarnCore::Game3D::Slave
