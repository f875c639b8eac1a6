/*
 * Connects the hooks of the trigger model to the events of the running zone. Most hooks name an
 * event and a fill; Watch finds the simulation object behind the interface and subscribes, and
 * each event then fills its own copy of the arguments and fires it. Two hooks subscribe by hand,
 * since one has to return an answer and the other filters by key. The handlers own the trigger
 * through Self, and UnsubscribeAtDisposal takes them out of their events again, so disposal is
 * what ends the listening.
 */
#include "zone/host/triggers/zone_event_trigger_adapter.h"

#include "zone/host/triggers/happening_fills.h"

namespace QuarnCore::Game3D::Host::ZoneEditor {
namespace {

// What a hook is given, as the simulation's own class.
template <class T, class Interface>
T& OwnAs(Interface& watched) {
  // The pointer form of the cast gives null for an object of another class, which ends in
  // FailInvalidCast before anything is dereferenced.
  T* own = dynamic_cast<T*>(&watched);
  if (!own) FailInvalidCast();
  return *own;
}
// These overloads let Watch be written once: the static type of the interface chooses the class to
// cast to. A hook on a new kind of interface needs its own overload here.
InstanceZone& Own(IZone& zone) {
  return OwnAs<InstanceZone>(zone);
}
InstanceUnit& Own(IZoneUnit& unit) {
  return OwnAs<InstanceUnit>(unit);
}
InstanceFlag& Own(IEditFlag& flag) {
  return OwnAs<InstanceFlag>(flag);
}
ZoneRegion& Own(IEditRegion& region) {
  return OwnAs<ZoneRegion>(region);
}
ZoneArea& Own(IEditArea& area) {
  return OwnAs<ZoneArea>(area);
}

// The zone names itself first in most of its events; no firing needs that.
template <class Fill, class... Details>
void FillFrom(Fill fill, EventArguments& args, Details&... details) {
  fill(args, details...);
}
// Chosen over the general form when the first detail is the zone, being the more specialised of
// the two. An event that passes (zone, unit) thus calls kUnit with the unit alone, just like a
// unit's own event that passes (unit), and one fill serves both.
template <class Fill, class... Details>
void FillFrom(Fill fill, EventArguments& args, InstanceZone&, Details&... details) {
  fill(args, details...);
}

// Each hook is one row: the event of the watched object, and what of it goes into the firing.
class ZoneEventTriggerAdapter final : public EventTriggerAdapter {
 public:
  using Args = const EventArguments&;

  // The group owns its executors, so the way back to it is weak; a counted one would keep both
  // alive in a circle.
  ZoneEventTriggerAdapter(ZoneEventTriggerAdapterAPI api, Ref<IEventDataNode> evt,
                          WeakRef<IEventExecutorCollection> group)
      : EventTriggerAdapter(std::move(api), std::move(evt), std::move(group)) {}

  // ---- The zone ----

  void listen_SceneInit(Args args, IZone& zone) override { Watch(args, zone, &ZoneEvents::OnInit, kNothing); }
  void listen_RecvMessageFromGS(Args args, IZone& zone) override {
    Watch(args, zone, &ZoneEvents::OnRecvMessageFromGS, kNothing);
  }
  void listen_ItemAdded(Args args, IZone& zone) override { Watch(args, zone, &ZoneEvents::OnItemAdded, kItem); }
  // Asks permission as well as firing, so it can't go through Watch, whose handler returns
  // nothing. The handler's result is the answer to the attempt.
  void listen_TryPickItem(Args args, IZone& zone, TryPickItemHandler action) override {
    InstanceZone& own = Own(zone);
    Subscribe(own, own.OnTryPickItem,
              [self = Self(), args, action = std::move(action)](InstanceZone&, InstanceUnit& unit, InstanceItem& item) {
                EventArguments attempt = args;
                kGroundItem(attempt, unit, item);
                // Fires a copy, while action below is asked with the attempt itself.
                self->Fire(attempt.Copy());
                // The pick is allowed unless action says otherwise. If the firing has disposed the
                // trigger, action is not asked and this value is returned.
                bool allowed = true;
                if (!self->IsDisposed())
                  self->Guard([&] { allowed = action(attempt, attempt.TriggingUnit, attempt.TriggingItem); });
                return allowed;
              });
  }
  void listen_EnvironmentVarChange(Args args, const Text& varKey, IZone& zone) override {
    InstanceZone& own = Own(zone);
    // The key is captured by value, because the handler outlives the reference passed to the hook.
    // The event comes for every variable of the zone, so others are dropped here; the second
    // argument is not looked at, and the firing doesn't carry it.
    Subscribe(own, own.OnEnvironmentVarChangeHandler, [self = Self(), args, varKey](const Text& key, const Any&) {
      if (key == varKey) self->Fire(args.Copy());
    });
  }

