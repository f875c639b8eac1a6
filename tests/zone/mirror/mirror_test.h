/*
 * Gives tests of the mirror a common fixture and a check of positions. The fixture puts records
 * into the scene and makes effects whose showings in the zone are noted by name in `heard`, in the
 * order they come, until a test takes them out.
 */
#pragma once

#include <gtest/gtest.h>

#include "support/zone_mirror/test_mirror.h"

namespace QuarnCore::Game3D::Slave {

using Lines = std::vector<std::string>;
using Status = UnitActionStatus;
inline constexpr auto kByClient = Zone::SyncMode::MoveByClient_PreSkillByClient;

class MirrorTest : public testing::Test, public TestMirror {
 protected:
  // An effect of its own, whose showings become lines of `heard`.
  Ref<Zone::LaunchEffect> Effect(const std::string& name) {
    const auto effect = New<Zone::LaunchEffect>();
    // Matched by reference and not by content, so two effects with equal fields keep their own
    // names. An effect may be shown on a unit or at a point, and either adds one line.
    zone->MessageReceived.Subscribe([this, effect, name](LayerZone&, const LayerZone::Message& message) {
      const auto on_unit = As<Zone::UnitEffectEvent>(message);
      const auto at_point = As<Zone::AddEffectEvent>(message);
      if ((on_unit && on_unit->effect == effect) || (at_point && at_point->effect == effect)) heard.push_back(name);
    });
    return effect;
  }
  // Adds it to the scene, before Enter.
  template <class Record>
  Record& Place(const Ref<ArrayList<Ref<Record>>>& list, const char* name, const Vector3& pos) {
    const auto record = New<Record>();
    record->Name = name;
    record->SetPosition(pos);
    list->Add(record);
    return *record;
  }
  Lines TakeHeard() { return std::exchange(heard, {}); }

  Lines heard;
};

inline testing::AssertionResult IsAt(const LayerObject& object, const Vector3& pos) {
  // Leaves room for rounding: a distance of 0.001 passes, 0.003 fails.
  if (Vector3::Distance(object.Position(), pos) < 0.002f) return testing::AssertionSuccess();
  return testing::AssertionFailure() << "it is at " << object.X() << ", " << object.Y() << ", " << object.Z();
}

}  // namespace QuarnCore::Game3D::Slave
