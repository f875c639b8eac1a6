#pragma once

#include <optional>

#include "core/time/time_interval.h"
#include "zone/data/helpers/popup_key_frames.h"
#include "zone/data/messages/events/object_events.h"
#include "zone/data/messages/sync/sync_info.h"
#include "zone/data/templates/spell_template.h"
#include "zone/data/vectors/vectors.h"
#include "zone/mirror/objects/layer_object.h"

namespace QuarnCore::Game3D::Slave {

// The copy of a projectile, area, beam or bound effect. Unless the zone is forced by the server it predicts its own
// motion; either way it grows, measures its beam and plays its effects. Only the simulation ends it.
class LayerSpell : public LayerZoneObject {
 public:
  // `add` may be none.
  LayerSpell(Ref<Zone::SpellTemplate> info, const Zone::SyncSpellInfo& syn, LayerZone& parent,
             const Ref<Zone::AddSpellEvent>& add);

  const Ref<Zone::SpellTemplate> Info;
  // Each may be none, and may have left the zone.
  Ref<LayerZoneObject> Sender;
  Ref<LayerUnit> Launcher;
  Ref<LayerUnit> Target;
  std::optional<Vector3> TargetPos;

  int32_t TemplateID() const override { return Info->ID; }
  Text Name() const override { return std::nullopt; }
  Text DisplayName() const override { return Info->Name; }
  Vector3 Position() const override { return mLocalPos; }
  const Vector3& StartPos() const { return mStartPos; }
  // How far above its position it is to be drawn.
  float FloatZ() const { return mFloatZ; }
  float BodySize() const { return mDisplaySize; }
  float BodyBlockSize() const override { return mDisplaySize; }
  float BodyHeight() const override { return Info->BodyHeight; }
  // The shown length of a strip or beam.
  float Distance() const { return mDisplayDistance; }
  int32_t PassTimeMS() const { return mPassTimeMS; }

  void PreFaceTo(float x, float y);
  void PreTurnTo(float add) { mDirection += add; }
  void PreFlyTo(const Vector3& target, float speedSEC, int32_t intervalMS);
  void FlyToTargetTunning(const Vector3& target, float speedSEC, float tunningSpeedSEC, int32_t intervalMS);

  void ForceSyncPos(const Vector3& pos) override { mPos = mLocalPos = pos; }
  void OnAdded() override;
  void DoEvent(const Ref<Zone::ObjectEvent>& e) override;
  void SyncPos(const Zone::UnitSyncPos& pos) override;

 protected:
  void Disposing() override;
  void Update() override;

 private:
  // What it is bound to, or begins at; null while that is out of view, and for the kinds that are free.
  LayerZoneObject* Anchor() const;
  // Who was out of view has come back as another copy.
  template <class T>
  void Renew(Ref<T>& known) const;
  void PlaceAtAnchor();
  void PreFaceTo(const Vector3& pos) { PreFaceTo(pos.X, pos.Y); }
  void updateMotion(int32_t intervalMS);
  void Home(int32_t intervalMS);
  void updateBinding(const LayerZoneObject& object);
  void adjustPos(float min_distance);
  void updateFloatingZ();
  // Rises from 0 to 1 and falls back over its life.
  float LifeArch() const;
  void updateAOE(int32_t intervalMS);
  void updateRayTouchEnd();
  void updateLineToTarget();
  void updateKeyFrames(int32_t intervalMS);

  const Ref<Zone::LaunchSpell> launch_;
  const float mStartDirection;
  Vector3 mStartPos;
  Vector3 mLocalPos;
  std::optional<Vector::Polar2> mBindingOffset;
  float mSpeed;
  float mFloatZ = 0;
  float mDisplaySize;
  float mDistanceLimit;
  float mDisplayDistance;
  int32_t mPassTimeMS = 0;
  GameData::Helper::PopupKeyFrames<Zone::SpellTemplate::KeyFrame> mKeyFrames;
  TimeInterval mHitIntervalTicker;
};

}  // namespace QuarnCore::Game3D::Slave