  // ---- Flags ----

  void listen_FlagOpened(Args args, IEditFlag& flag) override {
    Watch(args, flag, &InstanceFlag::OnFlagEnabled, kFlag);
  }
  void listen_FlagClosed(Args args, IEditFlag& flag) override {
    Watch(args, flag, &InstanceFlag::OnFlagDisabled, kFlag);
  }
  void listen_RegionSpawnOver(Args args, IEditRegion& region) override {
    Watch(args, region, &ZoneRegion::OnSpawnOver, kFlag);
  }
  void listen_RegionEntered(Args args, IEditRegion& region) override {
    Watch(args, region, &ZoneRegion::OnUnitEnter, kCrossing);
  }
  void listen_RegionLeft(Args args, IEditRegion& region) override {
    Watch(args, region, &ZoneRegion::OnUnitLeave, kCrossing);
  }
  void listen_AreaEntered(Args args, IEditArea& area) override { Watch(args, area, &ZoneArea::OnUnitEnter, kCrossing); }
  void listen_AreaLeft(Args args, IEditArea& area) override { Watch(args, area, &ZoneArea::OnUnitLeave, kCrossing); }

  // ---- Units ----

  void listen_GenericUnitAdded(Args args, IZone& zone) override { Watch(args, zone, &ZoneEvents::OnUnitAdded, kUnit); }
  void listen_GenericUnitRemoved(Args args, IZone& zone) override {
    Watch(args, zone, &ZoneEvents::OnUnitRemoved, kUnit);
  }
  void listen_GenericUnitActivated(Args args, IZone& zone) override {
    Watch(args, zone, &ZoneEvents::OnUnitActivated, kUnit);
  }
  // Listens on this one unit, where the Generic hook above listens on the zone. The fill is the
  // same, so a trigger finds the unit in TriggingUnit either way.
  void listen_SpecifyUnitActivated(Args args, IZoneUnit& unit) override {
    Watch(args, unit, &UnitEvents::OnActivated, kUnit);
  }
  void listen_GenericUnitDamaged(Args args, IZone& zone) override {
    Watch(args, zone, &ZoneEvents::OnUnitDamage, kHit);
  }
  void listen_SpecifyUnitDamaged(Args args, IZoneUnit& unit) override {
    Watch(args, unit, &UnitEvents::OnDamage, kHit);
  }
  void listen_GenericUnitDead(Args args, IZone& zone) override { Watch(args, zone, &ZoneEvents::OnUnitDead, kUnit); }
  void listen_SpecifyUnitDead(Args args, IZoneUnit& unit) override { Watch(args, unit, &UnitEvents::OnDead, kUnit); }
  void listen_GenericUnitRebirth(Args args, IZone& zone) override {
    Watch(args, zone, &ZoneEvents::OnUnitRebirth, kUnit);
  }
  void listen_SpecifyUnitRebirth(Args args, IZoneUnit& unit) override {
    Watch(args, unit, &UnitEvents::OnRebirth, kUnit);
  }

  // ---- Items, buffs and quests ----

