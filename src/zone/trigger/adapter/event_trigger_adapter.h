#pragma once

#include <functional>

#include "trigger/runtime/event_executor.h"
#include "zone/trigger/adapter/zone_event_api.h"

namespace QuarnCore::GameData::EventTrigger {

// An executor in a zone, as the zone's values see it.
class IEditorValueAdapter : public EventExecutor {
 public:
  ZoneEventTriggerAdapterAPI& ZoneEventAPI() { return api_; }
  IEventAPI& API() final { return api_; }
  IZone& ZoneAPI() const { return api_.Zone(); }
  // The unit that the event is bound to; none for an event of the scene.
  const Ref<IZoneUnit>& UnitAPI() const { return api_.Unit(); }
  const Zone::TemplateManager& Templates() const { return api_.Templates(); }
  SharedArguments CreateEventArguments() final;

 protected:
  IEditorValueAdapter(ZoneEventTriggerAdapterAPI api, Ref<IEventDataNode> evt, WeakRef<IEventExecutorCollection> group);

 private:
  ZoneEventTriggerAdapterAPI api_;
};

// An executor without an event, for the nodes that give a scene's variables their first values. It is never started,
// and need not be made with New.
class BindValuesAdapter final : public IEditorValueAdapter {
 public:
  BindValuesAdapter(IZone& scene, WeakRef<IEventExecutorCollection> group);
};

// The executor of an event in a zone, as the zone's triggers see it; the host implements the hooks.
//
// A hook has the executor fired at each such happening until it is disposed, with a copy of `args` into which what the
// happening is about was written. Each call adds one subscription.
class EventTriggerAdapter : public IEditorValueAdapter {
 public:
  using TryPickItemHandler =
      std::function<bool(const EventArguments& args, const Ref<IZoneUnit>& unit, const Ref<IZoneItem>& item)>;

  // ---- The zone ----

  virtual void listen_SceneInit(const EventArguments& args, IZone& zone) = 0;
  virtual void listen_RecvMessageFromGS(const EventArguments& args, IZone& zone) = 0;
  // After the firing, `action` says whether the pick may go ahead; it is asked while the event is inactive too.
  virtual void listen_TryPickItem(const EventArguments& args, IZone& zone, TryPickItemHandler action) = 0;
  virtual void listen_ItemAdded(const EventArguments& args, IZone& zone) = 0;
  virtual void listen_EnvironmentVarChange(const EventArguments& args, const Text& varKey, IZone& zone) = 0;

  // ---- Flags ----

  virtual void listen_FlagOpened(const EventArguments& args, IEditFlag& flag) = 0;
  virtual void listen_FlagClosed(const EventArguments& args, IEditFlag& flag) = 0;
  virtual void listen_RegionSpawnOver(const EventArguments& args, IEditRegion& region) = 0;
  virtual void listen_RegionEntered(const EventArguments& args, IEditRegion& region) = 0;
  virtual void listen_RegionLeft(const EventArguments& args, IEditRegion& region) = 0;
  virtual void listen_AreaEntered(const EventArguments& args, IEditArea& area) = 0;
  virtual void listen_AreaLeft(const EventArguments& args, IEditArea& area) = 0;

  // ---- Units: any of the zone ("Generic"), or one ("Specify") ----

  virtual void listen_GenericUnitAdded(const EventArguments& args, IZone& zone) = 0;
  virtual void listen_GenericUnitRemoved(const EventArguments& args, IZone& zone) = 0;
  virtual void listen_GenericUnitActivated(const EventArguments& args, IZone& zone) = 0;
  virtual void listen_SpecifyUnitActivated(const EventArguments& args, IZoneUnit& unit) = 0;
  virtual void listen_GenericUnitDamaged(const EventArguments& args, IZone& zone) = 0;
  virtual void listen_SpecifyUnitDamaged(const EventArguments& args, IZoneUnit& unit) = 0;
  virtual void listen_GenericUnitDead(const EventArguments& args, IZone& zone) = 0;
  virtual void listen_SpecifyUnitDead(const EventArguments& args, IZoneUnit& unit) = 0;
  virtual void listen_GenericUnitRebirth(const EventArguments& args, IZone& zone) = 0;
  virtual void listen_SpecifyUnitRebirth(const EventArguments& args, IZoneUnit& unit) = 0;

