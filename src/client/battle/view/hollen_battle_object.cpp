/*
 * Ties one object of the zone's mirror to a pooled root in the scene. `Init` takes the root, finds
 * the node that carries the model and starts listening; from then on `Update` pulls place and
 * facing from the object, while its events reach the handlers through `ObjectEvent`. Effects bound
 * to the body are kept here, others by the battle. `Clear` gives the root back as it came, so that
 * both it and the view can serve another object.
 */
#include "client/battle/view/hollen_battle_object.h"

#include <numbers>

#include "client/battle/battle_mgr.h"
#include "client/battle/view/effects/effect_loader.h"
#include "client/battle/view/hollen_battle.h"
#include "client/battle/view/placement.h"
#include "engine/log/engine_log.h"
#include "engine/motion/clip_player.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"
#include "zone/data/messages/events/combat_events.h"
#include "zone/data/messages/events/object_events.h"
#include "zone/data/messages/events/unit_events.h"
#include "zone/data/records/launch_effect.h"
#include "zone/mirror/objects/layer_object.h"

namespace QuarnCore::Client::Battles {

HollenBattleObject::HollenBattleObject() {
  RegistAllObjectEvent();
}

// Runs once per view, not per `Init`: the handlers stay while it waits in the pool, and the
// subscription made in `Init` is what feeds them. They call virtual methods only when an event
// comes, after construction, so overrides are reached.
void HollenBattleObject::RegistAllObjectEvent() {
  ObjectEvent.Regist<Zone::UnitEffectEvent>([this](const auto& ev) { ObjectEvent_UnitEffectEvent(ev.effect); });
  ObjectEvent.Regist<Zone::UnitHitEvent>([this](const auto& ev) { ObjectEvent_UnitHitEvent(ev); });
  ObjectEvent.Regist<Zone::UnitDeadEvent>([this](const auto&) { ObjectEvent_UnitDeadEvent(); });
  ObjectEvent.Regist<Zone::PauseStateChangeEvent>([this](const auto& ev) { ObjectEvent_ObjectPauseEvent(ev.Pause); });
}

Ref<Engine::Transform> HollenBattleObject::Transform() const {
  return Vorn->GetTransform();
}

Ref<Engine::Transform> HollenBattleObject::ModelTransform() const {
  return ModelObject->GetTransform();
}

Ref<Engine::Transform> HollenBattleObject::HeadTransform() const {
  return Alive(HeadObject) ? HeadObject->GetTransform() : ModelTransform();
}

// ---- Its life ----

void HollenBattleObject::Init(HollenBattle& battle, Ref<LayerZoneObject> obj) {
  const Ref<SceneObject> root = battle.ObjectRootCache.Get(battle.Vorn->GetTransform());
  root->SetName("");  // the search begins with the root, and a unit may be called as the node is
  const Ref<Engine::Transform> model = FindDeep(root->GetTransform(), "Angle");
  if (!model) {
    // No member is set yet, so the root must go back here; a later `Clear` finds no Battle and
    // returns at once.
    battle.ObjectRootCache.Release(root);
    throw InvalidOperationError("The template Battle/ObjectRoot has no object Angle");
  }

  Battle = &battle;
  ZoneObject = std::move(obj);
  Vorn = root;
  ModelObject = model->Owner();
  Vorn->SetName(ZoneObject->Name().value_or(""));
  Transform()->SetLocalRotation(Quaternion::Identity);
  UpdatePosition();
  UpdateRotation();
  subscriptions_.push_back(ZoneObject->OnDoEvent.Listen([this](auto&, const auto& ev) { ObjectEvent.Handle(*ev); }));
  Engine::Guarded([&] { OnInit(); });  // a faulty model or bar must not keep the object from being shown
}

void HollenBattleObject::Update(int32_t deltaMS) {
  ObjectAction.Update(deltaMS);
  UpdatePosition();
  UpdateRotation();
  OnUpdate(deltaMS);
}

// Battle marks a view in use, so a second call does nothing. Listening ends first, so that no
// event meets a half-cleared view. `OnClear` comes while Battle and ZoneObject are still set, and
// the root goes back only after `RestoreRoot`, which needs the model and Anim.
void HollenBattleObject::Clear() {
  if (!Battle) return;
  subscriptions_.clear();
  Engine::Guarded([&] { OnClear(); });
  ObjectAction.Clear();
  ObjectEffect.Clear();
  RestoreRoot();
  std::exchange(Battle, nullptr)->ObjectRootCache.Release(Vorn);
  Vorn = ModelObject = HeadObject = nullptr;
  Anim = nullptr;
  std::exchange(ZoneObject, nullptr)->Dispose();
}

// The next object may get the root in this very frame, so nothing waits for the frame's end.
void HollenBattleObject::RestoreRoot() {
  for (const Ref<SceneObject>& part : parts_) Engine::DestroyNow(part);
  parts_.clear();
  animSpeed_ = 1;
  stands_ = false;
  if (Alive(ModelObject)) ModelTransform()->SetLocalScale(Vector3::One);
  // A player inside an attached part went with it above; one still alive belongs to the root and
  // has to start over.
  if (Alive(Anim)) {
    ShowAnimSpeed();
    Anim->Stop(0);
    PlayAnim(Anim->FirstClip, Anim->FirstClipLoops);
  }
}

void HollenBattleObject::Dispose() {
  Clear();
  Disposing();
}

// ---- Where it stands ----

Vector3 HollenBattleObject::GetIntersect(const Vector3& point, const Vector3& direct) {
  constexpr Vector3 kGroundNormal(0, 1, -1);
  const Vector3 along = Engine::DirectionOf(direct);
  return point + along * (Vector3::Dot(-point, kGroundNormal) / Vector3::Dot(along, kGroundNormal));
}

// The point's height is added to the ground's own rise: a converted point (3, 5, 2) meets the
// ground at (3, 2, 2) and, raised by 5 + 2, ends at (3, 9, 2).
Vector3 HollenBattleObject::PlaceOf(const Vector3& position) {
  constexpr float kLift = 2;
  const Vector3 point = ToHollenPosition(position);
  return GetIntersect(point, {0, -1, 0}) + Vector3(0, point.Y + kLift, 0);
}

void HollenBattleObject::UpdatePosition() {
  Transform()->SetLocalPosition(PlaceOf(ZoneObject->Position()));
}

// In radians: 2 is beyond pi / 2, about 1.57, and gives x = -1. The node's whole scale is
// overwritten, so a size belongs on the attached part.
void HollenBattleObject::UpdateRotation() {
  const bool facesLeft = std::abs(ZoneObject->Direction()) > std::numbers::pi_v<float> / 2;
  ModelTransform()->SetLocalScale({facesLeft ? -1.0f : 1.0f, 1, 1});
}

// ---- What it shows ----

void HollenBattleObject::Attach(const Ref<SceneObject>& part, Keep keep) {
  parts_.push_back(part);
  part->GetTransform()->SetParent(ModelTransform(), keep);
  part->GetTransform()->SetLocalPosition({});
}

Ref<SceneObject> HollenBattleObject::AttachModel(const Text& file, float scale, Keep keep) {
  int32_t timeMS = 0;
  const Ref<SceneObject> model = TestSkelderHelp::LoadEffect(file.value_or(""), timeMS);
  if (!model) return nullptr;
  model->GetTransform()->SetLocalScale(Vector3(scale));
  Attach(model, keep);
  return model;
}

void HollenBattleObject::PlayAnim(const std::string& name, bool loop) {
  if (Alive(Anim) && FindClip(Anim->Clips, name)) Anim->Play(0, name, loop);
}

void HollenBattleObject::SetAnimSpeed(float speed) {
  animSpeed_ = speed;
  ShowAnimSpeed();
}

// A speed of 2 set during a pause is only remembered: TimeScale stays 0 and becomes 2 with
// `DoPause(false)`.
void HollenBattleObject::ShowAnimSpeed() {
  if (Alive(Anim)) Anim->TimeScale = stands_ ? 0 : animSpeed_;
}

void HollenBattleObject::DoPause(bool p) {
  stands_ = p;
  ShowAnimSpeed();
  ObjectEffect.Pause(p);
}

int64_t HollenBattleObject::LaunchEffect(const Ref<Zone::LaunchEffect>& effect) {
  if (!effect || !effect->Name) return 0;
  if (!effect->BindBody) return LaunchZoneEffect(*effect->Name, effect->EffectTimeMS);

  const Ref<Engine::Transform> part = FindDeep(ModelTransform(), effect->BindPartName.value_or(""));
  ObjectEffect.Add(*effect->Name, effect->EffectTimeMS,
                   {.Parent = part ? part : ModelTransform(), .Scale = BodyScale()});
  return 0;
}

// It passes the place and rotation of this moment and no parent, so the effect neither follows the
// object nor ends with this view's `Clear`.
int64_t HollenBattleObject::LaunchZoneEffect(const std::string& file, int32_t durationMS) {
  return Battle->ZoneEffect.Add(
      file, durationMS,
      {.Position = ModelTransform()->Position(), .Rotation = ToHollenRotation(ZoneObject->Direction())});
}

void HollenBattleObject::ObjectEvent_UnitDeadEvent() {
  PlayAnim("die", false);
  if (const auto manager = BattleMgr::Instance())
    manager->AutoDropItem(ZoneObject->TemplateID(), Transform()->Position());
}

void HollenBattleObject::ObjectEvent_UnitHitEvent(const Zone::UnitHitEvent& ev) {
  LaunchEffect(ev.effect());
  ReportHit(ev.hp);
  if (const auto manager = BattleMgr::Instance()) manager->PlayNum(ev.hp, HeadTransform()->Position());
}

}  // namespace QuarnCore::Client::Battles
