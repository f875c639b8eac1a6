/*
 * Lays pairs of buffs on one unit and checks that its sizes, states and skills follow from the
 * buffs still standing, in the zone and at a client alike. Play() drives the unit and, beside it,
 * a small model: standing_ lists the buffs that should hold, and Ends() strikes them out. At set
 * moments Expected() turns the model into a line of text, and Tell() writes such a line from the
 * zone's unit and from the client's copy.
 */
#include <algorithm>

#include "support/zone_host/onlooker.h"
#include "support/zone_host/zone_test.h"
#include "zone/mirror/unit/layer_unit.h"

namespace QuarnCore::Game3D::Host {
namespace {

// Stun, hiding, invincibility and silence are each carried by two buffs, as Dazed and Curse both
// stun, so that one can end while the other still gives the effect. kAllBuffs is one past the last
// and bounds the loops.
enum TestBuff { Big = 1, Giant, Wolf, Bear, Dazed, Hidden, Shielded, Hushed, Ring, Curse, Bond, Twin, kAllBuffs };
enum class Ending { Time, Removal, Purge, Death, CasterLeaves };

// Two buffs overlap on a unit, until something ends one or both of them early.
struct Overlap {
  int32_t first, second;
  bool isSecondLonger;
  Ending end;
};
std::ostream& operator<<(std::ostream& out, const Overlap& row) {
  return out << row.first << (row.isSecondLonger ? " under a longer " : " under a shorter ") << row.second << ", end "
             << static_cast<int32_t>(row.end);
}

class StandingBuffsTest : public ZoneTest {
 protected:
  StandingBuffsTest() {
    Unit(1).RebirthTimeMS = 200;
    Unit(1).BaseSkillID = MeleeSkill(1, 1);
    for (const int32_t skill : {2, 3}) Unit(1).Skills->Add(MeleeSkill(skill, 1));
    for (const int32_t skill : {4, 10, 11, 20}) MeleeSkill(skill, 1);
    Unit(2);
    Buff(Big).BodySize = 2;
    Buff(Big).BodyHitSize = 3;
    Buff(Giant).BodySize = 4;
    Buff(Wolf).UnitChangeSkills = Buff(Bear).UnitChangeSkills = true;
    Buff(Wolf).UnitBaseSkillID = New<Zone::LaunchSkill>(10);
    Buff(Wolf).UnitSkills->Add(New<Zone::LaunchSkill>(11));
    Buff(Bear).UnitBaseSkillID = New<Zone::LaunchSkill>(20);
    Buff(Bear).UnitKeepSkillsID->Add(2);
    Buff(Dazed).MakeStun = Buff(Curse).MakeStun = true;
    Buff(Hidden).IsInvisible = Buff(Twin).IsInvisible = true;
    Buff(Shielded).IsInvincible = Buff(Ring).IsInvincible = true;
    Buff(Hushed).IsSilent = Buff(Bond).IsSilent = true;
    Buff(Ring).IsEquip = true;
    Buff(Curse).IsRemoveOnOwnerDead = false;
    Buff(Bond).IsRemoveOnSenderRemoved = true;
    Buff(Twin).IsDuplicating = true;
  }

  // Moves the zone and the client forward by the same time. The exchange empties Events, so each
  // event is handed over once.
  void Tick(Onlooker& client) {
    Step();
    for (const auto& evt : std::exchange(Events, {})) client.HandToLayer(evt);
    client.BeginUpdate(kStepMS);
    client.Update();
  }
  void Play(const Overlap& row, Onlooker& client);

  // ---- What should stand, the newest last ----

  struct Standing {
    int32_t buff;
    bool isOfOne;  // of the two casters
    int32_t endMS;
  };
  template <class Test>
  void Ends(Test test) {
    std::erase_if(standing_, [&](const Standing& it) { return test(it, Buff(it.buff)); });
  }
  // The newer of Wolf and Bear decides the skills, because standing_ is walked from the oldest on
  // and a later one overwrites. Sizes take the largest instead: Big and Giant together give a body
  // of 4 and a hit size of 3. With no size from a buff, 0.5 is expected.
  std::string Expected(bool coolsDown) {
    float body = 0, hit = 0;
    std::string skills = coolsDown ? "1 2(cools) 3(off) 4 " : "1 2 3(off) 4 ";
    const auto has = [&](bool BuffTemplate::*effect) {
      return std::ranges::any_of(standing_, [&](const Standing& it) { return Buff(it.buff).*effect; });
    };
    for (const Standing& it : standing_) {
      body = std::max(body, Buff(it.buff).BodySize);
      hit = std::max(hit, Buff(it.buff).BodyHitSize);
      if (it.buff == Wolf) skills = "10 11 ";
      if (it.buff == Bear) skills = coolsDown ? "20 2(cools) " : "20 2 ";
    }
    return Tell(body > 0 ? body : 0.5f, hit > 0 ? hit : 0.5f, has(&BuffTemplate::MakeStun),
                !has(&BuffTemplate::IsInvisible), has(&BuffTemplate::IsInvincible), has(&BuffTemplate::IsSilent)) +
           skills;
  }

  // ---- What does, in the zone or at its client ----