  // ---- Items, buffs and quests ----

  virtual void listen_GenericUnitGotZoneItem(const EventArguments& args, IZone& zone) = 0;
  virtual void listen_SpecifyUnitGotZoneItem(const EventArguments& args, IZoneUnit& unit) = 0;
  virtual void listen_GenericUnitGotInventoryItem(const EventArguments& args, IZone& zone) = 0;
  virtual void listen_SpecifyUnitGotInventoryItem(const EventArguments& args, IZoneUnit& unit) = 0;
  virtual void listen_GenericUnitLostInventoryItem(const EventArguments& args, IZone& zone) = 0;
  virtual void listen_SpecifyUnitLostInventoryItem(const EventArguments& args, IZoneUnit& unit) = 0;
  virtual void listen_GenericUnitUseItem(const EventArguments& args, IZone& zone) = 0;
  virtual void listen_SpecifyUnitUseItem(const EventArguments& args, IZoneUnit& unit) = 0;
  virtual void listen_GenericUnitGotBuff(const EventArguments& args, IZone& zone) = 0;
  virtual void listen_GenericUnitLoseBuff(const EventArguments& args, IZone& zone) = 0;
  virtual void listen_SpecifyUnitGotBuff(const EventArguments& args, IZoneUnit& unit) = 0;
  virtual void listen_SpecifyUnitLoseBuff(const EventArguments& args, IZoneUnit& unit) = 0;
  virtual void listen_GenericUnitQuestAccepted(const EventArguments& args, IZone& zone) = 0;
  virtual void listen_GenericUnitQuestCompleted(const EventArguments& args, IZone& zone) = 0;
  virtual void listen_GenericUnitQuestDropped(const EventArguments& args, IZone& zone) = 0;
  virtual void listen_GenericUnitQuestStatusChanged(const EventArguments& args, IZone& zone) = 0;

  // ---- Deeds ----

  virtual void listen_GenericUnitPickUnit(const EventArguments& args, IZone& zone) = 0;
  virtual void listen_GenericPlayerReady(const EventArguments& args, IZone& zone) = 0;
  virtual void listen_SpecifyUnitAttack(const EventArguments& args, IZoneUnit& unit) = 0;
  virtual void listen_SpecifyUnitAttack_Prepare(const EventArguments& args, IZoneUnit& unit) = 0;
  virtual void listen_SpecifyUnitAttack_Calculation(const EventArguments& args, IZoneUnit& unit) = 0;
  virtual void listen_SpecifyUnitAttack_Kill(const EventArguments& args, IZoneUnit& unit) = 0;
  virtual void listen_GenericUnitLaunchSkill(const EventArguments& args, IZone& zone) = 0;
  virtual void listen_SpecifyUnitLaunchSkill(const EventArguments& args, IZoneUnit& unit) = 0;
  virtual void listen_SpecifyUnitSkillEnd(const EventArguments& args, IZoneUnit& unit) = 0;

  // ---- Auras ----

  virtual void listen_GenericUnitLaunchAura(const EventArguments& args, IZone& zone) = 0;
  virtual void listen_SpecifyUnitLaunchAura(const EventArguments& args, IZoneUnit& unit) = 0;
  virtual void listen_GenericUnitEnterAura(const EventArguments& args, IZone& zone) = 0;
  virtual void listen_SpecifyUnitEnterAura(const EventArguments& args, IZoneUnit& unit) = 0;
  virtual void listen_GenericUnitLeaveAura(const EventArguments& args, IZone& zone) = 0;
  virtual void listen_SpecifyUnitLeaveAura(const EventArguments& args, IZoneUnit& unit) = 0;

  // ---- Others ----

  virtual void listen_SpecifyUnitFallDown(const EventArguments& args, IZoneUnit& unit) = 0;
  virtual void listen_SpecifyUnitEnvironmentVarChange(const EventArguments& args, IZoneUnit& unit) = 0;
  virtual void listen_AOIStatusEntered(const EventArguments& args, IZone& zone) = 0;
  virtual void listen_AOIStatusLeft(const EventArguments& args, IZone& zone) = 0;

 protected:
  using IEditorValueAdapter::IEditorValueAdapter;
};

}  // namespace QuarnCore::GameData::EventTrigger
