#pragma once

#include <memory>

#include "core/time/time_interval.h"
#include "geometry/space/space_division.h"
#include "zone/host/objects/instance_zone_position.h"
#include "zone/host/zone/post_channel.h"

namespace QuarnCore::Game3D::Host {

// One cell of a zone's grid.
class ZoneSpaceCellNode : public Space::SpaceCellNode<InstanceZonePosition> {
 public:
  ZoneSpaceCellNode(int32_t cx, int32_t cy);

  // The area that is bound to it, or none.
  ZoneArea* Area = nullptr;

  IPostChannel& Channel() const { return *channel; }
  int32_t PlayerCount() const { return playerCount; }
  // In it and around it, as of the last count.
  int32_t NearPlayerCount() const { return nearPlayerCount; }

  // The first of its present obstacles, in the order they came, for which the predicate holds.
  template <class Predicate>
  InstanceZonePosition* ForEachStaticBlockable(Predicate&& predicate) const {
    for (InstanceZonePosition* obstacle : static_list) {
      if (obstacle->IsStaticBlock() && predicate(*obstacle)) return obstacle;
    }
    return nullptr;
  }

  void OnAdded(InstanceZonePosition& obj);
  void OnRemoved(InstanceZonePosition& obj);
  void UpdateNearPlayer();
  virtual void RefreshNearPlayerCount();
  virtual void Flush();
  virtual void AddPosChange(InstanceZonePosition&) {}

 private:
  std::unique_ptr<IPostChannel> channel;
  ArrayList<InstanceZonePosition*> static_list;
  int32_t nearPlayerCount = 0;
  int32_t playerCount = 0;
  bool nearPlayerDirty = true;
  bool refreshPlayerDirty = true;
};

// The entry of a unit, a ground item or a blocking decoration in the grid.
class ZoneSpaceUserTag : public Space::SpaceUserTag<InstanceZonePosition> {
 public:
  using SpaceUserTag::SpaceUserTag;

  ZoneSpaceCellNode* Cell() const { return static_cast<ZoneSpaceCellNode*>(SpaceCell()); }
  void MarkPosDirty() override;
  bool HasNearPlayer() const;
};

// The grid of a zone: the general one, with channels, obstacles and the count of players for each cell.
class ZoneSpaceDivision : public Space::SpaceDivision<InstanceZonePosition> {
 public:
  explicit ZoneSpaceDivision(InstanceZone& zone);

  std::unique_ptr<SpaceCellNode> CreateSpaceCellNode(int32_t cx, int32_t cy) override;
  std::unique_ptr<SpaceUserTag> CreateUserTag(InstanceZonePosition& obj) override;
  // At the end of each step.
  virtual void Flush(InstanceZone& zone);

 private:
  TimeInterval updateTime;
};

}  // namespace QuarnCore::Game3D::Host