  static std::string Tell(float body, float hit, bool stunned, bool visible, bool invincible, bool silent) {
    return FormatText("{0} {1}{2}{3}{4}{5}: ", body, hit, stunned ? " stunned" : "", visible ? "" : " hidden",
                      invincible ? " invincible" : "", silent ? " silent" : "");
  }
  // Serves the zone's unit and the client's, which share these method names; the way to a skill's
  // ID differs and is passed in.
  template <class T, class Skills, class IdOf>
  static std::string Tell(const T& unit, const Skills& skills, IdOf idOf) {
    std::string all = Tell(unit.BodyBlockSize(), unit.BodyHitSize(), unit.IsStun(), unit.IsVisible(),
                           unit.IsInvincible(), unit.IsSilent());
    for (const auto& skill : skills) {
      all += FormatText("{0}{1}{2} ", idOf(*skill), skill->IsCD() ? "(cools)" : "", skill->IsActive() ? "" : "(off)");
    }
    return all;
  }

  std::vector<Standing> standing_;
};

void StandingBuffsTest::Play(const Overlap& row, Onlooker& client) {
  InstanceUnit &unit = Add(1, 1, {20, 20, 0}), &one = Add(2, 1, {40, 20, 0}), &other = Add(2, 1, {20, 40, 0});
  Tick(client);
  unit.Skills().AddSkill(zone().Templates()->GetSkill(4), false);
  // The 60 seconds outlast the run, so in the model only death takes this cooldown away.
  unit.Skills().StartSkillCD(2, 60'000);
  unit.Skills().SetSkillActive(3, false, false);
  bool coolsDown = true;

  const auto give = [&](int32_t id, InstanceUnit& caster, int32_t fromMS, int32_t lifeMS) {
    AddBuff add;
    add.template_ = zone().Templates()->GetBuff(id);
    add.sender = id == Ring ? &unit : &caster;
    add.lifeTimeMS = lifeMS;
    unit.Buffs().AddBuff(add);
    // A buff given again replaces itself unless it is duplicating. Big until 400, followed at 100
    // by Big for 150 ms, leaves one entry that ends at 250, while two Twins stand side by side.
    Ends([&](const Standing& it, const BuffTemplate& data) { return it.buff == id && !data.IsDuplicating; });
    standing_.push_back({id, &caster == &one, id == Ring ? INT32_MAX : fromMS + lifeMS});
  };
  const auto bring = [&] {
    switch (row.end) {
      case Ending::Time:
        return;
      case Ending::Removal:
        unit.RemoveBuff(row.first);
        return Ends([&](const Standing& it, auto&) { return it.buff == row.first; });
      case Ending::Purge:
        unit.ClearBuffs();
        return Ends([](auto&, const BuffTemplate& data) { return !data.IsEquip; });
      case Ending::Death:
        coolsDown = false;
        unit.Kill();
        return Ends([](auto&, const BuffTemplate& data) { return !data.IsEquip && data.IsRemoveOnOwnerDead; });
      case Ending::CasterLeaves:
        // Bond goes only if its caster was this one. Where both buffs are Bond, the second has
        // replaced the first and belongs to the other caster, so it stays.
        one.RemoveFromParent();
        return Ends(
            [](const Standing& it, const BuffTemplate& data) { return it.isOfOne && data.IsRemoveOnSenderRemoved; });
    }
  };

  // The moments are met by equality, so kStepMS must divide 50, or some would be passed over in
  // silence. Left to time, both buffs stand at 150, a shorter second is gone by 300 and the first
  // by 550. By 900 nothing may be left.
  for (int32_t timeMS = 0; timeMS < 950; timeMS += kStepMS) {
    if (timeMS == 0) give(row.first, one, timeMS, 400);
    if (timeMS == 100) give(row.second, other, timeMS, row.isSecondLonger ? 600 : 150);
    if (timeMS == 200) bring();
    if (timeMS == 750) {
      unit.RemoveBuff(Ring);
      // The latest end by time is 100 + 600 = 700, so only a Ring can still be listed here.
      standing_.clear();
    }
    Tick(client);
    // Tick has moved the clock on by kStepMS, so a buff that ends at 400 is struck out after the
    // tick that reaches 400.
    Ends([&](const Standing& it, auto&) { return it.endMS <= timeMS + kStepMS; });
    if (timeMS != 150 && timeMS != 300 && timeMS != 550 && timeMS != 900) continue;
    const std::string is = Tell(unit, unit.Skills().SkillStatus(), [](const SkillState& skill) { return skill.ID(); });
    const auto shown = client.Layer().Objects().GetUnit(unit.ID());
    EXPECT_EQ(is, Expected(coolsDown)) << row << ", after " << timeMS;
    EXPECT_EQ(Tell(*shown, shown->GetSkillStatus(), [](const auto& skill) { return skill.Data->ID; }), is)
        << row << ", after " << timeMS;
  }
  for (InstanceUnit* const gone : {&unit, &one, &other}) {
    // A caster that left during the run must not be removed again.
    if (gone->Enable()) gone->RemoveFromParent();
  }
}

TEST_F(StandingBuffsTest, MakeTheirBearerWhatHeIsWhicheverEndsFirstAndLeaveNoTrace) {
  Onlooker client(*this);
  for (int32_t first = 1; first < kAllBuffs; ++first) {
    for (int32_t second = 1; second < kAllBuffs; ++second) {
      for (const bool isSecondLonger : {false, true}) {
        for (const Ending end : {Ending::Time, Ending::Removal, Ending::Purge, Ending::Death, Ending::CasterLeaves}) {
          // One zone and one client serve all 12 * 12 * 2 * 5 = 1440 runs, so a failed run could
          // upset those after it. The first failure therefore skips the rest.
          if (!HasFailure()) Play({first, second, isSecondLonger, end}, client);
        }
      }
    }
  }
  client.Dispose();
}

}  // namespace
}  // namespace QuarnCore::Game3D::Host
