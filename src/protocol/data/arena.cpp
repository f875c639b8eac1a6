/*
 * Builds the reduced arena views of a hero, its equipment and its artifact by copying chosen
 * fields into new objects. The full conversion calls the three smaller ones, and each of the four
 * turns null into null, so a missing part stays missing in the view.
 */
#include "protocol/data/arena.h"

#include "protocol/data/hero.h"
#include "protocol/orm/hero.h"

namespace Tabrine::Core::Data {

Ref<ClientArenaHeroFullData> ClientArenaHeroFullData::ToClientData(const Ref<HeroFullData>& heroFullData) {
  if (!heroFullData) return nullptr;
  auto data = New<ClientArenaHeroFullData>();
  data->HeroData = ClientArenaHeroData::ToClientData(heroFullData->HeroData);
  data->ArtifactData = ClientArenaArtifactData::ToClientData(heroFullData->ArtifactData);
  // Without equipment the view is returned with its Equips list as construction left it.
  if (!heroFullData->Equips) return data;
  // The map's keys are dropped and the values alone go over. A null value is still added, as null,
  // so each source entry yields one entry here.
  for (const auto& equip : *heroFullData->Equips) data->Equips->Add(ClientArenaEquipData::ToClientData(equip.Value));
  return data;
}

Ref<ClientArenaHeroData> ClientArenaHeroData::ToClientData(const Ref<ORM::HeroData>& heroData) {
  if (!heroData) return nullptr;
  auto data = New<ClientArenaHeroData>();
  data->Uuid = heroData->Uuid;
  data->ConfigId = heroData->ConfigId;
  data->Level = heroData->Level;
  data->Quality = heroData->Quality;
  data->spEquip = heroData->spEquip;
  data->spEquipLevel = heroData->spEquipLevel;
  data->Power = heroData->HeroPower;
  return data;
}

Ref<ClientArenaEquipData> ClientArenaEquipData::ToClientData(const Ref<ORM::EquipData>& equipData) {
  if (!equipData) return nullptr;
  auto data = New<ClientArenaEquipData>();
  data->ConfigId = equipData->ConfigId;
  data->Level = equipData->Level;
  data->Race = equipData->Race;
  return data;
}

Ref<ClientArenaArtifactData> ClientArenaArtifactData::ToClientData(const Ref<ORM::ArtifactData>& artifactData) {
  if (!artifactData) return nullptr;
  auto data = New<ClientArenaArtifactData>();
  data->ConfigId = artifactData->ConfigId;
  data->Level = artifactData->Level;
  return data;
}

}  // namespace Tabrine::Core::Data
