#pragma once

#include <memory>
#include <optional>

#include "core/time/time_expire.h"
#include "zone/data/messages/sync/client_struct.h"
#include "zone/data/templates/aura_template.h"
#include "zone/host/space/view_shapes.h"

namespace QuarnCore::Game3D::Host {

// A sphere around a unit that gives buffs to those inside, and takes them back when they leave or it is disposed.
class AuraState : public Disposable, public std::enable_shared_from_this<AuraState>, private IViewTriggerListener {
 public:
  AuraState(InstanceUnit& owner, Ref<AuraTemplate> data, int32_t level, int32_t fromSkillTemplateID);
  ~AuraState() override;

  const int32_t Level;
  const int32_t FromSkillTemplateID;
  Any Tag;  // free for the game

  const Ref<AuraTemplate>& Data() const { return data_; }
  int32_t ID() const { return data_->ID; }
  InstanceUnit& Owner() const { return *owner_; }
  bool IsActive() const { return !IsDisposed(); }
  Zone::ClientStruct::UnitAuraStatus GetStatus() const;

  // True when it must end.
  virtual bool Update();

 protected:
  void Disposing() override;

 private:
  bool Select(ViewTrigger&, InstanceUnit& unit) override;
  void OnObjectEnterView(ViewTrigger&, InstanceUnit& unit) override;
  void OnObjectLeaveView(ViewTrigger&, InstanceUnit& unit) override;

  const Ref<AuraTemplate> data_;
  const Ref<InstanceUnit> owner_;
  ViewTriggerSphereCenter mViewTrigger;
  std::optional<TimeExpire> mExpire;
};

}  // namespace QuarnCore::Game3D::Host
