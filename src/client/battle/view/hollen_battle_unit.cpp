/*
 * Chooses what a unit's body plays and keeps its health figure current between reports of the
 * mirror. Each state has a stack of actions; a change of state, or of the stacks, leads through
 * `ChangeAction` to `SwitchTo`, which stops the old action and starts the new one. A locked action
 * shuts that path until it is released. Hits lower a local estimate of the health, which holds
 * until the mirror reports its own.
 */
#include "client/battle/view/hollen_battle_unit.h"

#include "client/battle/battle_mgr.h"
#include "client/battle/hud/head_bar_ui.h"
#include "client/events/event_manager.h"
#include "engine/motion/clip_player.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"
#include "reflection/type.h"
#include "zone/data/messages/events/combat_events.h"
#include "zone/data/messages/events/unit_field_events.h"
#include "zone/data/templates/template_manager.h"
#include "zone/mirror/unit/layer_unit.h"

namespace QuarnCore::Client::Battles {

QUARN_DESCRIBE_ENUM(BodyNodeType) {
  d.Enum("Code.BattleView.HollenBattleObject+BodyNodeType");
  QUARN_VALUE(headPoint);
  QUARN_VALUE(wingPoint);
  QUARN_VALUE(footPoint);
  QUARN_VALUE(hitedPoint);
  QUARN_VALUE(leftHandPoint);
  QUARN_VALUE(rightHandPoint);
  QUARN_VALUE(rightWeaponPoint);
  QUARN_VALUE(leftWeaponPoint);
  QUARN_VALUE(bodyPoint);
  QUARN_VALUE(rightYanPoint);
  QUARN_VALUE(leftYanPoint);
}

HollenBattleUnit::HollenBattleUnit() {
  ObjectEvent.Regist<Zone::UnitFieldChangedEvent>([this](const auto& ev) {
    // The mirror has its own figure now, so the estimate made from hits gives way to it.
    if (ev.mask & ev.MASK_HP) hp_.reset();
  });
  ObjectEvent.Regist<Zone::UnitRebirthEvent>([this](const auto&) { StandUp(); });
}

Ref<LayerUnit> HollenBattleUnit::ZoneUnit() const {
  return StaticCast<LayerUnit>(ZoneObject);
}

void HollenBattleUnit::OnInit() {
  LayerUnit& unit = *ZoneUnit();
  const Ref<SceneObject> model = AttachModel(unit.Info->FileName, BodyScale());
  if (model) Anim = model->FirstInTree<ClipPlayer>();
  // Without a player in the loaded model, one that is already below the root's node serves.
  if (!Anim) Anim = ModelObject->FirstInTree<ClipPlayer>();
  subscriptions_.push_back(
      unit.OnActionChanged.Listen([this](auto&, auto status, const auto&) { ZUnit_OnActionChanged(status); }));
  subscriptions_.push_back(
      unit.OnSkillActionStart.Listen([this](auto&, const auto& action) { ZUnit_OnSkillActionStart(action); }));
  // Registering the action of the unit's present state starts it at once, so Anim must be found
  // before this.
  InitActionStatus();
  InitHpBar();
}

void HollenBattleUnit::OnClear() {
  _actionStatus.Clear();
  // Dropped without `OnStop`, so the next unit's first action finds nothing to stop.
  current_ = _lockActionStatus = nullptr;
  hp_.reset();
}

// ---- The body ----

float HollenBattleUnit::BodyScale() const {
  return ZoneUnit()->Info->BodyScale;
}

Ref<SceneObject> HollenBattleUnit::CreateNode(BodyNodeType bodyType, const std::string& name) {
  const Ref<SceneObject> node = SceneObject::Create(name.empty() ? Any(bodyType).ToString() : name, ModelTransform());
  Attach(node);
  return node;
}

void HollenBattleUnit::InitHpBar() {
  HeadObject = CreateNode(BodyNodeType::headPoint, "");
  HeadTransform()->SetLocalPosition({0, ZoneObject->BodyHeight(), 0});
  // `Init` set the facing before there was a head, so the head gets its mirroring here.
  UpdateRotation();
  const auto bar = HeadObject->GetOrAdd<HeadBarUI>();
  if (const auto manager = BattleMgr::Instance()) bar->SetCamera(manager->BattleCamera);
  bar->Init(ZoneUnit());
}

// The head is mirrored back, so that its bar reads from left to right.
void HollenBattleUnit::UpdateRotation() {
  HollenBattleObject::UpdateRotation();
  if (!Alive(HeadObject)) return;
  Engine::Transform& head = *HeadObject->GetTransform();
  // With the model at x = -1, a head of size 1.5 gets x = -1.5, and the two signs cancel on the
  // screen. Taking the absolute value keeps the size from flipping at each call.
  head.SetLocalScale(ModelTransform()->LocalScale() * std::abs(head.LocalScale().X));
}

void HollenBattleUnit::Pause() {
  if (Alive(Anim)) Anim->TimeScale = 0;
}

int32_t HollenBattleUnit::HP() const {
  return hp_.value_or(ZoneUnit()->HP());
}

// Counts on from the last estimate: at 80 of 100, two hits of 30 give 50 and then 20, even if the
// mirror reports nothing between them. A negative `hp` raises the figure, up to the maximum. The
// sum is done in 64 bits, so that a huge hit cannot overflow before it is cut to 0.
void HollenBattleUnit::ReportHit(int32_t hp) {
  const LayerUnit& unit = *ZoneUnit();
  hp_ = static_cast<int32_t>(std::max<int64_t>(std::min<int64_t>(int64_t{HP()} - hp, unit.MaxHP()), 0));
  FireMap<int32_t>("Event.Battle.UnitHitEvent",
                   {{"HP", *hp_}, {"MaxHP", unit.MaxHP()}, {"ID", static_cast<int32_t>(unit.ObjectID())}});
}

void HollenBattleUnit::ObjectEvent_UnitDeadEvent() {
  HollenBattleObject::ObjectEvent_UnitDeadEvent();
  hp_ = 0;
  // A lock would make `ChangeAction` return without effect, so it has to go first.
  _lockActionStatus = nullptr;
  ChangeAction(UnitActionStatus::Dead, false);
}

// The states that follow may have no animation of their own.
void HollenBattleUnit::StandUp() {
  // If another action has already replaced the dead one, it is left to play.
  if (!current_ || current_->Status != UnitActionStatus::Dead) return;
  current_ = nullptr;
  if (Alive(Anim)) PlayAnim(Anim->FirstClip, Anim->FirstClipLoops);
}

// ---- Which animation plays ----

void HollenBattleUnit::InitActionStatus() {
  for (const EnumValueInfo& member : TypeOf<UnitActionStatus>().EnumValues()) {
    const auto st = static_cast<UnitActionStatus>(member.Value);
    const std::string key(member.Name);
    const auto definition = ZoneObject->Templates().GetDefinedUnitAction(st);
    if (definition && st == UnitActionStatus::Skill) {
      RegistAction(st, New<SkillActionStatus>(st, key));
    } else if (definition) {
      RegistAction(st, New<DefinedActionStatus>(st, key, definition));
    } else if (st == UnitActionStatus::Dead) {
      RegistAction(st, New<ActionStatus>(st, key, "die", false, 1.0f));  // or it would go on as it last lived
    }
  }
}

Ref<ActionStatus> HollenBattleUnit::GetTopActionStatus(UnitActionStatus st) const {
  const ActionStack* stack = _actionStatus.Find(st);
  return stack ? stack->Top() : nullptr;
}

Ref<ActionStatus> HollenBattleUnit::RegistAction(UnitActionStatus st, const Ref<ActionStatus>& status) {
  _actionStatus.TryAdd(st, {});
  _actionStatus.At(st).Add(status);
  FollowState();
  return status;
}

Ref<ActionStatus> HollenBattleUnit::ReplaceAction(UnitActionStatus st, const Ref<ActionStatus>& dst) {
  ActionStack* stack = _actionStatus.Find(st);
  const Ref<ActionStatus> removed = stack ? stack->Remove(dst->Key) : nullptr;
  if (removed) RegistAction(st, dst);
  return removed;
}

Ref<ActionStatus> HollenBattleUnit::RemoveAction(UnitActionStatus st, std::string_view key) {
  ActionStack* stack = _actionStatus.Find(st);
  const Ref<ActionStatus> removed = stack ? stack->Remove(key) : nullptr;
  if (removed) FollowState();
  return removed;
}

bool HollenBattleUnit::ForeachAction(UnitActionStatus st, FunctionRef<bool(ActionStatus&)> predicate) const {
  const ActionStack* stack = _actionStatus.Find(st);
  return stack && stack->Foreach(predicate);
}

void HollenBattleUnit::ChangeAction(UnitActionStatus st, bool bForce) {
  if (_lockActionStatus) return;
  if (Ref<ActionStatus> top = GetTopActionStatus(st); top && (top != current_ || bForce)) SwitchTo(std::move(top));
}

// Locking calls `SwitchTo` directly, since `ChangeAction` refuses while a lock is set; the action
// need not be in any stack.
void HollenBattleUnit::SetLockActionStatus(Ref<ActionStatus> status) {
  _lockActionStatus = std::move(status);
  if (!_lockActionStatus) {
    FollowState();
  } else if (_lockActionStatus != current_) {
    SwitchTo(_lockActionStatus);
  }
}

void HollenBattleUnit::FollowState() {
  ChangeAction(ZoneUnit()->CurrentState(), false);
}

// The previous action is noted before `OnStop`, in a slot that is not kept per unit, so it tells
// only of the latest switch. `current_` is set before `OnStart`, which may therefore ask for it or
// switch again.
void HollenBattleUnit::SwitchTo(Ref<ActionStatus> status) {
  if (current_) {
    ActionStatus::gPrevActionStatus() = current_;
    current_->OnStop(*this);
  }
  current_ = status;
  status->OnStart(*this);
}

void HollenBattleUnit::UpdateAction(int32_t deltaMS) {
  // The local reference keeps the action alive if its own update switches to another.
  if (const Ref<ActionStatus> status = current_) status->OnUpdate(*this, deltaMS);
}

void HollenBattleUnit::ZUnit_OnSkillActionStart(const Ref<ISkillAction>& action) {
  // A skill's start counts only while a skill action is current, so the change of state has to
  // come first.
  if (const auto skill = As<SkillActionStatus>(current_)) skill->ZUnit_OnSkillActionStart(*this, action);
}

}  // namespace QuarnCore::Client::Battles
