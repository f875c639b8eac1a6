#pragma once

#include <memory>

#include "core/disposable.h"
#include "trigger/model/event_interfaces.h"
#include "zone/data/interfaces/zone_fwd.h"

namespace QuarnCore::GameData::EventTrigger {
class ZoneEventTriggerAdapterAPI;
}

// The groups of events in a running zone. Nodes that switch or watch other events see only their own group.
// Groups are made with New, and disposed by their owner, which outlives that.
namespace QuarnCore::Game3D::Host::ZoneEditor {

class EventTriggerCollection : public QuarnCore::EventTrigger::IEventExecutorCollection,
                               public Disposable,
                               public std::enable_shared_from_this<EventTriggerCollection> {
 public:
  using Executor = QuarnCore::EventTrigger::EventExecutor;
  using Events = ArrayList<Ref<QuarnCore::EventTrigger::IEventDataNode>>;

  ~EventTriggerCollection() override;

  // Of two events with one name the later runs, in the place of the first. When one fails to start, the group is
  // disposed and the error passed on.
  void Bind(const Events& events) override;
  template <class Record>
  void Bind(const Ref<ArrayList<Ref<Record>>>& events) {
    Bind(events ? Events(*events) : Events());
  }

  Ref<Executor> GetEditEvent(const Text& name) const override;
  void EventActive(const Text& name) override;
  void EventDeactive(const Text& name) override;

 protected:
  EventTriggerCollection();
  virtual GameData::EventTrigger::ZoneEventTriggerAdapterAPI CreateAPI() const = 0;
  // Disposes every executor; the first error is passed on after that.
  void Disposing() override;

 private:
  HashMap<std::string, Ref<Executor>> executors_;
};

// The events of a scene.
class ZoneEventTriggerCollection final : public EventTriggerCollection {
 public:
  explicit ZoneEventTriggerCollection(GameData::Instance::IZone& scene) : scene_(scene) {}

 private:
  GameData::EventTrigger::ZoneEventTriggerAdapterAPI CreateAPI() const override;

  GameData::Instance::IZone& scene_;
};

// The events of one binding of a template to a unit. Its executors hold the unit until it is disposed.
class UnitEventTriggerCollection final : public EventTriggerCollection {
 public:
  UnitEventTriggerCollection(GameData::Instance::IZoneUnit& unit, int32_t id) : ID(id), unit_(unit) {}

  const int32_t ID;  // of the template

 private:
  GameData::EventTrigger::ZoneEventTriggerAdapterAPI CreateAPI() const override;

  GameData::Instance::IZoneUnit& unit_;
};

}  // namespace QuarnCore::Game3D::Host::ZoneEditor
