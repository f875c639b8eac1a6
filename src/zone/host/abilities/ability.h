#pragma once

#include "core/disposable.h"
#include "zone/host/vocabulary.h"

namespace QuarnCore::Game3D::Host {

class InstanceAttributes;

// Something that a region does, made from a record of the scene. Its owner keeps it, and disposes it with itself; then
// it lets go of every object.
class Ability : public Disposable {
 public:
  Ability(InstanceZone& zone, Ref<Editor::AbilityData> data) : zone_(zone), data_(std::move(data)) {}

  InstanceZone& Zone() const { return zone_; }
  const Ref<Editor::AbilityData>& Data() const { return data_; }
  const Text& Name() const;
  void Start(InstanceAttributes& owner) { OnStart(owner); }

 protected:
  virtual void OnStart(InstanceAttributes&) {}
  void Disposing() override {}

 private:
  InstanceZone& zone_;
  const Ref<Editor::AbilityData> data_;
};

}  // namespace QuarnCore::Game3D::Host
