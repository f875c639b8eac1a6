/*
 * Checks that regions, areas and portals tell truthfully who enters and leaves, however quickly a
 * unit is moved, killed, removed or shut out. The main test plays all sequences of one to three
 * deeds, each in a zone of its own, and compares what the handlers were told with where the unit
 * stands at the end. In the later tests a handler itself moves or removes the unit or closes a
 * flag while the event is being told.
 */
#include <map>

#include "support/zone_host/zone_test.h"
#include "zone/data/scene/scene_abilities.h"
#include "zone/data/scene/scene_objects.h"
#include "zone/host/flags/zone_area.h"
#include "zone/host/flags/zone_region.h"

namespace QuarnCore::Game3D::Host {
namespace {

constexpr Vector3 kInside{20, 20, 0}, kOutside{50, 50, 0}, kPortal{44, 12, 0};
// The index is the number that Do takes, so the order must match its cases; 5 and 6 both fall to
// its default, where only 6 switches on.
constexpr const char* kDeeds[] = {"in", "out", "death", "removal", "portal", "off", "on"};
constexpr int kDeedCount = std::size(kDeeds);

// A region and an area at one place, a portal that leads there, and what both places tell.
class Places : public TestZone {
 public:
  Places() {
    Unit(1).DeadTimeMS = 60'000;
    const auto portal = New<Editor::UnitTransportAbilityData>();
    portal->NextPosition = "region";
    portal->AcceptUnitTypeForAll = portal->AcceptForceForAll = true;
    Region("portal", kPortal, 3).Abilities->Add(portal);
    Region("region", kInside, 4);
    Area("area", kInside, 7, 7);
    Watch<ZoneRegion>("region");
    Watch<ZoneArea>("area");
    unit_ = &Add(1, 1, kOutside);
    Step();
  }

  void Do(int deed) {
    switch (deed) {
      case 0:
        unit_->Transport(kInside);
        break;
      case 1:
        unit_->Transport(kOutside);
        break;
      case 2:
        unit_->Kill();
        break;
      case 3:
        // The old unit may still be a key in inside_, but Lies only compares such pointers and
        // never follows them.
        unit_->RemoveFromParent(), unit_ = &Add(1, 1, kOutside);
        break;
      case 4:
        unit_->Transport(kPortal);
        break;
      default:
        for (InstanceFlag* place : places_) place->SetEnable(deed == 6);
    }
  }

  // What the places were told that isn't so; empty when all is right.
  std::string Lies() const {
    std::string lies;
    for (const InstanceFlag* place : places_) {
      const auto& inside = inside_.at(place);
      for (const auto& [unit, times] : inside) {
        if (times != 0 && unit != unit_) lies += *place->Name() + " keeps one who has gone; ";
      }
      // A corpse counts as there, since only its place is asked. X alone tells the three places
      // apart (20, 50 and 44), but the portal must set the unit down at exactly 20.
      const bool isThere = place->Enable() && unit_->Position().X == kInside.X;
      // A recorded count is 1 inside and 0 outside, so it compares directly with isThere. One who
      // never entered has no record and must not be there.
      if (inside.contains(unit_) ? inside.at(unit_) != isThere : isThere) {
        lies += *place->Name() + (isThere ? " misses one; " : " keeps one; ");
      }
    }
    return lies + told_;
  }

 private:
  template <class Flag>
  void Watch(const std::string& name) {
    auto& place = *zone().Flags().getFlagAs<Flag>(name);
    places_.push_back(&place);
    // Makes an empty record, since Lies uses at(), which would throw for a place that nobody has
    // entered.
    inside_[&place];
    place.OnUnitEnter.Subscribe([this](Flag& flag, InstanceUnit& unit) {
      if (inside_[&flag][&unit]++ != 0) told_ += *flag.Name() + " is entered twice; ";
      if (!flag.Enable()) told_ += *flag.Name() + " is entered while it is off; ";
    });
    place.OnUnitLeave.Subscribe([this](Flag& flag, InstanceUnit& unit) {
      if (inside_[&flag][&unit]-- != 1) told_ += *flag.Name() + " is left by one who wasn't there; ";
    });
  }

