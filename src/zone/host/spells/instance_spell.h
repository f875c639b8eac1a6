#pragma once

#include <optional>

#include "zone/host/objects/instance_zone_object.h"
#include "zone/host/zone/add_records.h"

namespace QuarnCore::Game3D::Host {

// A missile, an area effect, a beam or a chain: it moves by its template and strikes whom it touches.
class InstanceSpell : public InstanceZoneObject, public virtual IZoneSpell {
 public:
  static constexpr KindOf<InstanceSpell> kKind{ObjectKind::Spell};
  InstanceSpell(InstanceZone& zone, const AddSpell& add);

  const Ref<SpellTemplate>& Info() const;
  InstanceUnit& LauncherOwner() const;
  int32_t FromSkillTemplateID() const;
  // None for a spell that is no link of a chain.
  const Ref<Data::SpellChainLevelInfo>& ChainInfo() const;

  // For the zone, before the spell is placed.
  void setTarget(InstanceUnit* target);
  void setTargetPos(const std::optional<Vector3>& pos);
  void setChainInfo(Ref<Data::SpellChainLevelInfo> chain);

  QUARN_DESCRIBED(InstanceSpell);
};

}  // namespace QuarnCore::Game3D::Host
