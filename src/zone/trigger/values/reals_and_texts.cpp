/*
 * Adds nodes that yield a real number or a text to the catalogue of trigger nodes. Each chain
 * gives a node's name, menu texts, sentence and inputs, then a lambda that works out the answer
 * from the scope and the inputs, in the order in which the inputs were listed. Braces in a
 * sentence name its inputs, so both spellings must agree.
 */
#include "geometry/cmath.h"
#include "zone/trigger/bases/catalogue.h"

namespace QuarnCore::GameData::EventTrigger {
namespace {

// On the ground plane; the angle is in radians.
float GroundAngle(const Vector3& a, const Vector3& b) {
  // Only X and Y go in, so a difference in height leaves the angle as it is.
  return CMath::GetDegree(a.X, a.Y, b.X, b.Y);
}
float GroundDistance(const Vector3& a, const Vector3& b) {
  // (0, 0, 0) and (3, 4, 12) are measured as (0, 0) and (3, 4): the height of 12 does not count.
  return CMath::GetDistance(a.X, a.Y, b.X, b.Y);
}

void AddMeasures(Catalogue& nodes) {
  // Both unit nodes below share these inputs; swapping them in one list swaps `a` and `b` in its
  // lambda.
  const auto unitA = Unit("UnitA", "单位A");
  const auto unitB = Unit("UnitB", "单位B");
  nodes
      .Nested<ZoneRealValue>({"GetTowUnitAngle2D", "获得两个单位的夹角(弧度)", "2单位", "GetDirect({UnitA}, {UnitB})"},
                             unitA, unitB)
      .Gives([](auto&, auto& a, auto& b) { return GroundAngle(a->Position(), b->Position()); });
  nodes
      .Nested<ZoneRealValue>({"GetTowUnitDistance2D", "获得两个单位的距离", "2单位", "GetDistance({UnitA}, {UnitB})"},
                             unitA, unitB)
      .Gives([](auto&, auto& a, auto& b) { return GroundDistance(a->Position(), b->Position()); });

  const auto point1 = Position("P1", "点1");
  const auto point2 = Position("P2", "点2");
  nodes
      .Nested<ZoneRealValue>({"GetTowPosAngle", "获得两个点的夹角(弧度)", "2点", "GetDirect({P1}, {P2})"}, point1,
                             point2)
      .Gives([](auto&, auto& a, auto& b) { return GroundAngle(a, b); });
  nodes
      .Nested<ZoneRealValue>({"GetTowPosDistance", "获得两个点的距离", "2点", "GetDistance({P1}, {P2})"}, point1,
                             point2)
      .Gives([](auto&, auto& a, auto& b) { return GroundDistance(a, b); });
}

void AddTexts(Catalogue& nodes) {
  // The register is read at each evaluation, so the node gives the message that is the last one at
  // that moment.
  nodes
      .Nested<ZoneStringValue>(
          {"ZoneLastRecvMessage", "最后接收到的消息(从服务器)", "场景", "最后从服务器接收到的消息"})
      .Gives([](auto& scope) { return scope.Zone().Registers().LastRecvMessageR2B; });
  nodes.Nested<ZoneStringValue>({"ZoneLastSentMessage", "最后发送到的消息(到服务器)", "场景", "最后发送到服务器的消息"})
      .Gives([](auto& scope) { return scope.Zone().Registers().LastSentMessageB2R; });
  nodes.Nested<ZoneStringValue>({"UnitName", "单位名字", "单位", "单位({Unit})名字"}, Unit())
      .Gives([](auto&, auto& unit) { return unit->Name(); });
  nodes
      .Nested<ZoneStringValue>({"ItemName", "物品名字", "物品", "物品({Item})名字"},
                               Given("Item", "物品", Make<ItemValue, "NA">))
      .Gives([](auto&, auto& item) { return item->Name(); });
  // UUID() is asked of a player, hence the narrowing to IZonePlayer before the lambda.
  nodes
      .Nested<ZoneStringValue>({"PlayerUUID", "玩家UUID", "单位", "玩家单位({Unit})UUID"},
                               Unit("Unit", "玩家单位").As<IZonePlayer>())
      .Gives([](auto&, auto& player) { return player->UUID(); });
}

}  // namespace

void AddRealsAndTexts(Catalogue& nodes) {
  AddMeasures(nodes);
  AddTexts(nodes);
}

}  // namespace QuarnCore::GameData::EventTrigger
