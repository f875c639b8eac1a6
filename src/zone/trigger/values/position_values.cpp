/*
 * Adds the nodes that give a position: coordinates, the place of an item, a unit or a flag, random
 * points, and points at an offset from somewhere else. NaN stands for "no position", and the
 * offset nodes that start from a position pass it on. AddOffsets is instantiated twice, once for
 * typed numbers and once for nodes. Both polar nodes end in PolarOffset, which works in the XY
 * plane.
 */
#include "core/numbers/trigonometry.h"
#include "geometry/cmath.h"
#include "geometry/cmath_random.h"
#include "zone/trigger/bases/catalogue.h"

namespace QuarnCore::GameData::EventTrigger {
namespace {

// Moves `from` by radius in the direction of the angle and keeps Z. Angle 0 points along +X and a
// growing angle turns towards +Y: from (10, 5, 2) with radius 4 and a quarter turn the sine is 1
// and the cosine 0, which gives (10, 9, 2) up to rounding. A negative radius goes the opposite
// way.
Vector3 PolarOffset(const Vector3& from, float radius, float radians) {
  // Sine, cosine and their products with the radius are in double; only the finished offset is
  // narrowed to float.
  const auto [sine, cosine] = SinCos(double{radians});
  return {from.X + static_cast<float>(cosine * radius), from.Y + static_cast<float>(sine * radius), from.Z};
}

void AddPlaces(Catalogue& nodes) {
  const auto coordinate = [](std::string_view name) { return Plain<float>(name, "").Unlabelled(); };
  nodes
      .Nested<PositionValue>({"VALUE", "值", "值", "坐标(<c color='{COLOR_CONST}'>{X},{Y},{Z}</c>)"}, coordinate("X"),
                             coordinate("Y"), coordinate("Z"))
      .Gives([](auto&, float x, float y, float z) { return Vector3(x, y, z); });
  // Same result as "VALUE", but each coordinate may be computed by a node. There is no Later(), so
  // the body still gets plain floats.
  nodes
      .Nested<PositionValue>({"VALUEVar", "值-变量", "值", "坐标({X},{Y},{Z})"}, Real("X", "坐标X", 20),
                             Real("Y", "坐标Y", 20), Real("Z", "坐标Z", 20))
      .Gives([](auto&, float x, float y, float z) { return Vector3(x, y, z); });

  nodes
      .Nested<PositionValue>({"PositionOfItem", "场景物品坐标", "功能", "({Item})坐标"},
                             Given("Item", "道具", Make<ItemValue, "NA">))
      .Gives([](auto&, auto& item) { return item->Position(); });
  nodes
      .Nested<PositionValue>({"PositionOfUnit", "单位坐标", "功能", "({Unit})坐标"},
                             Given("Unit", "单位", Make<UnitValue, "NA">))
      .Gives([](auto&, auto& unit) { return unit->Position(); });
  nodes
      .Nested<PositionValue>({"CenterOfFlag", "Flag坐标", "功能", "({Flag})坐标"},
                             Given("Flag", "Flag", Make<FlagValue, "EditorPoint">))
      .Gives([](auto&, auto& flag) { return flag->Position(); });
}

void AddRandomPlaces(Catalogue& nodes) {
  nodes
      .Nested<PositionValue>({"RandomPointInFlag", "Flag内随机点", "功能", "({Flag})内随机点"},
                             Given("Flag", "Flag", Make<FlagValue, "EditorRegion">))
      .Gives([](auto&, auto& flag) { return flag->GetRandomMovablePos(); });

  // These two draw also around "no position".
  constexpr std::string_view kAround = "坐标({Position})范围({Range})内随机";
  // Shared by the two nodes below, which differ only in the helper that draws the point.
  const auto centre = Given("Position", "坐标", Make<PositionValue, "PositionOfUnit">);
  const auto range = Real("Range", "范围", 5);
  nodes.Nested<PositionValue>({"RandomPointInRound", "半径内随机点", "功能", kAround}, centre, range)
      .Gives([](auto& scope, auto& around, float radius) {
        // The helper writes its result into this variable. The random source is the zone's own.
        Vector3 point;
        CMath::RandomPosInRound(scope.Zone().RandomN(), around, radius, point);
        return point;
      });
  nodes.Nested<PositionValue>({"RandomPointInCycle", "圆环半径内随机点", "功能", kAround}, centre, range)
      .Gives([](auto& scope, auto& around, float radius) {
        Vector3 point;
        CMath::RandomPosInCycle(scope.Zone().RandomN(), around, radius, point);
        return point;
      });

  nodes
      .Nested<PositionValue>({"RandomMoveableInRange", "相对范围内随机可移动点", "功能",
                              "相对于位置:{SrcPosition}半径:{Radius}范围内随机可移动点"},
                             Position("SrcPosition", "参照位置"), Real("Radius", "半径", 20).Later())
      .Gives([](auto& scope, auto& from, auto& radius) {
        // The radius is evaluated only if there is a position to search around.
        return from.IsNaN() ? Vector3::NaN : scope.Zone().FindNearRandomMoveablePos(from, scope.Value(radius));
      });
}

// The offsets are typed in, or for the "Var" forms nodes, which are evaluated only when there is a place to start from.
template <bool kVar>
void AddOffsets(Catalogue& nodes) {
  // The two branches return different types. That compiles because "if constexpr" drops the one
  // not taken, so each instantiation has a single return type. The `typed` start value counts only
  // for the plain form; a node starts at 20 whatever is passed.
  const auto offset = [](std::string_view name, std::string_view label, [[maybe_unused]] float typed) {
    if constexpr (kVar) {
      return Real(name, label, 20).Later();
    } else {
      return Plain(name, label, typed);
    }
  };
  // Keeps the names of the two instantiations apart: "PointWithOffset" and "PointWithOffsetVar".
  const std::string name = kVar ? "Var" : "";
  const std::string menu = kVar ? "（变量）" : "";
  const auto source = Position("SrcPosition", "参照位置");
  const auto radius = offset("Radius", "半径", 1);
  const auto angle = offset("Angle", "角度(0~360)", 0);

  nodes
      .Nested<PositionValue>({"PointWithOffset" + name, "相对坐标" + menu, "功能",
                              "相对于({SrcPosition})位置偏移({OffsetX},{OffsetY},{OffsetZ})"},
                             source, offset("OffsetX", "偏移位置X", 0), offset("OffsetY", "偏移位置Y", 0),
                             offset("OffsetZ", "偏移位置Z", 0))
      .Gives([](auto& scope, auto& from, auto& x, auto& y, auto& z) {
        // scope.Value() is applied in both forms, so it has to take a plain number as well as a
        // node. The braces guarantee that x, y and z are evaluated in this order.
        return from.IsNaN() ? Vector3::NaN : from + Vector3{scope.Value(x), scope.Value(y), scope.Value(z)};
      });
  nodes
      .Nested<PositionValue>({"PointWithPolarOffset" + name, "相对极坐标" + menu, "功能",
                              "相对于({SrcPosition})位置偏移(半径:{Radius} 角度:{Angle})"},
                             source, radius, angle)
      .Gives([](auto& scope, auto& from, auto& length, auto& degrees) {
        // Returns before the angle and the length are evaluated.
        if (from.IsNaN()) return Vector3::NaN;
        // The angle is entered in degrees, while PolarOffset takes radians: 90 becomes about
        // 1.571.
        const float radians = CMath::AngleToRadian(scope.Value(degrees));
        return PolarOffset(from, scope.Value(length), radians);
      });
  nodes
      .Nested<PositionValue>({"PointWithPolarOfUnit" + name, "单位相对极坐标" + menu, "功能",
                              "相对于单位({SrcUnit})位置朝向偏移(半径:{Radius} 角度:{Angle})"},
                             Unit("SrcUnit", "参照单位"), radius, angle)
      .Gives([](auto& scope, auto& unit, auto& length, auto& degrees) {
        const float radians = CMath::AngleToRadian(scope.Value(degrees));
        // The angle counts from the unit's heading, and both are in radians when they are added. A
        // unit at (0, 0, 0) with a heading of 1.571 faces +Y; with Radius 2 and Angle 90 the sum
        // is about 3.142 and the point is (-2, 0, 0) up to rounding. A sum beyond a full turn
        // needs no wrapping, as sine and cosine repeat.
        return PolarOffset(unit->Position(), scope.Value(length), radians + unit->Direction());
      });
}

}  // namespace

void AddPositionValues(Catalogue& nodes) {
  AddPlaces(nodes);
  AddRandomPlaces(nodes);
  AddOffsets<false>(nodes);
  AddOffsets<true>(nodes);
}

}  // namespace QuarnCore::GameData::EventTrigger