  std::vector<InstanceFlag*> places_;
  std::map<const InstanceFlag*, std::map<const InstanceUnit*, int>> inside_;
  std::string told_;
  InstanceUnit* unit_ = nullptr;
};

TEST(Traffic, WhoIsToldToBeInsideIsInside) {
  for (int count = 1, all = kDeedCount; count <= 3; ++count, all *= kDeedCount) {
    // Each deed but the last is followed by the next at once, or later.
    for (int code = 0; code < all << (count - 1); ++code) {
      Places places;
      std::string story;
      for (int i = 0, rest = code >> (count - 1); i < count; ++i, rest /= kDeedCount) {
        const bool isAtOnce = code >> i & 1;
        places.Do(rest % kDeedCount);
        story += std::string(kDeeds[rest % kDeedCount]) + (isAtOnce && i < count - 1 ? " and at once " : ", ");
        // The bit read for the last deed already belongs to the digits, so the last one waits in
        // any case.
        if (!isAtOnce || i == count - 1) places.RunFor(1100);
      }
      places.RunFor(1100);
      EXPECT_EQ(places.Lies(), "") << story;
    }
  }
}

using TrafficTest = ZoneTest;

TEST_F(TrafficTest, WhoClosesThePlaceBehindHimIsTheLastToEnter) {
  Unit(1);
  Region("region", {20, 20, 0}, 4);
  Area("area", {20, 20, 0}, 7, 7);
  std::string told;
  const auto close = [&](InstanceFlag& flag, InstanceUnit&) {
    told += *flag.Name() + " ";
    flag.SetEnable(false);
  };
  zone().Flags().getFlagAs<ZoneRegion>("region")->OnUnitEnter.Subscribe(close);
  zone().Flags().getFlagAs<ZoneArea>("area")->OnUnitEnter.Subscribe(close);
  // Five stand within both places, but the first entry switches each place off, so the other four
  // must not be told.
  for (int i = 0; i < 5; ++i) Add(1, 1, {18 + static_cast<float>(i), 20, 0});
  RunFor(2000);
  EXPECT_EQ(told, "region area ");
}

TEST_F(TrafficTest, WhoIsBroughtBackAtOnceIsThereAndCanLeaveAgain) {
  Unit(1);
  Region("trap", kInside, 2);
  Area("arena", kInside, 15, 15);
  // The corner lies in the arena but outside the trap. Each trip goes to the middle, out by the
  // trap and back by the arena's own leave handler, which adds one "leaves" and one "enters".
  const Vector3 corner = kInside + Vector3(5, 0, 0);
  std::string told;
  auto& arena = *zone().Flags().getFlagAs<ZoneArea>("arena");
  arena.OnUnitEnter.Subscribe([&](ZoneArea&, InstanceUnit&) { told += "enters "; });
  arena.OnUnitLeave.Subscribe([&](ZoneArea&, InstanceUnit& unit) {
    told += "leaves ";
    unit.Transport(corner);
  });
  zone().Flags().getFlagAs<ZoneRegion>("trap")->OnUnitEnter.Subscribe(
      [&](ZoneRegion&, InstanceUnit& unit) { unit.Transport(kOutside); });
  InstanceUnit& hero = Add(1, 1, corner);
  RunFor(1000);
  for (int i = 0; i < 2; ++i) {
    hero.Transport(kInside);
    RunFor(1200);
  }
  EXPECT_EQ(told, "enters leaves enters leaves enters ");
}

TEST_F(TrafficTest, WhoIsHeldBackOnceAtABorderIsToldToCrossItTheNextTime) {
  const Vector3 there = kInside + Vector3(8, 0, 0);
  Unit(1);
  Area("here", kInside, 7, 7), Area("there", there, 7, 7);
  std::string told;
  auto &left = *zone().Flags().getFlagAs<ZoneArea>("here"), &entered = *zone().Flags().getFlagAs<ZoneArea>("there");
  left.OnUnitLeave.Subscribe([&](ZoneArea&, InstanceUnit& unit) {
    // told is empty only at the first leave, so he is brought back once. The other area must not
    // tell of that crossing, but it must tell of the second.
    if (told.empty()) unit.Transport(kInside);
    told += "leaves ";
  });
  entered.OnUnitEnter.Subscribe([&](ZoneArea&, InstanceUnit&) { told += "enters "; });
  InstanceUnit& hero = Add(1, 1, kInside);
  RunFor(100);
  for (int i = 0; i < 2; ++i) {
    hero.Transport(there);
    Step();
  }
  Step();
  EXPECT_EQ(told, "leaves enters ");
}

TEST_F(TrafficTest, APortalTellsNobodysEntryOnceTheOtherSideHasClosedItOrRemovedHim) {
  Unit(1);
  const auto record = New<Editor::UnitTransportAbilityData>();
  record->NextPosition = "hall";
  record->AcceptUnitTypeForAll = record->AcceptForceForAll = true;
  Region("portal", kPortal, 3).Abilities->Add(record);
  Region("hall", kInside, 4);
  auto& portal = *zone().Flags().getFlagAs<ZoneRegion>("portal");
  int arrived = 0;
  // The first to arrive is removed and the second shuts the portal, which must then tell neither
  // an entry nor a leave. The third is not carried over any more, so arrived ends at 2.
  zone().Flags().getFlagAs<ZoneRegion>("hall")->OnUnitEnter.Subscribe(
      [&](ZoneRegion&, InstanceUnit& unit) { ++arrived == 1 ? unit.RemoveFromParent() : portal.SetEnable(false); });
  portal.OnUnitEnter.Subscribe([](ZoneRegion&, InstanceUnit&) { ADD_FAILURE() << "it is off, or he is gone"; });
  portal.OnUnitLeave.Subscribe([](ZoneRegion&, InstanceUnit&) { ADD_FAILURE() << "he has never entered"; });
  for (int i = 0; i < 3; ++i) Add(1, 1, kPortal);
  RunFor(2000);
  EXPECT_EQ(arrived, 2);
}

}  // namespace
}  // namespace QuarnCore::Game3D::Host
