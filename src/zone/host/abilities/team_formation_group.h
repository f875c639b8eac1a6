#pragma once

#include <optional>
#include <vector>

#include "zone/data/records/unit_options.h"
#include "zone/data/vectors/vectors.h"
#include "zone/host/vocabulary.h"

namespace QuarnCore::Game3D::Host {

// One place of a formation.
class TeamMember final : public Vector::IVector3 {
 public:
  TeamMember(const Vector3& pos, float direction) : pos(pos), direction(direction) {}

  Vector3 pos;
  float direction;

  float X() const override { return pos.X; }
  float Y() const override { return pos.Y; }
  float Z() const override { return pos.Z; }
  void SetX(float value) override { pos.X = value; }
  void SetY(float value) override { pos.Y = value; }
  void SetZ(float value) override { pos.Z = value; }
  float RadiusSize() const { return 1; }
  VoxelCylinder VoxelBody() const { return {pos, RadiusSize(), 1}; }
  Ref<TeamMember> Clone() const { return New<TeamMember>(*this); }
  // Pulls it inside the region.
  void SetToExpect(const ZoneRegion& region);
};

// The places of one wave, laid out around the centre of a region.
class TeamFormationGroup {
 public:
  TeamFormationGroup(Ref<Zone::TeamFormation> data, ZoneRegion& region) : mData(std::move(data)), mRegion(region) {}

  const Ref<Zone::TeamFormation>& Data() const { return mData; }
  Zone::TeamFormation::Formation TFormation() const { return mData->TFormation; }
  ZoneRegion& Region() const { return mRegion; }
  InstanceZone& Zone() const;

  void AddPos(float x, float y, float z, float direction) { mObjects.emplace_back(Vector3(x, y, z), direction); }
  // Moves the members to their places in the plane; the heights stay.
  void ResetPos();
  // Takes the last one.
  std::optional<TeamMember> PopPos();
  void Clear() { mObjects.clear(); }

 private:
  const Ref<Zone::TeamFormation> mData;
  ZoneRegion& mRegion;
  std::vector<TeamMember> mObjects;
};

}  // namespace QuarnCore::Game3D::Host
