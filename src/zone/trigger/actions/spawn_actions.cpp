/*
 * Describes and runs the trigger actions that put units and items into a zone. The spawn bases
 * split the work in two: Locate fills an add record with position and template, then Add fills in
 * the rest and hands the record to the zone. Because the zone can hand back null, the follow-up
 * work on layer, looks or shape is done only on an object that was really added. AddSpawnActions
 * registers these nodes, along with two short actions that take a unit or an item out again.
 */
#include <mutex>

#include "zone/data/state/add_records.h"
#include "zone/data/templates/template_manager.h"
#include "zone/data/templates/unit_info.h"
#include "zone/trigger/bases/catalogue.h"

// The actions that put units and items into the zone. They do nothing without a position or a template, and a zone
// that is full refuses a unit without an error.
namespace QuarnCore::GameData::EventTrigger {
namespace {

// The layer of a player, for what is added into it.
Ref<IAoiStatus> LayerOfPlayer(const ZoneScope& scope, const Ref<UnitValue>& node) {
  const auto player = scope.ValueAs<IZonePlayer>(node);
  // Null stands both for a node that gives no player and for a player whose status is null. The
  // callers add nothing in either case.
  return player ? player->AoiStatus() : nullptr;
}

// ---- Units ----

struct UnitSpawn : ZoneAbstractAction {
  int32_t UnitTemplateID = 0;
  int32_t UnitLevel = 0;
  Ref<IntegerValue> Force = Literal(0);
  Text UnitName;
  Ref<PositionValue> Position = Origin();
  float Direction = 0;
  Ref<FlagValue::EditorPoint> StartPoint;  // optional

  // Shared by the unit nodes that derive from this struct. The place of the call decides where
  // these fields come among the node's own: AddUnitActionAOI describes Player first.
  static void DescribeSpawn(NodeBuilder& d) {
    using DescribedSelf = UnitSpawn;
    QUARN_FIELD(UnitTemplateID, "单位模板ID", Zone::TemplateIDAttribute(&TypeOf<Zone::UnitInfo>));
    QUARN_FIELD(UnitLevel, "单位等级", Zone::TemplateLevelAttribute());
    QUARN_FIELD(Force, "单位阵营");
    QUARN_FIELD(UnitName, "用户定义名字(编辑器名字)", Zone::NewUnitNameAttribute());
    QUARN_FIELD(Position, "位置");
    QUARN_FIELD(Direction, "朝向");
    QUARN_FIELD(StartPoint, "开始寻路");
  }

  // False when there is nothing to add.
  bool Locate(const ZoneScope& scope, Data::AddUnit& add) const {
    // Both parts are looked up before either is tested, so after a false result the record is half
    // filled and must not go to Add.
    add.pos = scope.Value(Position);
    add.template_ = scope.Templates().GetUnit(UnitTemplateID);
    // A position node reports "no position" as NaN, so this test keeps NaN coordinates out of the
    // zone.
    return add.template_ && !add.pos.IsNaN();
  }
  // Call it only after Locate has returned true, since position and template are taken as already
  // set. The result is null when the zone refuses the unit.
  Ref<IZoneUnit> Add(const ZoneScope& scope, Data::AddUnit& add) const {
    add.name = UnitName;
    add.force = scope.Force(Force);
    add.level = UnitLevel;
    add.direction = Direction;
    return scope.Zone().AddUnit(add);
  }
  // Only an NPC can take the attack order, so for other units StartPoint has no effect.
  void SendOnItsWay(const ZoneScope& scope, const Ref<IZoneUnit>& unit) const {
    const auto npc = As<IZoneNPC>(unit);
    if (!npc) return;
    if (const auto start = scope.ValueAs<IEditWayPoint>(StartPoint)) npc->AttackTo(start);
  }
};

struct AddUnitAction final : UnitSpawn {
  QUARN_NODE(AddUnitAction) {
    d.Node("添加单位", "单位", "添加单位({UnitTemplateID})到({Position})");
    DescribeSpawn(d);
    d.Record().Property("AddedUnit", &AddUnitAction::AddedUnit);
  }
  // A run that stops at Locate leaves the unit remembered from an earlier run in place, while a
  // refused unit overwrites it with null.
  void DoAction(const ZoneScope& scope) const override {
    Data::AddUnit add;
    if (!Locate(scope, add)) return;
    const auto unit = Add(scope, add);
    SendOnItsWay(scope, unit);
    // Taken only for the assignment, so the zone never adds a unit or starts an NPC while this
    // lock is held.
    const std::lock_guard guard(added_lock_);
    added_ = unit;
  }

  // That of the latest run in any zone, while it exists.
  Ref<IZoneUnit> AddedUnit() const {
    const std::lock_guard guard(added_lock_);
    return added_.lock();
  }