  void listen_GenericUnitGotZoneItem(Args args, IZone& zone) override {
    Watch(args, zone, &ZoneEvents::OnUnitGotInstanceItem, kGroundItem);
  }
  void listen_SpecifyUnitGotZoneItem(Args args, IZoneUnit& unit) override {
    Watch(args, unit, &UnitEvents::OnGotInstanceItem, kGroundItem);
  }
  void listen_GenericUnitGotInventoryItem(Args args, IZone& zone) override {
    Watch(args, zone, &ZoneEvents::OnUnitGotInventoryItem, kInventory);
  }
  void listen_SpecifyUnitGotInventoryItem(Args args, IZoneUnit& unit) override {
    Watch(args, unit, &UnitEvents::OnGotInventoryItem, kInventory);
  }
  void listen_GenericUnitLostInventoryItem(Args args, IZone& zone) override {
    Watch(args, zone, &ZoneEvents::OnUnitLostInventoryItem, kInventory);
  }
  void listen_SpecifyUnitLostInventoryItem(Args args, IZoneUnit& unit) override {
    Watch(args, unit, &UnitEvents::OnLostInventoryItem, kInventory);
  }
  void listen_GenericUnitUseItem(Args args, IZone& zone) override {
    Watch(args, zone, &ZoneEvents::OnUnitUseItem, kInventory);
  }
  void listen_SpecifyUnitUseItem(Args args, IZoneUnit& unit) override {
    Watch(args, unit, &UnitEvents::OnUseItem, kInventory);
  }
  void listen_GenericUnitGotBuff(Args args, IZone& zone) override {
    Watch(args, zone, &ZoneEvents::OnUnitGotBuff, kBuff);
  }
  void listen_GenericUnitLoseBuff(Args args, IZone& zone) override {
    Watch(args, zone, &ZoneEvents::OnUnitLoseBuff, kBuff);
  }
  void listen_SpecifyUnitGotBuff(Args args, IZoneUnit& unit) override {
    Watch(args, unit, &UnitEvents::OnGotBuff, kBuff);
  }
  void listen_SpecifyUnitLoseBuff(Args args, IZoneUnit& unit) override {
    Watch(args, unit, &UnitEvents::OnLoseBuff, kBuff);
  }
  void listen_GenericUnitQuestAccepted(Args args, IZone& zone) override {
    Watch(args, zone, &ZoneEvents::OnQuestAccepted, kQuest);
  }
  // Completed in the hook's name is the zone's OnQuestCommitted event.
  void listen_GenericUnitQuestCompleted(Args args, IZone& zone) override {
    Watch(args, zone, &ZoneEvents::OnQuestCommitted, kQuest);
  }
  void listen_GenericUnitQuestDropped(Args args, IZone& zone) override {
    Watch(args, zone, &ZoneEvents::OnQuestDropped, kQuest);
  }
  // The firing names the player and the quest; what changed in the status is not in it.
  void listen_GenericUnitQuestStatusChanged(Args args, IZone& zone) override {
    Watch(args, zone, &ZoneEvents::OnQuestStatusChanged, kQuest);
  }

  // ---- Deeds ----

  void listen_GenericUnitPickUnit(Args args, IZone& zone) override {
    Watch(args, zone, &ZoneEvents::OnUnitPickUnit, kUnit);
  }
  void listen_GenericPlayerReady(Args args, IZone& zone) override {
    Watch(args, zone, &ZoneEvents::OnPlayerReady, kUnit);
  }
  void listen_SpecifyUnitAttack(Args args, IZoneUnit& unit) override { Watch(args, unit, &UnitEvents::OnAttack, kHit); }
  void listen_SpecifyUnitAttack_Prepare(Args args, IZoneUnit& unit) override {
    Watch(args, unit, &UnitEvents::OnAttack_Prepare, kHit);
  }
  void listen_SpecifyUnitAttack_Calculation(Args args, IZoneUnit& unit) override {
    Watch(args, unit, &UnitEvents::OnAttack_Calculation, kHit);
  }
  // The watched unit is the attacker, so TriggingUnit is the one that killed, not the one that
  // died.
  void listen_SpecifyUnitAttack_Kill(Args args, IZoneUnit& unit) override {
    Watch(args, unit, &UnitEvents::OnAttack_Kill, kHit);
  }
  void listen_GenericUnitLaunchSkill(Args args, IZone& zone) override {
    Watch(args, zone, &ZoneEvents::OnUnitLaunchSkill, kSkill);
  }
  void listen_SpecifyUnitLaunchSkill(Args args, IZoneUnit& unit) override {
    Watch(args, unit, &UnitEvents::OnLaunchSkill, kSkill);
  }
  void listen_SpecifyUnitSkillEnd(Args args, IZoneUnit& unit) override {
    Watch(args, unit, &UnitEvents::OnSkillEnd, kSkill);
  }

  // ---- Auras ----

