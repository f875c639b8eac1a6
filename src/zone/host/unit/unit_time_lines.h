#pragma once

#include <array>
#include <forward_list>

#include "core/time/time_expire.h"
#include "zone/data/state/unit_time_line.h"
#include "zone/host/vocabulary.h"

namespace QuarnCore::GameData::Zone {
struct UnitSyncMultiTimeLine;
}  // namespace QuarnCore::GameData::Zone

namespace QuarnCore::Game3D::Host {

// The lines of countdowns that hold a unit stunned, silent and the like. A line is on while any of its countdowns runs,
// so effects overlap without ending each other. The client is told whenever a line has switched.
class UnitTimeLines : public GameData::Data::UnitTimeLine {
 public:
  using Countdown = MultiTimeLine::Countdown;

  explicit UnitTimeLines(InstanceUnit& unit);

  bool IsOn(Line line) const { return built_in_[line].Enable(); }
  MultiTimeLine& RegistMultiTimeLine(int32_t& index);
  MultiTimeLine& GetTimeLine(int32_t index) const { return *mMultiTimeLineGroup[index]; }
  bool IsTimeLineEnable(int32_t index) const { return GetTimeLine(index).Enable(); }
  // -1 for a line of another unit.
  int32_t GetTimeLineIndex(MultiTimeLine& line) const { return mMultiTimeLineGroup.IndexOf(&line); }

  Countdown AddTimeLineTask(int32_t index, int32_t timeMS) { return GetTimeLine(index).Add(timeMS); }
  // Ends it early; false for none, and for one that had ended.
  bool RemoveTimeLineTask(int32_t index, const Countdown& task) { return task && GetTimeLine(index).Remove(task); }
  void Clear(Line line) { built_in_[line].Clear(); }

  Countdown SetNoneBlockTimeMS(int32_t timeMS) { return AddTimeLineTask(NoneBlock, timeMS); }
  // Also offers the stun state.
  Countdown SetStunTimeMS(int32_t timeMS);
  Countdown SetInvisibleTimeMS(int32_t timeMS) { return AddTimeLineTask(Invisible, timeMS); }
  Countdown SetInvincibleTimeMS(int32_t timeMS) { return AddTimeLineTask(Invincible, timeMS); }
  Countdown SetSilentTimeMS(int32_t timeMS) { return AddTimeLineTask(Silent, timeMS); }

  void Update(int32_t intervalMS);
  // Which are on, as the clients were last told; none when all are off.
  Ref<Zone::UnitSyncMultiTimeLine> GetSyncLines() const;

 private:
  Ref<Zone::UnitSyncMultiTimeLine> DescribeLines() const;

  InstanceUnit& unit_;
  std::array<MultiTimeLine, kBuiltIn> built_in_;
  std::forward_list<MultiTimeLine> registered_;
  ArrayList<MultiTimeLine*> mMultiTimeLineGroup;
  ArrayList<bool> mMultiTimeLineSync;  // as the client knows them
};

}  // namespace QuarnCore::Game3D::Host
