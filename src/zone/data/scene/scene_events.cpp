/*
 * Describes a scene's event and variable records for reflection and streaming, and gives new
 * events their starting nodes. The nodes that work on a zone are reached through three function
 * pointers: InstallZoneNodes stores them, and the ZoneEvent and UnitEvent constructors call them.
 * Events built before that call stay without those nodes, as nothing here adds them later.
 */
#include "zone/data/scene/scene_events.h"

#include <atomic>

#include "trigger/nodes/default_nodes.h"
#include "zone/data/factory/zone_data_factory.h"
#include "zone/data/records/describe.h"

namespace QuarnCore::GameData {

QUARN_DESCRIBE(IZoneEnvironmentVar) {
  d.Interface("QuarnCore.GameData.IZoneEnvironmentVar", Implements<QuarnCore::EventTrigger::IEnvironmentVar>);
}

}  // namespace QuarnCore::GameData

namespace QuarnCore::GameData::Zone::ZoneEditor {

QUARN_DESCRIBE_STREAMED(EventLocalVars) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.EventLocalVars", Base<IO::IExternalizable>);
  QUARN_FIELD(Datas, ListAttribute(Types<Nodes::EventLocalVar>));
}

QUARN_DESCRIBE_STREAMED(EventTriggers) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.EventTriggers", Base<IO::IExternalizable>);
  // The element type is the abstract base, so one list can mix different classes of trigger. The
  // conditions and actions below work the same way.
  QUARN_FIELD(Datas, ListAttribute(Types<Nodes::AbstractTrigger>));
}

QUARN_DESCRIBE_STREAMED(EventConditions) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.EventConditions", Base<IO::IExternalizable>);
  QUARN_FIELD(Datas, ListAttribute(Types<Nodes::AbstractCondition>));
}

QUARN_DESCRIBE_STREAMED(EventActions) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.EventActions", Base<IO::IExternalizable>);
  QUARN_FIELD(Datas, ListAttribute(Types<Nodes::AbstractAction>));
}

QUARN_DESCRIBE_STREAMED(EventRecord) {
  // Abstract, and without a message type of its own: ZoneEvent and UnitEvent each bring one and
  // inherit the fields described here.
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.EventRecord", Base<IO::IExternalizable>, Mark::Abstract,
          TableClassAttribute("Name"), Implements<Nodes::IEventData, Nodes::IEventDataNode>);
  QUARN_FIELD(Name);
  QUARN_FIELD(Active);
  QUARN_FIELD(Comment);
  QUARN_FIELD(SavePath);
  QUARN_FIELD(DelayTimeMS);
  QUARN_FIELD(LocalVars);
  QUARN_FIELD(Triggers);
  QUARN_FIELD(Conditions);
  QUARN_FIELD(Actions);
}

QUARN_DESCRIBE_STREAMED(ZoneEvent) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.ZoneEvent", Base<EventRecord>, IO::MessageTypeAttribute(0x4501));
}

QUARN_DESCRIBE_STREAMED(UnitEvent) {
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.UnitEvent", Base<EventRecord>, IO::MessageTypeAttribute(0x4502));
}

QUARN_DESCRIBE_STREAMED(ZoneVar) {
  using Self = ZoneVar;
  // On the wire the flag goes first, then key and value, unlike the field list below. Changing the
  // WireOrder changes how data that is already stored gets read.
  d.Class("QuarnCore.GameData.Zone.ZoneEditor.ZoneVar", Base<IO::IExternalizable>, IO::MessageTypeAttribute(0x4500),
          TableClassAttribute("Key"), Implements<IZoneEnvironmentVar, Nodes::IEnvironmentVar>,
          IO::WireOrder(&Self::SyncToClient, &Self::Key, &Self::Value));
  QUARN_FIELD(Key);
  QUARN_FIELD(Value);
  QUARN_FIELD(SyncToClient);
}

namespace {

// Null until InstallZoneNodes runs. Each pointer is atomic on its own but the three are not
// swapped as a group, so an event built during the install may find one set and another still
// null.
std::atomic<decltype(ZoneNodes::SceneInitialized)> sceneTrigger;
std::atomic<decltype(ZoneNodes::BindingUnitDamaged)> unitTrigger;
std::atomic<decltype(ZoneNodes::UnitAddBuffAction)> unitAction;

}  // namespace

void InstallZoneNodes(const ZoneNodes& nodes) {
  sceneTrigger = nodes.SceneInitialized;
  unitTrigger = nodes.BindingUnitDamaged;
  unitAction = nodes.UnitAddBuffAction;
}

// EventRecord's member initialisers have already made the holders and their lists, so they can be
// filled without null checks. Before the install, a new event gets AlwaysTrue and DoNoting but no
// trigger.
ZoneEvent::ZoneEvent() {
  // Loaded once into a local, so the pointer that is tested is also the one that is called.
  if (const auto create = sceneTrigger.load()) Triggers->Datas->Add(create());
  Conditions->Datas->Add(New<Nodes::AlwaysTrue>());
  Actions->Datas->Add(New<Nodes::DoNoting>());
}

// Trigger and action both depend on the install here: before it, a new unit event holds AlwaysTrue
// alone.
UnitEvent::UnitEvent() {
  if (const auto create = unitTrigger.load()) Triggers->Datas->Add(create());
  Conditions->Datas->Add(New<Nodes::AlwaysTrue>());
  if (const auto create = unitAction.load()) Actions->Datas->Add(create());
}

// Shared by both event classes. Their Clone() casts the result to its own class, so the codec must
// give back the class of the object it was handed.
Ref<Object> EventRecord::CloneObject() const {
  return IO::CloneUtils::CloneThroughStream(ZoneDataFactory::Factory().PersistCodec(), nullptr, *this);
}

const DescAttribute* ZoneVar::ValueDesc() const {
  // An empty Value is caught first and gives null, without being asked for its type.
  return Value ? Value.GetType()->FindMark<DescAttribute>() : nullptr;
}

}  // namespace QuarnCore::GameData::Zone::ZoneEditor
