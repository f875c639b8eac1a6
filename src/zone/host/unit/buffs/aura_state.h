#pragma once

#include <memory>

#include "core/disposable.h"
#include "zone/host/vocabulary.h"

namespace QuarnCore::Game3D::Host {

// A sphere around a unit that gives buffs to those inside, and takes them back when they leave.
class AuraState : public Disposable, public std::enable_shared_from_this<AuraState> {
 public:
  AuraState(InstanceUnit& owner, Ref<AuraTemplate> data, int32_t level, int32_t fromSkillTemplateID);
  ~AuraState() override;

  const Ref<AuraTemplate>& Data() const;
  InstanceUnit& Owner() const;

 protected:
  void Disposing() override;
};

}  // namespace QuarnCore::Game3D::Host
