#include "trigger/sentences/event_string_builder.h"
#include "zone/data/state/add_records.h"
#include "zone/data/state/unit_statistic.h"
#include "zone/trigger/bases/catalogue.h"

// Orders that steer a unit, alone or in a queue. Manual ones drive a unit that does nothing by itself; forced ones
// override what any unit is doing. Five of them exist in both kinds.
namespace QuarnCore::GameData::EventTrigger {
namespace {

// Whether a queue waits for the unit's word that an order is done, or takes the next one at once.
enum class Then { Wait, GoOn };

template <class D>
struct OrderFor : ZoneAbstractAction {
  using Driven = D;
  // Evaluates the order and gives it to the unit, which need not be the order's own.
  virtual Then HandTo(Driven& unit, const ZoneScope& scope, OrderDone done) const = 0;
};

struct ManualUnitAction : OrderFor<IZoneManualUnit> {
  static constexpr bool kManual = true;
  static constexpr std::string_view kPrefix = "ManualUnit";
  static constexpr DescAttribute kMenu{"手动控制", "单位 - 手动控制"};
  static Ref<UnitValue> InitialUnit() { return Make<UnitValue, "Editor">(); }

  QUARN_NODE_BASE(ManualUnitAction);
};
QUARN_DESCRIBE(ManualUnitAction) {
  d.Class(ZoneNodeName("ManualUnitAction"), Base<ZoneAbstractAction>, kMenu);
}

struct ForceUnitAction : OrderFor<IZoneUnit> {
  static constexpr bool kManual = false;
  static constexpr std::string_view kPrefix = "ForceUnit";
  static constexpr DescAttribute kMenu{"强制动作", "单位 - 剧情/强制动作"};
  static Ref<UnitValue> InitialUnit() { return TriggingUnit(); }

  QUARN_NODE_BASE(ForceUnitAction);
};
QUARN_DESCRIBE(ForceUnitAction) {
  d.Class(ZoneNodeName("ForceUnitAction"), Base<ZoneAbstractAction>, kMenu);
}

// ---- How each kind of unit takes an order ----

Then Give(IZoneUnit& unit, const ForcedOrder& order, OrderDone done) {
  unit.QueueUnitAction(order, std::move(done));
  return Then::Wait;
}

Then Give(IZoneManualUnit& unit, const ForcedOrder& order, OrderDone done) {
  if (const auto* turn = std::get_if<ForcedFaceTo>(&order)) {
    unit.FaceTo(turn->Direction);
    return Then::GoOn;
  }
  if (const auto* idle = std::get_if<ForcedIdle>(&order)) {
    unit.QueueIdle(idle->TimeSEC, std::move(done));
  } else if (const auto* move = std::get_if<ForcedMove>(&order)) {
    unit.QueueMoveTo(move->Pos, std::move(done));
  } else if (const auto* skill = std::get_if<ForcedLaunchSkill>(&order)) {
    unit.QueueLaunchSkill(skill->SkillTemplateID, skill->RandomSkill, std::move(done));
  } else if (const auto* action = std::get_if<ForcedDoAction>(&order)) {
    unit.QueueDoAction(action->TimeSEC, action->ActionName, std::move(done));
  }
  return Then::Wait;
}

// ---- The orders ----

// One that names a unit, for when it runs outside a queue.
template <class Kind>
struct UnitOrder : Kind {
  Ref<UnitValue> Unit = Kind::InitialUnit();

  static void DescribeOrder(NodeBuilder& d, std::string_view name, std::string_view menu, std::string_view sentence) {
    d.Named(d.Join({Kind::kPrefix, name}));
    d.Node(menu, Kind::kMenu.Category, d.Join({Kind::kMenu.Desc, "({Unit})", sentence}));
    d.Field("Unit", &UnitOrder::Unit, "单位");
  }
  Ref<typename Kind::Driven> OwnUnit(const ZoneScope& scope) const {
    return scope.ValueAs<typename Kind::Driven>(Unit);
  }
  void DoAction(const ZoneScope& scope) const override {
    if (const auto unit = OwnUnit(scope)) this->HandTo(*unit, scope, nullptr);
  }
};

template <class Kind>
struct IdleOrder final : UnitOrder<Kind> {
  Ref<RealValue> TimeSEC = Literal(20.0f);

