#pragma once

#include "geometry/shapes/bounding_box.h"
#include "zone/data/scene/scene_objects.h"
#include "zone/mirror/objects/layer_entity.h"

namespace QuarnCore::Game3D::Slave {

// The copy of something that the scene's editor placed. Scene events may switch it and change its tag.
class LayerFlag : public LayerObject {
 public:
  Text Name;
  bool Enable;
  Text Tag;

  const Ref<Editor::SceneObjectData>& EditorData() const { return data_; }
  Text DisplayName() const override { return Name; }
  float BodyBlockSize() const override { return 0; }
  float BodyHeight() const override { return data_->Height; }
  virtual const IZoneShape* ZoneShape() const { return nullptr; }
  std::string ToString() const { return Name.value_or(""); }

  // Once all flags of the scene exist.
  virtual void OnInit() {}

 protected:
  LayerFlag(Ref<Editor::SceneObjectData> data, LayerZone& parent);

 private:
  const Ref<Editor::SceneObjectData> data_;
};

template <class Record>
class LayerFlagOf : public LayerFlag {
 public:
  LayerFlagOf(const Ref<Record>& data, LayerZone& parent) : LayerFlag(data, parent), Data(data) {}

  const Ref<Record> Data;
};

using LayerEditorUnit = LayerFlagOf<Editor::UnitData>;
using LayerEditorItem = LayerFlagOf<Editor::ItemData>;
using LayerEditorRegion = LayerFlagOf<Editor::RegionData>;
using LayerEditorPoint = LayerFlagOf<Editor::PointData>;

// Blocks the way while it is enabled, if its record says so.
class LayerEditorDecoration : public LayerFlagOf<Editor::DecorationData>, public ILayerZoneEntity {
 public:
  LayerEditorDecoration(const Ref<Editor::DecorationData>& flag, LayerZone& parent);

  float W() const { return Data->W; }
  float H() const { return Data->H; }
  Vector3 Position() const override { return mPos; }
  float BodyBlockSize() const override { return Data->Radius(); }
  float RadiusSize() const override { return BodyBlockSize(); }
  float BodyHeight() const override { return Data->Height; }
  bool IsStaticBlock() const override { return Enable && Data->Blockable; }
  const IZoneShape* ZoneShape() const override { return zoneShape.get(); }
  virtual bool Touch(const LayerUnit& u) const;

  void OnInit() override;
  // After Enable was switched.
  virtual void DecorationChanged() {}

 private:
  const Ref<IZoneShape> zoneShape;
};

// Owns the cells of the space index that it covers; a later area takes them from an earlier one.
class LayerEditorArea : public LayerFlagOf<Editor::AreaData> {
 public:
  using LayerFlagOf::LayerFlagOf;

  // Around its whole cells; around the record's rectangle where the zone has no index.
  Geometry::BoundingBox AABB;

  float W() const { return Data->W; }
  float H() const { return Data->H; }
  void OnInit() override;
};

}  // namespace QuarnCore::Game3D::Slave
