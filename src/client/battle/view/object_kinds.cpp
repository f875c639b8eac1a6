/*
 * Gives the views of players, items and spells typed access to their mirror objects, and adds what
 * a spell needs beyond the common view: its own model, a turning root and a last effect. The
 * terrain's view reads its terrain from the battle's layer.
 */
#include "client/battle/view/object_kinds.h"

#include "client/battle/view/effects/effect_loader.h"
#include "client/battle/view/hollen_battle.h"
#include "client/battle/view/placement.h"
#include "engine/motion/clip_player.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"
#include "zone/mirror/actor/layer_player.h"
#include "zone/mirror/driver/abstract_battle.h"
#include "zone/mirror/objects/layer_item.h"
#include "zone/mirror/spell/layer_spell.h"

namespace QuarnCore::Client::Battles {

Ref<Game3D::Slave::LayerPlayer> HollenBattleActor::ZonePlayer() const {
  return As<Game3D::Slave::LayerPlayer>(ZoneObject);
}

Ref<Game3D::Slave::LayerItem> HollenBattleItem::ZoneItem() const {
  return As<Game3D::Slave::LayerItem>(ZoneObject);
}

Ref<Game3D::Slave::LayerSpell> HollenBattleSpell::ZoneSpell() const {
  return As<Game3D::Slave::LayerSpell>(ZoneObject);
}

void HollenBattleSpell::OnInit() {
  const Zone::SpellTemplate& info = *ZoneSpell()->Info;
  // Attached with `Keep::World`, so the scale of the node above does not change the spell's size.
  ModelGo = AttachModel(info.FileName, kEffectScale * info.FileBodyScale, Keep::World);
  if (ModelGo) Anim = ModelGo->Get<ClipPlayer>();
}

void HollenBattleSpell::OnUpdate(int32_t) {
  // The common view only mirrors the model; a spell also turns its root to the exact direction.
  Transform()->SetLocalRotation(ToHollenRotation(ZoneObject->Direction()));
}

void HollenBattleSpell::OnClear() {
  constexpr int32_t kLastEffectMS = 2000;
  ModelGo = nullptr;
  // The battle holds this effect, so it outlasts the view; Battle and ZoneObject are still set at
  // this point of `Clear`.
  Battle->AddZoneEffect(ZoneSpell()->Info->FileNameDestory.value_or(""), kLastEffectMS, ZoneObject->Position(),
                        ZoneObject->Direction());
}

HollenBattleTerrain::HollenBattleTerrain(HollenBattle& view, Ref<SceneObject> go) : View(view), Vorn(std::move(go)) {
  Vorn->GetTransform()->SetPosition({});
}

const Ref<Game3D::Slave::ILayerZoneTerrain>& HollenBattleTerrain::ZoneTerrain() const {
  return View.Battle->Layer().Terrain3D();
}

}  // namespace QuarnCore::Client::Battles
