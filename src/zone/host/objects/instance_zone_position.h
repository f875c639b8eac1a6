#pragma once

#include <optional>

#include "core/pools/collection_pool.h"
#include "reflection/statistics/type_alloc_recorder.h"
#include "zone/host/objects/instance_attributes.h"
#include "zone/host/objects/object_kind.h"

namespace QuarnCore::Game3D::Host {

// Anything with a place and a body in a zone: the flags of the scene, and the objects. The place is a plain field,
// because every query reads it of every neighbour. A game's own kind may replace the sizes and the shape; all that
// follows from them follows the replacement, except for the room that the terrain leaves: that is the height of `Body`.
class InstanceZonePosition : public InstanceAttributes, public virtual IZonePositionObject {
 public:
  // Of all zones: those not yet disposed, and those not yet destroyed.
  static int32_t ActiveObjectCount() { return Counted::Recorder().ActiveCount(); }
  static int32_t AllocObjectCount() { return Counted::Recorder().AllocCount(); }

  bool Is(ObjectKind kind) const { return (kinds_ & static_cast<uint16_t>(kind)) != 0; }
  // Null when it is no T.
  template <class T>
  T* AsKind() {
    return CastByKind<T>(this);
  }
  template <class T>
  const T* AsKind() const {
    return CastByKind<const T>(this);
  }

  InstanceZone& Parent() const { return *mZone.get(); }
  IZone& Zone() const final;
  AbstractCollectionPool& ObjectPool() const;
  IRandom& RandomN() const;

  float X() const { return position_->X; }
  float Y() const { return position_->Y; }
  float Z() const { return position_->Z; }
  Vector3 Position() const final { return *position_; }
  float Direction() const final { return mDirection; }
  float BodySize() const final { return BodyBlockSize(); }
  float BodyHeight() const override { return mBodyHeight; }
  // The radius that blocks movement, and the one that attacks hit.
  virtual float BodyBlockSize() const { return mBodySize; }
  virtual float BodyHitSize() const { return mBodyHitSize; }
  // A spell is a point: its waist and its top are where it is.
  float WaistZ() const { return Is(ObjectKind::Spell) ? Z() : Z() + BodyHeight() * 0.5f; }
  float TopZ() const { return Is(ObjectKind::Spell) ? Z() : Z() + BodyHeight(); }
  Vector3 WaistPosition() const final { return {X(), Y(), WaistZ()}; }
  VoxelCylinder VoxelBody() const { return {*position_, BodyBlockSize(), BodyHeight()}; }
  VoxelCylinder VoxelBodyHit() const { return {*position_, BodyHitSize(), BodyHeight()}; }
  // The footprint that touch tests use in place of the body; mostly none.
  virtual const Ref<Data::IZoneShape>& ZoneShape() const { return mZoneShape; }

  // An entity knows the layer that it stands on; for the others it is looked up. May be none.
  virtual const VoxelLayer* CurrentLayer() const;
  // Whether it can ever be a fixed obstacle, and whether it is one now.
  bool StaticBlockable() const { return mStaticBlockable; }
  virtual bool IsStaticBlock() const { return false; }

  // The zone calls this once, when it takes the object over.
  void RecordAlloc();
  // See vocabulary.h. It may be called again; an override ends with that of its base.
  virtual void ReleaseReferences();

  QUARN_DESCRIBED(InstanceZonePosition);

 protected:
  // `position` is the derived class's own, which it need not have constructed yet.
  InstanceZonePosition(InstanceZone& zone, const Vector3* position);
  void KeepPositionAt(const Vector3& position) { position_ = &position; }
  void MarkKind(ObjectKind kind) { kinds_ |= static_cast<uint16_t>(kind); }
  void Disposing() override;

  float mDirection = 0;
  float mBodySize = 0;
  float mBodyHitSize = 0;
  float mBodyHeight = 0;
  Ref<Data::IZoneShape> mZoneShape;
  bool mStaticBlockable = false;

 private:
  using Counted = CountedAs<"InstanceZonePosition">;

  uint16_t kinds_ = 0;
  const Vector3* position_;
  const Ref<InstanceZone> mZone;  // counted, so that an object that someone still holds can be read
  std::optional<Counted> counted_;
};

}  // namespace QuarnCore::Game3D::Host