 private:
  // Mutable, like the reference below, because DoAction and AddedUnit are const yet have to lock
  // and record.
  mutable std::mutex added_lock_;
  // Weak, so that the node does not keep a removed unit alive.
  mutable WeakRef<IZoneUnit> added_;
};

struct AddUnitActionAOI final : UnitSpawn {
  Ref<UnitValue> Player = TriggingUnit();

  QUARN_NODE(AddUnitActionAOI) {
    d.Node("触发中的玩家添加AOI单位", "位面", "玩家({Player})添加单位({UnitTemplateID})到({Position})");
    QUARN_FIELD(Player, "玩家");
    DescribeSpawn(d);
  }
  void DoAction(const ZoneScope& scope) const override {
    const auto layer = LayerOfPlayer(scope, Player);
    Data::AddUnit add;
    // The layer is tested before Add. Tested later, a missing player would leave a unit in the
    // zone without the intended layer.
    if (!Locate(scope, add) || !layer) return;
    if (const auto unit = Add(scope, add)) {
      // The layer is set before the attack order, so the NPC already belongs to it when it sets
      // off.
      unit->SetAoiStatus(layer);
      SendOnItsWay(scope, unit);
    }
  }
};

struct CloneUnitAction final : ZoneAbstractAction {
  Ref<UnitValue> SrcUnit = TriggingUnit();
  Zone::UnitInfo::UnitType NewType = Zone::UnitInfo::UnitType::TYPE_MANUAL;
  Text NewName = "Clone";
  Ref<IntegerValue> NewForce = Literal(0);
  int32_t NewLevel = 0;
  Ref<PositionValue> Position = Origin();

  QUARN_NODE(CloneUnitAction) {
    d.Node("克隆单位", "单位", "克隆单位({SrcUnit})到({NewName})");
    QUARN_FIELD(SrcUnit, "克隆原始体");
    QUARN_FIELD(NewType, "克隆单位类型");
    QUARN_FIELD(NewName, "克隆单位名字", Zone::NewUnitNameAttribute());
    QUARN_FIELD(NewForce, "克隆单位阵营");
    QUARN_FIELD(NewLevel, "克隆单位等级");
    QUARN_FIELD(Position, "位置");
  }
  void DoAction(const ZoneScope& scope) const override {
    Data::AddUnit add;
    add.pos = scope.Value(Position);
    const auto source = scope.Value(SrcUnit);
    if (!source || add.pos.IsNaN()) return;
    // The new type is written to a clone of the template, as writing it to the source's own
    // template would change the source as well.
    add.template_ = source->TemplateData()->Clone();
    add.template_->UType = NewType;
    add.name = NewName;
    add.force = scope.Force(NewForce);
    add.level = NewLevel;
    // The clone faces the way its source does; the node has no field for it.
    add.direction = source->Direction();
    if (const auto clone = scope.Zone().AddUnit(add)) clone->SetVisibleInfo(source->VisibleInfo(), false);
  }
};

// A wall for one layer: a building with the place and the shape of a decoration.
struct AddAoiDecorationAction final : ZoneAbstractAction {
  // Any unit will do here, not just a player, because only its layer is read.
  Ref<UnitValue> AoiMasterUnit = TriggingUnit();
  Ref<FlagValue> CopyDecoration = Make<FlagValue, "EditorDecoration">();
  int32_t BuildingTemplateID = 0;
  Ref<IntegerValue> UnitLevel = Literal(0);
  Ref<IntegerValue> Force = Literal(0);
  // A node evaluated on each run, where the other spawn actions hold a fixed text.
  Ref<StringValue> UnitName = Literal(SharedText());