  QUARN_NODE(IdleOrder) {
    IdleOrder::DescribeOrder(d, "IdleAction", "单位待机", "待机{TimeSEC}秒");
    QUARN_FIELD(TimeSEC, "待机时间");
  }
  Then HandTo(typename Kind::Driven& unit, const ZoneScope& scope, OrderDone done) const override {
    return Give(unit, ForcedIdle{scope.Value(TimeSEC)}, std::move(done));
  }
};

template <class Kind>
struct PlayOrder final : UnitOrder<Kind> {
  Text ActionName;
  Ref<RealValue> TimeSEC = Literal(20.0f);

  QUARN_NODE(PlayOrder) {
    PlayOrder::DescribeOrder(d, Kind::kManual ? "DoClientAction" : "DoAction", "单位做动作", "做动作{ActionName}");
    QUARN_FIELD(ActionName, "动作名字");
    QUARN_FIELD(TimeSEC, "动作持续时间(秒)");
  }
  Then HandTo(typename Kind::Driven& unit, const ZoneScope& scope, OrderDone done) const override {
    return Give(unit, ForcedDoAction{ActionName, scope.Value(TimeSEC)}, std::move(done));
  }
};

template <class Kind>
struct MoveOrder final : UnitOrder<Kind> {
  Ref<PositionValue> Pos = Origin();

  QUARN_NODE(MoveOrder) {
    MoveOrder::DescribeOrder(d, "MoveAction", "单位移动", "移动到{Pos}");
    QUARN_FIELD(Pos, "位置");
  }
  Then HandTo(typename Kind::Driven& unit, const ZoneScope& scope, OrderDone done) const override {
    const Vector3 pos = scope.Value(Pos);
    return pos.IsNaN() ? Then::GoOn : Give(unit, ForcedMove{pos}, std::move(done));
  }
  // By itself, the manual order is an ordinary move that starts at once.
  void DoAction(const ZoneScope& scope) const override {
    if (!Kind::kManual) return UnitOrder<Kind>::DoAction(scope);
    const auto unit = this->OwnUnit(scope);
    const Vector3 pos = scope.Value(Pos);
    if (unit && !pos.IsNaN()) unit->StartMoveTo(pos);
  }
};

template <class Kind>
struct TurnOrder final : UnitOrder<Kind> {
  Ref<RealValue> Direction = Literal(20.0f);

  QUARN_NODE(TurnOrder) {
    TurnOrder::DescribeOrder(d, "FaceToAction", "单位改变朝向", "转向到{Direction}");
    QUARN_FIELD(Direction, "方向");
  }
  Then HandTo(typename Kind::Driven& unit, const ZoneScope& scope, OrderDone done) const override {
    return Give(unit, ForcedFaceTo{scope.Value(Direction)}, std::move(done));
  }
};

template <class Kind>
struct SkillOrder final : UnitOrder<Kind> {
  Ref<BooleanValue> RandomSkill = Literal(true);
  int32_t SkillTemplateID = 0;

  QUARN_NODE(SkillOrder) {
    SkillOrder::DescribeOrder(d, "LaunchSkillAction", "单位释放技能", "释放技能{SkillTemplateID}");
    QUARN_FIELD(RandomSkill, "随机技能，如果为True，则SkillTemplateID无效");
    QUARN_FIELD(SkillTemplateID, "技能模板ID", Zone::TemplateIDAttribute(&TypeOf<Zone::SkillTemplate>));
  }
  Then HandTo(typename Kind::Driven& unit, const ZoneScope& scope, OrderDone done) const override {
    return Give(unit, ForcedLaunchSkill{SkillTemplateID, scope.Value(RandomSkill)}, std::move(done));
  }
  // By itself, the manual order launches at once, and never at random.
  void DoAction(const ZoneScope& scope) const override {
    if (!Kind::kManual) return UnitOrder<Kind>::DoAction(scope);
    if (const auto unit = this->OwnUnit(scope)) unit->LaunchSkill(SkillTemplateID, {});
  }
};

struct ManualUnitFocuseAttackAction final : UnitOrder<ManualUnitAction> {
  Ref<UnitValue> Target = InitialUnit();

