#pragma once

#include "io/serializable.h"
#include "trigger/model/node_bases.h"

namespace QuarnCore::Reflection {
struct DescAttribute;
}

namespace QuarnCore::GameData {

struct IZoneEnvironmentVar : QuarnCore::EventTrigger::IEnvironmentVar {
  QUARN_DESCRIBED(IZoneEnvironmentVar);
};

}  // namespace QuarnCore::GameData

namespace QuarnCore::GameData::Zone::ZoneEditor {

namespace Nodes = QuarnCore::EventTrigger;

struct EventLocalVars : IO::IExternalizable {
  Nodes::NodeList<Nodes::EventLocalVar> Datas = New<ArrayList<Ref<Nodes::EventLocalVar>>>();

  QUARN_STREAMED(EventLocalVars);
};

struct EventTriggers : IO::IExternalizable {
  Nodes::NodeList<Nodes::AbstractTrigger> Datas = New<ArrayList<Ref<Nodes::AbstractTrigger>>>();

  QUARN_STREAMED(EventTriggers);
};

struct EventConditions : IO::IExternalizable {
  Nodes::NodeList<Nodes::AbstractCondition> Datas = New<ArrayList<Ref<Nodes::AbstractCondition>>>();

  QUARN_STREAMED(EventConditions);
};

struct EventActions : IO::IExternalizable {
  Nodes::NodeList<Nodes::AbstractAction> Datas = New<ArrayList<Ref<Nodes::AbstractAction>>>();

  QUARN_STREAMED(EventActions);
};

// One event of a designer's script: when a trigger fires and the conditions hold, the actions run.
struct EventRecord : IO::IExternalizable, Nodes::IEventDataNode {
  Text Name = "Unnamed";
  bool Active = true;
  Text Comment = "";
  Text SavePath;            // its folder in the editor's tree
  int32_t DelayTimeMS = 0;  // between a firing and its actions
  Ref<ZoneEditor::EventLocalVars> LocalVars = New<ZoneEditor::EventLocalVars>();
  Ref<ZoneEditor::EventTriggers> Triggers = New<ZoneEditor::EventTriggers>();
  Ref<ZoneEditor::EventConditions> Conditions = New<ZoneEditor::EventConditions>();
  Ref<ZoneEditor::EventActions> Actions = New<ZoneEditor::EventActions>();

  Text EventName() const final { return Name; }
  void SetEventName(Text value) final { Name = std::move(value); }
  bool EventIsActive() const final { return Active; }
  void SetEventIsActive(bool value) final { Active = value; }
  Text EventComment() const final { return Comment; }
  void SetEventComment(Text value) final { Comment = std::move(value); }
  Text EventTreePath() const final { return SavePath; }
  void SetEventTreePath(Text value) final { SavePath = std::move(value); }
  int32_t EventDelayTimeMS() const final { return DelayTimeMS; }
  void SetEventDelayTimeMS(int32_t value) final { DelayTimeMS = value; }
  Nodes::NodeList<Nodes::EventLocalVar> EventLocalVars() const final { return LocalVars ? LocalVars->Datas : nullptr; }
  Nodes::NodeList<Nodes::AbstractTrigger> EventTriggers() const final { return Triggers ? Triggers->Datas : nullptr; }
  Nodes::NodeList<Nodes::AbstractCondition> EventConditions() const final {
    return Conditions ? Conditions->Datas : nullptr;
  }
  Nodes::NodeList<Nodes::AbstractAction> EventActions() const final { return Actions ? Actions->Datas : nullptr; }

  std::string ToString() const { return Name.value_or(""); }
  // Written and read back with the persistence codec.
  Ref<Object> CloneObject() const final;

  QUARN_STREAMED(EventRecord);
};

// An event of a scene. A new one has a trigger, a condition and an action; one that was read only what was stored.
struct ZoneEvent : EventRecord {
  ZoneEvent();
  Ref<ZoneEvent> Clone() const { return StaticCast<ZoneEvent>(CloneObject()); }

  QUARN_STREAMED(ZoneEvent);
};

// The same for an event that runs for one unit.
struct UnitEvent : EventRecord {
  UnitEvent();
  Ref<UnitEvent> Clone() const { return StaticCast<UnitEvent>(CloneObject()); }

  QUARN_STREAMED(UnitEvent);
};

// A variable of a scene.
struct ZoneVar : IO::IExternalizable, IZoneEnvironmentVar {
  Text Key;
  Any Value;  // the first one, or a node that gives it
  bool SyncToClient = false;

  Text GetKey() const final { return Key; }
  void SetKey(Text value) final { Key = std::move(value); }
  Any GetValue() const final { return Value; }
  void SetValue(Any value) final { Value = std::move(value); }
  bool GetSyncToClient() const final { return SyncToClient; }
  void SetSyncToClient(bool value) final { SyncToClient = value; }

  // How the editor describes the value's class, or null.
  const Reflection::DescAttribute* ValueDesc() const;
  std::string ToString() const { return Key.value_or(""); }

  QUARN_STREAMED(ZoneVar);
};

// The nodes that work on a zone lie above this folder, and come in through here. Until then new events lack them.
struct ZoneNodes {
  Ref<Nodes::AbstractTrigger> (*SceneInitialized)();
  Ref<Nodes::AbstractTrigger> (*BindingUnitDamaged)();
  Ref<Nodes::AbstractAction> (*UnitAddBuffAction)();
};
// At start-up, before scenes are read. Calling it again with the same nodes does no harm.
void InstallZoneNodes(const ZoneNodes& nodes);

}  // namespace QuarnCore::GameData::Zone::ZoneEditor
