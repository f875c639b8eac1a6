/*
 * Checks how a unit's skill list changes while it stands in the zone: skills added, removed or
 * switched off, and cooldowns cut short. Place() comes first in each test, since it sets the
 * pointer they work through. Listeners and skill states show a change at once, while the events
 * for clients are read after a Step.
 */
#include "support/zone_host/zone_test.h"
#include "zone/data/messages/events/player_events.h"

namespace QuarnCore::Game3D::Host {
namespace {

class SkillListTest : public ZoneTest {
 protected:
  // It has the base skill 1 and the skill 2; the template 3 is free.
  SkillListTest() {
    Unit(1).BaseSkillID = MeleeSkill(1, 1);
    Unit(1).Skills->Add(MeleeSkill(2, 1));
    MeleeSkill(3, 1);
  }
  // The events are cleared after the Step, so that those of the unit's arrival do not enter the
  // counts in the tests.
  void Place() {
    unit = &Add(1, 1, {10, 10, 0});
    Step();
    Events.clear();
  }
  auto Note(const char* what) {
    return [this, what](InstanceUnit&, SkillState& skill) { heard += FormatText("{0}{1} ", what, skill.ID()); };
  }

  InstanceUnit* unit = nullptr;
  std::string heard;
};

TEST_F(SkillListTest, AdditionsAndRemovalsReachListenersAndClients) {
  Place();
  unit->OnSkillAdded.Subscribe(Note("+"));
  unit->OnSkillRemoved.Subscribe(Note("-"));
  unit->OnSkillChanged.Subscribe([&](InstanceUnit&, SkillState* base, const ArrayList<Ref<SkillState>>& all) {
    heard += FormatText("{0} of {1} ", base ? base->ID() : 0, all.Count());
  });
  UnitSkills& skills = unit->Skills();
  const Ref<SkillTemplate> free = DataRoot->Templates()->GetSkill(3);
  EXPECT_TRUE(skills.AddSkill(free, false));
  EXPECT_FALSE(skills.AddSkill(free, true));
  // Without this Step both changes would fall into one step, and the client would get one list
  // instead of 3 skills and then 2.
  Step();
  EXPECT_TRUE(skills.RemoveSkill(1));
  EXPECT_FALSE(skills.RemoveSkill(1));
  // The base skill counts in the total. Once skill 1 is removed there is no base, which the
  // listener writes as 0.
  EXPECT_EQ(heard, "+3 1 of 3 -1 0 of 2 ");

  Step();
  ASSERT_EQ(Posted<Zone::PlayerSkillAddedEvent>().size(), 1u);
  EXPECT_EQ(Posted<Zone::PlayerSkillAddedEvent>()[0]->Skill, free);
  ASSERT_EQ(Posted<Zone::PlayerSkillRemovedEvent>().size(), 1u);
  EXPECT_EQ(Posted<Zone::PlayerSkillRemovedEvent>()[0]->SkillID, 1);
  std::vector<int32_t> counts;
  for (const auto& actives : Posted<Zone::PlayerSkillActiveChangedEvent>()) counts.push_back(actives->Skills->Count());
  EXPECT_EQ(counts, std::vector({3, 2}));
}

TEST_F(SkillListTest, ASkillThatIsOffIsNotLaunchedAndMayKeepItsClock) {
  Place();
  UnitSkills& skills = unit->Skills();
  for (const int32_t id : {1, 2}) {
    skills.StartSkillCD(id, 1000);
    // Skill 2 is switched off with its clock held. After 1000 ms the cooldown of skill 1 has run
    // out, while 2 still has to wait once it is on again.
    skills.SetSkillActive(id, false, id == 2);
  }
  RunFor(1000);
  EXPECT_EQ(Posted<Zone::PlayerSkillActiveChangedEvent>().size(), 1u);
  for (const int32_t id : {1, 2}) {
    EXPECT_FALSE(skills.GetSkillState(id)->TryLaunch());
    skills.SetSkillActive(id, true, false);
    EXPECT_EQ(skills.GetSkillState(id)->TryLaunch(), id == 1) << id;
  }
}

// Each pair is what skills 1 and 2 have left of 10'000 ms. A share of 0.25 leaves 7500, a pass
// time of 9000 leaves 1000, and an id the unit lacks, 99, changes nothing.
TEST_F(SkillListTest, CoolDownsAreShortenedForOneSkillOrForAll) {
  const struct {
    std::function<void(UnitSkills&)> change;
    std::pair<int32_t, int32_t> left;
  } cases[] = {
      {[](UnitSkills& s) { s.ClearSkillCD(1); }, {0, 10'000}},
      {[](UnitSkills& s) { s.ClearAllSkillCD(); }, {0, 0}},
      {[](UnitSkills& s) { s.DecreaseSkillCD(2, 3000); }, {10'000, 7000}},
      {[](UnitSkills& s) { s.DecreaseAllSkillCD(3000); }, {7000, 7000}},
      {[](UnitSkills& s) { s.DecreaseSkillCD_Pct(1, 0.5f); }, {5000, 10'000}},
      {[](UnitSkills& s) { s.DecreaseAllSkillCD_Pct(0.25f); }, {7500, 7500}},
      {[](UnitSkills& s) { s.ClearSkillCD(99); }, {10'000, 10'000}},
      {[](UnitSkills& s) { s.SetSkillPassTime(2, 9000); }, {10'000, 1000}},
  };
  Place();
  UnitSkills& skills = unit->Skills();
  const auto left = [&](int32_t id) {
    const SkillState& skill = *skills.GetSkillState(id);
    return skill.TotalCDTime() - skill.PassTime();
  };
  for (const auto& [change, expected] : cases) {
    // Both cooldowns start afresh, so no row sees what the one before it left.
    for (const int32_t id : {1, 2}) skills.StartSkillCD(id, 10'000);
    change(skills);
    EXPECT_EQ(std::pair(left(1), left(2)), expected);
  }
  Step();
  EXPECT_EQ(Posted<Zone::PlayerCDEvent>().size(), 6u);
}

}  // namespace
}  // namespace QuarnCore::Game3D::Host
