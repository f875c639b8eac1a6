#include <benchmark/benchmark.h>

#include "support/trigger/scripts.h"
#include "support/zone_host/test_zone.h"
#include "zone/host/combat/attack_source.h"
#include "zone/host/triggers/trigger_collections.h"
#include "zone/host/unit/skills/skill_state.h"

namespace QuarnCore::Game3D::Host {
namespace {

// The ten firings of one hit on a unit with ten bound events, each of which fails its third condition: under 10 µs.
void TenFiringsOfOneHit(benchmark::State& state) {
  using Scripts::Node;
  TestZone t;
  t.Unit(1).BaseSkillID = t.MeleeSkill(10, 25);
  InstanceUnit& attacker = t.Add(1, 1, {10, 10, 0});
  InstanceUnit& target = t.Add(1, 2, {11, 10, 0});
  t.Step();

  const Any damage = Node("ZoneIntegerValue.AttributesIntegerAttribute", {{"Key", "UnitDamage"}});
  const std::vector<Any> conditions = {
      Node("ZoneBooleanValue.UnitIsAlived"),
      Node("BooleanValue.IntegerComparison", {{"Value1", damage}, {"Value2", 25}}),
      Node("BooleanValue.IntegerComparison", {{"Value1", Node("ZoneIntegerValue.UnitHP")}})};
  ZoneEditor::EventTriggerCollection::Events events;
  for (int i = 0; i < 10; ++i) {
    events.Add(Scripts::EventOf(
        {.name = FormatText("Event{0}", i), .triggers = {Node("BindingUnitDamaged")}, .conditions = conditions}));
  }
  const auto group = New<ZoneEditor::UnitEventTriggerCollection>(target, 1);
  group->Bind(events);

  AttackSource source(Required(attacker.Skills().GetSkillState(10)), TestZone::Attack(25));
  for (auto _ : state) target.OnDamage(target, attacker, 25, source);
  group->Dispose();
}
BENCHMARK(TenFiringsOfOneHit)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace QuarnCore::Game3D::Host
