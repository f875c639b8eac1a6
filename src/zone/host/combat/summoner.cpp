/*
 * Puts summoned units into the zone, on the force of the summoner. Both roads ask the formula once
 * for the whole group through AllowedUnit, then choose a place for each unit and add it with
 * summonUnit. That method also sets the timer that ends the unit's life, so units added through it
 * directly expire in the same way.
 */
#include "zone/host/combat/summoner.h"

#include "geometry/cmath_random.h"
#include "geometry/vectors/vector_helper.h"
#include "zone/data/templates/template_manager.h"
#include "zone/host/combat/formula.h"
#include "zone/host/spells/instance_spell.h"
#include "zone/host/unit/instance_unit.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

Ref<UnitInfo> Summoner::AllowedUnit(InstanceUnit& summoner, const Zone::SummonUnit& summon, Text& name) {
  Ref<UnitInfo> info = zone_.Templates()->GetUnit(summon.UnitTemplateID);
  name = "";
  return zone_.Formula().TrySummonUnit(summoner, summon, info, name) ? info : nullptr;
}

InstanceUnit* Summoner::summonUnit(InstanceUnit& summoner, Ref<UnitInfo> info, const Text& name, int32_t level,
                                   const Vector3& pos, float direction) {
  if (!info) return nullptr;
  AddUnit add = ObjectRegistry::UnitRecord(std::move(info), name, summoner.Force(), level, pos, direction, &summoner);
  InstanceUnit* const unit = zone_.Objects().TryAddUnit(add);
  // `info` was moved into the record, so the life time is read from there. A life time of 0 or
  // less sets no timer.
  if (unit && add.info->LifeTimeMS > 0) {
    // The task keeps the ID and looks the unit up again, since the unit may have left the zone by
    // then. It also keeps `this`, so the summoner must live as long as the zone's delayed tasks.
    zone_.AddTimeDelayMS(add.info->LifeTimeMS, [this, id = unit->ID()](TimeTaskMS&) {
      if (InstanceUnit* stillThere = zone_.Objects().GetUnit(id)) stillThere->Health().EndLife();
    });
  }
  return unit;
}

// Neither in a hole nor in a wall, but up any slope that its summoner could walk.
Vector3 Summoner::PlaceBeside(const InstanceUnit& summoner, const Vector3& pos) const {
  const ZoneTerrain& terrain = zone_.Terrain();
  Vector3 floor = pos;
  const VoxelLayer* layer = nullptr;
  // The terrain works on a copy, so an accepted place is returned just as it was asked for.
  if (terrain.TryUpdatePos(floor, layer)) return pos;
  const float step = terrain.Terrain3D().StepIntercept();
  const Vector3 end = terrain.EndOfStraightWalk(summoner.Position(), pos, summoner.BodyHeight(), step);
  // Only the plane is compared, since a walk over a slope ends at another height. A walk that
  // stopped short puts the unit where its summoner stands.
  return Vector2(end) == Vector2(pos) ? end : summoner.Position();
}

void Summoner::unitSummonUnit(InstanceUnit& summoner, const Zone::SummonUnit& summon) {
  using Geometry::VectorHelper::MovePolar;
  Vector3 centre = summoner.Position();
  // The group gathers around a point four body sizes ahead, and each unit strays from it by a
  // drawn part of two body sizes. With a body size of 0.5 the point lies 2 ahead, and a draw of
  // 0.5 puts the unit 0.5 away from it.
  MovePolar(centre, summoner.Direction(), 4 * summoner.BodyBlockSize());
  Text name;
  const Ref<UnitInfo> info = AllowedUnit(summoner, summon, name);
  if (!info) return;
  IRandom& random = zone_.RandomN();
  for (int32_t i = 0; i < summon.Count; ++i) {
    const float angle = CMath::RandomRadians(random);
    const float distance = 2 * summoner.BodyBlockSize() * CUtils::NextFloat(random);
    const float direction = CMath::RandomRadians(random);
    Vector3 pos = centre;
    MovePolar(pos, angle, distance);
    pos = PlaceBeside(summoner, pos);
    // Sent before the unit is added, so the effect shows even where the zone takes no unit.
    zone_.PostEffect(summoner.ID(), pos, direction, summon.Effect);
    summonUnit(summoner, info, name, summon.UnitLevel, pos, direction);
  }
}

void Summoner::spellSummonUnit(InstanceSpell& spell, const Zone::SummonUnit& summon) {
  InstanceUnit& summoner = spell.LauncherOwner();
  Text name;
  const Ref<UnitInfo> info = AllowedUnit(summoner, summon, name);
  if (!info) return;
  for (int32_t i = 0; i < summon.Count; ++i) {
    // Without walkable ground near the spell, the unit appears where the summoner stands.
    const VoxelLayer* ground = zone_.Terrain().FindNearRandomMoveableNode(spell.Position(), spell.BodyBlockSize());
    const Vector3 pos = ground ? ground->UpwardCenterPos() : summoner.Position();
    // The effect goes to the place of the unit as added, and only when there is one.
    if (const InstanceUnit* unit = summonUnit(summoner, info, name, summon.UnitLevel, pos, spell.Direction())) {
      zone_.PostEffect(spell.ID(), unit->Position(), spell.Direction(), summon.Effect);
    }
  }
}

}  // namespace QuarnCore::Game3D::Host