  QUARN_NODE(AddAoiDecorationAction) {
    d.Node("添加位面空气墙", "Flag", "{AoiMasterUnit}添加位面空气墙{CopyDecoration}");
    QUARN_FIELD(AoiMasterUnit, "位面宿主单位");
    QUARN_FIELD(CopyDecoration, "空气墙位置");
    QUARN_FIELD(BuildingTemplateID, "建筑模板ID", Zone::TemplateIDAttribute(&TypeOf<Zone::UnitInfo>));
    QUARN_FIELD(UnitLevel, "单位等级", Zone::TemplateLevelAttribute());
    QUARN_FIELD(Force, "单位阵营");
    QUARN_FIELD(UnitName, "用户定义名字(编辑器名字)", Zone::NewUnitNameAttribute());
  }
  void DoAction(const ZoneScope& scope) const override {
    const auto master = scope.Value(AoiMasterUnit);
    // Null when the flag is not a decoration, and then no wall is added.
    const auto decoration = scope.ValueAs<IEditDecoration>(CopyDecoration);
    Data::AddUnit add;
    add.template_ = scope.Templates().GetUnit(BuildingTemplateID);
    if (!master || !decoration || !add.template_) return;
    add.direction = decoration->Direction();
    add.pos = decoration->Position();
    add.force = scope.Force(Force);
    add.level = scope.Value(UnitLevel);
    add.name = scope.Value(UnitName).AsText();
    if (const auto wall = scope.Zone().AddUnit(add)) {
      wall->SetAoiStatus(master->AoiStatus());
      // The template supplies the building, but its shape is replaced by the decoration's once the
      // zone has accepted it.
      wall->SetZoneShape(decoration->ZoneShape());
    }
  }
};

// ---- Items ----

template <class Real>
struct ItemSpawn : ZoneAbstractAction {
  int32_t ItemTemplateID = 0;
  Text Name;
  Ref<IntegerValue> Force = Literal(0);
  Ref<PositionValue> Position = Origin();
  // Real is either a node, evaluated on each run, or a plain float. As a node it starts out null,
  // so the derived action has to give it a value.
  Real Direction{};

  // False when there is nothing to add.
  bool Locate(const ZoneScope& scope, Data::AddItem& add) const {
    add.pos = scope.Value(Position);
    add.template_ = scope.Templates().GetItem(ItemTemplateID);
    return add.template_ && !add.pos.IsNaN();
  }
  Ref<IZoneItem> Add(const ZoneScope& scope, Data::AddItem& add) const {
    add.name = Name;
    add.force = scope.Force(Force);
    add.direction = scope.Value(Direction);
    return scope.Zone().AddItem(add);
  }
};

struct AddItemAction final : ItemSpawn<Ref<RealValue>> {
  // Name and Direction belong to the base, so their defaults are assigned here. Without this,
  // Direction would stay a null node.
  AddItemAction() {
    Name = "";
    Direction = Literal(20.0f);
  }
  QUARN_NODE(AddItemAction) {
    d.Node("添加物品", "物品", "添加物品({ItemTemplateID})到({Position})");
    QUARN_FIELD(ItemTemplateID, "物品模板ID", Zone::TemplateIDAttribute(&TypeOf<Zone::ItemTemplate>));
    QUARN_FIELD(Name, "名字");
    // Described under a name that differs from the member's, hence the direct call to Field.
    // ItemName in AddItemActionAOI is done the same way.
    d.Field("TargetForce", &AddItemAction::Force, "阵营");
    QUARN_FIELD(Position, "位置");
    QUARN_FIELD(Direction, "方向");
  }
  void DoAction(const ZoneScope& scope) const override {
    // Nothing follows the add, so a null result needs no check.
    if (Data::AddItem add; Locate(scope, add)) Add(scope, add);
  }
};

struct AddItemActionAOI final : ItemSpawn<float> {
  Ref<UnitValue> Player = TriggingUnit();

  QUARN_NODE(AddItemActionAOI) {
    d.Node("触发中的玩家添加AOI道具", "位面", "玩家({Player})添加AOI道具({ItemTemplateID})到({Position})");
    QUARN_FIELD(Player, "玩家");
    QUARN_FIELD(ItemTemplateID, "道具模板ID", Zone::TemplateIDAttribute(&TypeOf<Zone::ItemTemplate>));
    QUARN_FIELD(Force, "道具阵营");
    QUARN_FIELD(Direction, "朝向");
    QUARN_FIELD(Position, "位置");
    d.Field("ItemName", &AddItemActionAOI::Name, "用户定义名字");
  }
  void DoAction(const ZoneScope& scope) const override {
    const auto layer = LayerOfPlayer(scope, Player);
    Data::AddItem add;
    // As with units, the layer must be known before the item enters the zone.
    if (!Locate(scope, add) || !layer) return;
    if (const auto item = Add(scope, add)) item->SetAoiStatus(layer);
  }
};

}  // namespace

void AddSpawnActions(Catalogue& nodes) {
  AddNodes<AddUnitAction, AddUnitActionAOI, CloneUnitAction, AddAoiDecorationAction, AddItemAction, AddItemActionAOI>(
      nodes.module);
  nodes.Action({"RemoveUnitAction", "直接移除单位", "单位", "直接移除({Unit})"}, Unit())
      .Does([](auto& scope, auto& unit) { scope.Zone().RemoveObject(unit); });
  nodes
      .Action({"RemoveItemAction", "直接移除物品", "物品", "直接移除({Item})"},
              Given("Item", "物品", Make<ItemValue, "NamedItem">))
      .Does([](auto& scope, auto& item) { scope.Zone().RemoveObject(item); });
}

}  // namespace QuarnCore::GameData::EventTrigger
