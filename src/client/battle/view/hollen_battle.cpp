/*
 * Mirrors the objects of a simulated battle as views in the scene. The layer's events drive it: an
 * object that enters gets a pooled view by its class, one that leaves gives its view back, and
 * messages go to the handler for their class. Each update begins the simulation's step, updates
 * the views and then finishes the step. Init must come before the updates, and Clear undoes it, so
 * that one instance can serve several battles through its pool.
 */
#include "client/battle/view/hollen_battle.h"

#include "client/battle/view/hollen_battle_unit.h"
#include "client/battle/view/object_kinds.h"
#include "client/battle/view/placement.h"
#include "client/events/event_manager.h"
#include "engine/log/engine_log.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"
#include "zone/data/messages/events/scene_entry_events.h"
#include "zone/data/messages/events/zone_events.h"
#include "zone/data/records/launch_effect.h"
#include "zone/mirror/actor/layer_player.h"
#include "zone/mirror/driver/abstract_battle.h"
#include "zone/mirror/objects/layer_item.h"
#include "zone/mirror/spell/layer_spell.h"

namespace QuarnCore::Client::Battles {
namespace {

// Looping effects end too, after nearly 17 minutes, unless the battle is cleared before.
constexpr int32_t kLoopingEffectMS = 999999;

template <class View>
Ref<View> ViewFromPool(HollenBattle& battle, const Ref<LayerZoneObject>& obj) {
  const Ref<View> view = ObjectPool<View>::Get();
  view->Init(battle, obj);
  return view;
}

}  // namespace

HollenBattle::HollenBattle() {
  // Done once per instance: Clear leaves these handlers in place, so a battle from the pool has
  // them already.
  RegistAllZoneEvent();
}

void HollenBattle::RegistAllZoneEvent() {
  ZoneEvent.Regist<Zone::AddEffectEvent>([this](const auto& ev) { PlayZoneEffect(ev); });
  ZoneEvent.Regist<Zone::GameOverEvent>([this](const auto& ev) { DoGameOver(ev.WinForce); });
  ZoneEvent.Regist<Zone::ScriptCommandEvent>([](const auto& ev) {
    // Commands with this word are passed on whole; others are dropped.
    if (ev.message && ev.message->find("guaji") != std::string::npos) {
      EventManager::Fire("Event.Battle.GuaJiState", {*ev.message});
    }
  });
}

// ---- Its life ----

void HollenBattle::Init(Ref<SceneObject> root, Ref<SceneObject> scene, Ref<AbstractBattle> battle, std::string file) {
  // This has to precede the moves below, which leave `battle` empty.
  ListenTo(battle->Layer());
  Vorn = std::move(root);
  Scene = std::move(scene);
  Battle = std::move(battle);
  FileName = std::move(file);
}

void HollenBattle::ListenTo(Game3D::Slave::LayerZone& layer) {
  subscriptions_.push_back(layer.ObjectEnter.Listen([this](auto&, const auto& obj) { ObjectEnter(obj); }));
  subscriptions_.push_back(layer.ObjectLeave.Listen([this](auto&, const auto& obj) { ObjectLeave(*obj); }));
  subscriptions_.push_back(layer.MessageReceived.Listen([this](auto&, const auto& msg) { ZoneEvent.Handle(*msg); }));
  // The simulation lets the actor stand until it hears this.
  subscriptions_.push_back(layer.ActorAdded.Listen([](auto&, const auto& actor) { actor->SendReady(); }));
}

void HollenBattle::Update(int32_t deltaTimeMS) {
  if (!Battle) return;
  Battle->BeginUpdate(deltaTimeMS);
  for (const Ref<HollenBattleObject>& view : _battleObjects.Values()) {
    Engine::Guarded([&] { view->Update(deltaTimeMS); });
  }
  Battle->Update();
}

void HollenBattle::StandStill() {
  if (!Battle) return;
  // One that is paused before its first step takes that step in no time, so that its objects are seen.
  if (Battle->Layer().CurrentIntervalMS() == 0 && _battleObjects.Count() == 0) Update(0);
  for (const Ref<HollenBattleObject>& view : _battleObjects.Values()) view->DoPause(true);
}

void HollenBattle::FallSilent() {
  // The views stay, but from here on objects that enter or leave no longer change them, and zone
  // messages go unheard.
  subscriptions_.clear();
  for (const Ref<HollenBattleObject>& view : _battleObjects.Values()) view->FallSilent();
}

void HollenBattle::Clear() {
  // Comes first, so that nothing disposed below can call back into ObjectLeave, which would take
  // views out of the map during the loop.
  subscriptions_.clear();
  for (const Ref<HollenBattleObject>& view : _battleObjects.Values()) {
    Engine::Guarded([&] { view->Dispose(); });
  }
  _battleObjects.Clear();
  ObjectRootCache.Clear();
  ZoneEffect.Clear();
  Vorn = Scene = nullptr;
  Actor = nullptr;
  FileName.clear();
  isOver_ = false;
  // The simulation goes last, since the views refer to its objects until they are disposed. Battle
  // is already null by then, so an Update from within would return at once.
  if (const Ref<AbstractBattle> battle = std::exchange(Battle, nullptr)) battle->Dispose();
}

void HollenBattle::Dispose() {
  Clear();
  // Clear alone keeps the type; only the way back to the pool resets it.
  BattleType = 0;
  ObjectPool<HollenBattle>::Release(shared_from_this());
}

// ---- The objects ----

Ref<HollenBattleActor> HollenBattle::CreateBattleActor(const Ref<LayerZoneObject>& obj) {
  return ViewFromPool<HollenBattleActor>(*this, obj);
}

Ref<HollenBattleObject> HollenBattle::CreateBattleUnit(const Ref<LayerZoneObject>& obj) {
  return ViewFromPool<HollenBattleUnit>(*this, obj);
}

Ref<HollenBattleObject> HollenBattle::CreateBattleSpell(const Ref<LayerZoneObject>& obj) {
  return ViewFromPool<HollenBattleSpell>(*this, obj);
}

Ref<HollenBattleObject> HollenBattle::CreateBattleItem(const Ref<LayerZoneObject>& obj) {
  return ViewFromPool<HollenBattleItem>(*this, obj);
}

Ref<HollenBattleObject> HollenBattle::CreateView(const Ref<LayerZoneObject>& obj) {
  // The first class that fits decides, so the test for a player stands before the one for units. A
  // later player takes over as Actor, while the earlier view stays in the map.
  if (As<Game3D::Slave::LayerPlayer>(obj)) return Actor = CreateBattleActor(obj);
  if (As<LayerUnit>(obj)) return CreateBattleUnit(obj);
  if (As<Game3D::Slave::LayerSpell>(obj)) return CreateBattleSpell(obj);
  if (As<Game3D::Slave::LayerItem>(obj)) return CreateBattleItem(obj);
  return nullptr;
}

void HollenBattle::ObjectEnter(const Ref<LayerZoneObject>& obj) {
  if (Ref<HollenBattleObject> view = CreateView(obj)) {
    _battleObjects.Add(obj->ObjectID(), std::move(view));
  } else {
    Engine::EngineLog::Error("~");
  }
}

void HollenBattle::ObjectLeave(const LayerZoneObject& obj) {
  // An object that got no view on entering gives none here either. The view leaves the map before
  // it is disposed, so that no lookup finds it afterwards.
  const Ref<HollenBattleObject> view = _battleObjects.RemoveByKey(obj.ObjectID());
  if (!view) return;
  if (view == Actor) Actor = nullptr;
  view->Dispose();
}

Ref<HollenBattleUnit> HollenBattle::GetUnit(int32_t index) const {
  // Object IDs are unsigned: an index of -1 asks for 4294967295. An object of another kind, such
  // as an item, gives none.
  return As<HollenBattleUnit>(GetObject(static_cast<uint32_t>(index)));
}

std::vector<Ref<HollenBattleUnit>> HollenBattle::UnitsOf(uint8_t force) const {
  std::vector<Ref<HollenBattleUnit>> units;
  for (const Ref<HollenBattleObject>& view : _battleObjects.Values()) {
    if (auto unit = As<HollenBattleUnit>(view); unit && unit->ZoneUnit()->Force() == force) units.push_back(unit);
  }
  return units;
}

// Maps object ID to template ID, and despite the name holds just the units of kHeroForce.
Ref<HashMap<int32_t, int32_t>> HollenBattle::GetAllUnits() const {
  const auto templates = New<HashMap<int32_t, int32_t>>();
  for (const auto& unit : UnitsOf(kHeroForce)) {
    templates->Add(static_cast<int32_t>(unit->ZoneObject->ObjectID()), unit->ZoneObject->TemplateID());
  }
  return templates;
}

// ---- The zone's events ----

void HollenBattle::PlayZoneEffect(const Zone::AddEffectEvent& ev) {
  if (!ev.effect) return;
  // A looping effect ignores its own time. For the others a time of 0 is passed on as it is and
  // becomes the length of the clip.
  AddZoneEffect(ev.effect->Name.value_or(""), ev.effect->IsLoop ? kLoopingEffectMS : ev.effect->EffectTimeMS, ev.pos,
                ev.direction);
}

int64_t HollenBattle::AddZoneEffect(const std::string& file, int32_t durationMS, const Vector3& position,
                                    float direction) {
  // Without a living root there is nothing to place the effect by; 0 is also the answer for an
  // effect that does not exist.
  if (!Alive(Vorn)) return 0;
  return ZoneEffect.Add(file, durationMS,
                        {.Position = Vorn->GetTransform()->PointToWorld(HollenBattleObject::PlaceOf(position)),
                         .Rotation = ToHollenRotation(direction)});
}

void HollenBattle::DoGameOver(uint8_t win) {
  // Only the first result counts until Clear resets the flag, so a repeated event neither fires
  // the result again nor restarts the winners' animation.
  if (std::exchange(isOver_, true)) return;
  FireMap<uint8_t>("Event.Battle.battleResult", {{"winForce", win}, {"fightType", BattleType}});
  for (const auto& unit : UnitsOf(win)) {
    // Each living winner gets a status of its own; units with no HP left keep the one they have.
    if (unit->HP() > 0) unit->SetLockActionStatus(New<WinActionStatus>());
  }
}

}  // namespace QuarnCore::Client::Battles
