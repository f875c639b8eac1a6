/*
 * Keeps a player count, a list of static obstacles and a post channel for each grid cell. An
 * object that changes cell raises the swap event, which updates both cells at once. The flush at
 * the end of a step recounts the players around changed cells at a set interval, then flushes
 * every channel. Two flags link these stages: one marks a cell whose own players changed, the
 * other allows one neighbourhood sum per cell between two flushes.
 */
#include "zone/host/space/zone_space_division.h"

#include "zone/data/settings/config.h"
#include "zone/host/runtime/zone_host_factory.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

namespace {

ZoneSpaceCellNode& ZoneCell(Space::SpaceCellNode<InstanceZonePosition>& cell) {
  // The unchecked cast relies on CreateSpaceCellNode making the grid's cells as this type.
  return static_cast<ZoneSpaceCellNode&>(cell);
}

float CellSideOf(InstanceZone& zone) {
  // With a terrain cell of 0.5 and a division size of 8, a space cell is 4 wide.
  return zone.Terrain().GridCell() * static_cast<float>(zone.SpaceDivSize());
}

}  // namespace

ZoneSpaceCellNode::ZoneSpaceCellNode(int32_t cx, int32_t cy)
    : SpaceCellNode(cx, cy), channel(ZoneHostFactory::Factory().CreateChannel(this)) {}

void ZoneSpaceCellNode::OnAdded(InstanceZonePosition& obj) {
  if (obj.Is(ObjectKind::Player)) ++playerCount, nearPlayerDirty = true;
  if (obj.StaticBlockable()) static_list.Add(&obj);
}

void ZoneSpaceCellNode::OnRemoved(InstanceZonePosition& obj) {
  if (obj.Is(ObjectKind::Player)) --playerCount, nearPlayerDirty = true;
  if (obj.StaticBlockable()) static_list.Remove(&obj);
}

void ZoneSpaceCellNode::UpdateNearPlayer() {
  if (!std::exchange(nearPlayerDirty, false)) return;
  ForEachNears([](SpaceCellNode& near) { ZoneCell(near).RefreshNearPlayerCount(); });
}

void ZoneSpaceCellNode::RefreshNearPlayerCount() {
  // A cell beside several changed ones is asked several times in a pass, and only the first call
  // does the sum.
  if (!std::exchange(refreshPlayerDirty, false)) return;
  nearPlayerCount = playerCount;
  ForEachNears([this](SpaceCellNode& near) { nearPlayerCount += ZoneCell(near).playerCount; });
}

void ZoneSpaceCellNode::Flush() {
  channel->Flush(this);
  refreshPlayerDirty = true;
}

void ZoneSpaceUserTag::MarkPosDirty() {
  SpaceUserTag::MarkPosDirty();
  if (Cell()) Cell()->AddPosChange(UserTag());
}

bool ZoneSpaceUserTag::HasNearPlayer() const {
  // The cell's own count is current at once, while the near count waits for the interval, so a
  // player entering this very cell is noticed without delay.
  return Cell() && (Cell()->PlayerCount() > 0 || Cell()->NearPlayerCount() > 0);
}

// The base is sized from the terrain, so the zone's terrain must have its world before the grid is
// built.
ZoneSpaceDivision::ZoneSpaceDivision(InstanceZone& zone)
    : SpaceDivision(zone.Terrain().Terrain3D().TotalSizeX, zone.Terrain().Terrain3D().TotalSizeY, CellSideOf(zone),
                    CellSideOf(zone)),
      updateTime(zone.CFG().SPACE_UPDATE_NEAR_PLAYER_INTERVAL) {
  OnObjectSwapped.Subscribe([](SpaceUserTag* tag, SpaceCellNode* now, SpaceCellNode* old) {
    if (now) ZoneCell(*now).OnAdded(tag->UserTag());
    if (old) ZoneCell(*old).OnRemoved(tag->UserTag());
  });
}

std::unique_ptr<ZoneSpaceDivision::SpaceCellNode> ZoneSpaceDivision::CreateSpaceCellNode(int32_t cx, int32_t cy) {
  return std::make_unique<ZoneSpaceCellNode>(cx, cy);
}

std::unique_ptr<ZoneSpaceDivision::SpaceUserTag> ZoneSpaceDivision::CreateUserTag(InstanceZonePosition& obj) {
  return std::make_unique<ZoneSpaceUserTag>(obj);
}

void ZoneSpaceDivision::Flush(InstanceZone& zone) {
  if (updateTime.Update(zone.UpdateIntervalMS())) {
    ForEachSpaceCellNodes([](SpaceCellNode& cell) { ZoneCell(cell).UpdateNearPlayer(); });
  }
  // A separate loop, because flushing rearms the recount flag: in a single loop, a cell already
  // flushed could be summed again for a later neighbour.
  ForEachSpaceCellNodes([](SpaceCellNode& cell) { ZoneCell(cell).Flush(); });
}

}  // namespace QuarnCore::Game3D::Host