  QUARN_NODE(ManualUnitFocuseAttackAction) {
    DescribeOrder(d, "FocuseAttackAction", "开始攻击单位", "开始攻击单位{Target}");
    QUARN_FIELD(Target, "目标");
  }
  Then HandTo(IZoneManualUnit& unit, const ZoneScope& scope, OrderDone) const override {
    if (const auto target = scope.Value(Target)) unit.FocuseAttack(target);
    return Then::GoOn;
  }
  void DoAction(const ZoneScope& scope) const override {
    const auto unit = OwnUnit(scope);
    const auto target = scope.Value(Target);
    if (unit && target) unit->FocuseAttack(target);
  }
};

struct ManualUnitWaitCommandAction final : ManualUnitAction {
  Ref<RealValue> WaitTimeSEC = Literal(20.0f);

  QUARN_NODE(ManualUnitWaitCommandAction) {
    d.Node("等待下一条指令(仅队列中有效)", kMenu.Category, "等待{WaitTimeSEC}秒");
    QUARN_FIELD(WaitTimeSEC, "等待时间");
  }
  Then HandTo(IZoneManualUnit& unit, const ZoneScope& scope, OrderDone done) const override {
    unit.Wait(scope.Value(WaitTimeSEC), std::move(done));
    return Then::Wait;
  }
  void DoAction(const ZoneScope&) const override {}
};

// ---- Queues ----

// Plays the orders of one run of a queue, which ends with the life in which the unit has begun it, and at an entry that
// is none. Only the unit's pending order holds it, so it goes with the unit; the disposal of the executor does not stop
// it.
template <class Kind>
class ActionQueueExecuter : public std::enable_shared_from_this<ActionQueueExecuter<Kind>> {
 public:
  ActionQueueExecuter(const ZoneScope& scope, const Ref<typename Kind::Driven>& unit, ArrayList<Ref<Kind>> actions)
      : kept_(scope), unit_(unit), actions_(std::move(actions)), deaths_(unit->Statistic().DeadCount()) {}

  void TakeOrders(const ZoneScope& scope) {
    const auto unit = unit_.lock();
    const OrderDone done = [self = this->shared_from_this()] {
      self->kept_.Resume([self](const ZoneScope& later) { self->TakeOrders(later); });
    };
    while (unit && unit->Statistic().DeadCount() == deaths_ && next_ < actions_.Count() && actions_[next_]) {
      if (actions_[next_++]->HandTo(*unit, scope, done) == Then::Wait) return;
    }
  }

 private:
  const KeptScope kept_;
  const WeakRef<typename Kind::Driven> unit_;
  const ArrayList<Ref<Kind>> actions_;
  const int32_t deaths_;  // not whether it is dead: a wait may end after its return
  int32_t next_ = 0;
};

template <class Kind>
struct ControlQueue final : ZoneAbstractAction {
  Ref<UnitValue> Unit = Kind::InitialUnit();
  NodeList<Kind> Actions = NewList<Kind>();

  QUARN_NODE(ControlQueue) {
    d.Named(d.Join({Kind::kPrefix, "ControlQueue"})).Node("一系列动作", Kind::kMenu.Category);
    QUARN_FIELD(Unit, "单位");
    QUARN_FIELD(Actions, "动作序列", ListAttribute(Types<Kind>));
  }
  void ToFunctionText(EventStringBuilder& sw) const override {
    sw.AppendFormat("({0})执行序列", {Unit}).AppendLine().IndentBegin("{").AppendLine(Actions).IndentEnd("}");
  }
  void DoAction(const ZoneScope& scope) const override {
    const auto unit = scope.ValueAs<typename Kind::Driven>(Unit);
    if (unit) New<ActionQueueExecuter<Kind>>(scope, unit, *Actions)->TakeOrders(scope);
  }
};

template <class Kind>
void AddSharedOrders(Module& module) {
  AddNodes<Kind, IdleOrder<Kind>, PlayOrder<Kind>, MoveOrder<Kind>, TurnOrder<Kind>, SkillOrder<Kind>,
           ControlQueue<Kind>>(module);
}

}  // namespace

void AddUnitOrders(Catalogue& nodes) {
  AddSharedOrders<ManualUnitAction>(nodes.module);
  AddNodes<ManualUnitFocuseAttackAction, ManualUnitWaitCommandAction>(nodes.module);
  AddSharedOrders<ForceUnitAction>(nodes.module);
}

}  // namespace QuarnCore::GameData::EventTrigger