  void listen_GenericUnitLaunchAura(Args args, IZone& zone) override {
    Watch(args, zone, &ZoneEvents::OnUnitLaunchAura, kAura);
  }
  void listen_SpecifyUnitLaunchAura(Args args, IZoneUnit& unit) override {
    Watch(args, unit, &UnitEvents::OnLaunchAura, kAura);
  }
  void listen_GenericUnitEnterAura(Args args, IZone& zone) override {
    Watch(args, zone, &ZoneEvents::OnUnitEnterAura, kAura);
  }
  void listen_SpecifyUnitEnterAura(Args args, IZoneUnit& unit) override {
    Watch(args, unit, &UnitEvents::OnEnterAura, kAura);
  }
  void listen_GenericUnitLeaveAura(Args args, IZone& zone) override {
    Watch(args, zone, &ZoneEvents::OnUnitLeaveAura, kAura);
  }
  void listen_SpecifyUnitLeaveAura(Args args, IZoneUnit& unit) override {
    Watch(args, unit, &UnitEvents::OnLeaveAura, kAura);
  }

  // ---- Others ----

  void listen_SpecifyUnitFallDown(Args args, IZoneUnit& unit) override {
    Watch(args, unit, &UnitEvents::OnFallDown, kUnit);
  }
  // Unlike the zone's hook there is no key to compare, so a change of any of the unit's variables
  // fires, and the firing doesn't tell which one it was.
  void listen_SpecifyUnitEnvironmentVarChange(Args args, IZoneUnit& unit) override {
    Watch(args, unit, &UnitEvents::OnEnvironmentVarChangeHandler, kUnit);
  }
  void listen_AOIStatusEntered(Args args, IZone& zone) override {
    Watch(args, zone, &ZoneEvents::OnUnitEnterAOI, kLayer);
  }
  void listen_AOIStatusLeft(Args args, IZone& zone) override { Watch(args, zone, &ZoneEvents::OnUnitLeaveAOI, kLayer); }

 private:
  // A counted reference for the handlers, so the trigger can't vanish while an event still calls
  // it. It needs an object that is already held by a Ref, so it can't be used from the
  // constructor.
  Ref<EventExecutor> Self() { return shared_from_this(); }

  // Takes the event as a member pointer and the fill as a mere type. For listen_GenericUnitDead,
  // Own gives the InstanceZone, own.*happening is its OnUnitDead, and kUnit writes the unit. The
  // arguments come by value because the handler keeps them after the hook has returned. The test
  // for kHit adds a const to Fill, since passing by value drops the one that the constexpr object
  // has.
  template <class Watched, class Happening, class Fill>
  void Watch(EventArguments args, Watched& watched, Happening happening, Fill) {
    // All firings of one subscription share the attributes, so a delayed run reads the damage of the latest hit.
    if constexpr (std::is_same_v<const Fill, decltype(kHit)>) args.Attributes();
    auto& own = Own(watched);
    Subscribe(own, own.*happening, [self = Self(), args](auto&... details) {
      // Each event gets its own copy, so the units or items of one firing don't overwrite those of
      // another that still runs.
      const auto firing = args.Copy();
      FillFrom(Fill(), *firing, details...);
      self->Fire(firing);
    });
  }

  // Does nothing once the trigger is disposed, as OnDisposed would come too late to take the
  // handler out again. The event must be a member of the owner, because the owner's lifetime
  // decides later whether the event may still be touched.
  template <class Owner, class Happening, class Handler>
  void Subscribe(Owner& owner, Happening& happening, Handler handler) {
    if (!IsDisposed()) UnsubscribeAtDisposal(owner, happening, happening.Subscribe(std::move(handler)));
  }

  // A unit may be gone by then. The zone is not, but it is not counted yet while it binds its scene's events.
  void UnsubscribeAtDisposal(GameData::Instance::IZoneAttributes& owner, HandlerList& happening, EventToken token) {
    // Found out now, by address: a zone that is not counted yet gives an empty weak reference,
    // which would look expired for good and leave the handler subscribed.
    const bool lasting = &owner == &ZoneAPI();
    OnDisposed.Subscribe([lasting, watched = owner.weak_from_this(), &happening, token](EventExecutor*) {
      // The event is held by plain reference, so the check has to come before it is touched; with
      // the unit gone, its event is gone too.
      if (lasting || !watched.expired()) happening.Unsubscribe(token);
    });
  }
};

}  // namespace

// The one way to make the adapter, whose class stays local to these sources. New puts it under a
// Ref from the start, which Self relies on.
Ref<EventTriggerAdapter> NewZoneEventTriggerAdapter(ZoneEventTriggerAdapterAPI api, Ref<IEventDataNode> evt,
                                                    WeakRef<IEventExecutorCollection> group) {
  return New<ZoneEventTriggerAdapter>(std::move(api), std::move(evt), std::move(group));
}

}  // namespace QuarnCore::Game3D::Host::ZoneEditor
