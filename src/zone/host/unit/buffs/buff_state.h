#pragma once

#include <memory>
#include <string_view>

#include "core/time/time_expire.h"
#include "core/time/time_interval.h"
#include "zone/data/helpers/popup_key_frames.h"
#include "zone/data/messages/sync/client_struct.h"
#include "zone/data/templates/buff_template.h"
#include "zone/host/zone/add_records.h"

namespace QuarnCore::Game3D::Host {

// One buff on one unit.
class BuffState : public std::enable_shared_from_this<BuffState> {
 public:
  static constexpr std::string_view EndResult_ByTimeUp = "time_up";
  static constexpr std::string_view EndResult_ByReplaced = "replaced";
  static constexpr std::string_view EndResult_ByClientRemoved = "client_removed";
  static constexpr std::string_view EndResult_ByCatgoryExclusive = "catgory_exclusive";
  static constexpr std::string_view EndResult_ByCode = "code";
  static constexpr std::string_view EndResult_ByDead = "dead";

  BuffState(InstanceUnit& owner, const AddBuff& add);
  virtual ~BuffState();

  Any Tag;  // free for the game

  const Ref<BuffTemplate>& Data() const { return mData; }
  int32_t ID() const { return mData->ID; }
  InstanceUnit& Owner() const { return *mOwner; }
  // It may have left the zone.
  InstanceUnit& Sender() const { return *sender; }
  uint32_t SenderID() const;
  bool IsEquip() const { return mData->IsEquip; }
  int32_t BuffLevel() const { return buff_level; }
  // From 0.
  uint8_t OverlayLevel() const { return overlay_level; }
  int32_t LifeTimeMS() const { return total_time; }
  int32_t PassTimeMS() const { return passtime; }
  // Both tell the client.
  void AddLifeTimeMS(int32_t timeMS);
  void SetPassTimeMS(int32_t timeMS);
  void SyncBuffChange() const;
  Zone::ClientStruct::UnitBuffStatus GetStatus() const;

  // For the unit's list. A buff that is ended in the middle of its start or update does nothing more of it.
  virtual void OnStart();
  virtual void OnUpdate();
  // Whether it is due to end.
  virtual bool IsEnd() const;
  // The successor is the buff that takes its place, if that is why it ends. Only a deed sets off the end frame then.
  virtual void OnEnd(std::string_view reason, const AddBuff* successor);
  // For one that is given while the old one stands. It keeps the beat, but for a deed's that hits at once.
  void GoOnFrom(const BuffState& old);
  bool HasEnded() const { return ended_; }
  bool IsOfDeath() const { return of_death_; }

 private:
  void doKeyFrame(const Ref<BuffTemplate::KeyFrame>& frame);
  void FireDueFrames();
  void HoldFlags();
  void ReleaseFlags();
  void FitOwner();

  const Ref<BuffTemplate> mData;
  const Ref<InstanceUnit> mOwner;
  const Ref<InstanceUnit> sender;
  MultiTimeLine::Countdown st_stun, st_invisible, st_invincible, st_silent;
  TimeInterval interval;
  GameData::Helper::PopupKeyFrames<BuffTemplate::KeyFrame> keyframes;
  int32_t total_time;
  int32_t passtime;
  const int32_t buff_level;
  const Origin from_;
  const uint8_t overlay_level;
  const bool of_death_;
  bool ended_ = false;
};

}  // namespace QuarnCore::Game3D::Host
