#pragma once

#include "client/battle/view/hollen_battle_object.h"
#include "core/disposable.h"

namespace QuarnCore::Game3D::Slave {
class ILayerZoneTerrain;
}

// The views of all but units.
namespace QuarnCore::Client::Battles {

class HollenBattleActor final : public HollenBattleObject {
 public:
  Ref<Game3D::Slave::LayerPlayer> ZonePlayer() const;

 private:
  void Disposing() override { ReleaseAs<HollenBattleActor>(); }
};

class HollenBattleItem final : public HollenBattleObject {
 public:
  Ref<Game3D::Slave::LayerItem> ZoneItem() const;

 private:
  void Disposing() override { ReleaseAs<HollenBattleItem>(); }
};

// It is turned where it flies, not mirrored, and leaves its template's last effect behind.
class HollenBattleSpell final : public HollenBattleObject {
 public:
  Ref<SceneObject> ModelGo;

  Ref<Game3D::Slave::LayerSpell> ZoneSpell() const;
  void UpdateRotation() override {}

 private:
  void OnInit() override;
  void OnUpdate(int32_t deltaMS) override;
  void OnClear() override;
  void Disposing() override { ReleaseAs<HollenBattleSpell>(); }
};

// The scene object that stands for the ground. It is put at the world's origin, and nothing of it moves.
class HollenBattleTerrain final : public Disposable {
 public:
  HollenBattleTerrain(HollenBattle& view, Ref<SceneObject> go);

  HollenBattle& View;
  const Ref<SceneObject> Vorn;

  const Ref<Game3D::Slave::ILayerZoneTerrain>& ZoneTerrain() const;

 private:
  void Disposing() override {}
};

}  // namespace QuarnCore::Client::Battles
