/*
 * Adds trigger actions that change flags of the scene or wait for a unit to cross one. Three act
 * on a flag at once and switch it off, switch it on or set its tag. The crossing node only hands
 * its action to OnNextCrossing, which runs it later with the scope of the crossing. The last node
 * gives a unit the place, facing and shape of a decoration.
 */
#include "trigger/nodes/default_nodes.h"
#include "trigger/sentences/event_string_builder.h"
#include "zone/data/scene/scene_objects.h"
#include "zone/trigger/bases/catalogue.h"
#include "zone/trigger/bases/crossings.h"

namespace QuarnCore::GameData::EventTrigger {
namespace {

// Runs its action at the unit's next crossing, also when the event is no longer active then.
template <class Place, Crossing kCrossing>
struct WhenUnitCrosses final : ZoneAbstractAction {
  static constexpr bool kRegion = std::is_same_v<Place, IEditRegion>;
  static constexpr std::string_view kVerb = kCrossing == Crossing::Enter ? "进入" : "离开";

  Ref<UnitValue> Unit = TriggingUnit();
  Ref<FlagValue> Flag = NewNode<FlagValue, FlagValue::Editor<Place>>();
  Ref<AbstractAction> Action = Nothing();

  QUARN_NODE(WhenUnitCrosses) {
    const char* const place = kRegion ? "Region" : "Area";
    const char* const label = kRegion ? "区域" : "Area";
    // With IEditRegion and Crossing::Enter this gives WhenUnitEnterRegionOnceDo. The field is
    // named after the place too, Region or Area, although the member is Flag in both cases.
    d.Named(d.Join({"WhenUnit", kCrossing == Crossing::Enter ? "Enter" : "Leave", place, "OnceDo"}));
    d.Node(d.Join({"当指定单位", kVerb, label, "一次DO"}), "Flag");
    QUARN_FIELD(Unit, "单位");
    d.Field(place, &WhenUnitCrosses::Flag, label);
    QUARN_FIELD(Action, "动作");
  }
  void ToFunctionText(EventStringBuilder& sw) const override {
    sw.AppendKeyword("WHEN").AppendFormat(" {0}{1}{2}一次 ", {Unit, kVerb, Flag}).AppendKeyword("DO").AppendLine();
    sw.IndentBegin("{").Append(Action).IndentEnd("}");
  }
  void DoAction(const ZoneScope& scope) const override {
    // The action gets the scope of the crossing, not the one that began the wait. The lambda keeps
    // a bare `this`, so the node must outlive the wait.
    OnNextCrossing<Place>(scope, Unit, kCrossing, Flag, [this](const ZoneScope& crossed) { crossed.Run(Action); });
  }
};

struct CopyDecorationShape final : ZoneAbstractAction {
  Ref<UnitValue> Unit = TriggingUnit();
  Text DecorationName;

  QUARN_NODE(CopyDecorationShape) {
    d.Node("复制空气墙碰撞", "单位碰撞", "{Unit}复制空气墙{DecorationName}碰撞");
    QUARN_FIELD(Unit, "单位");
    QUARN_FIELD(DecorationName, DescAttribute("复制空气墙碰撞", "碰撞"),
                Zone::SceneObjectIDAttribute(&TypeOf<Zone::ZoneEditor::DecorationData>));
  }
  void DoAction(const ZoneScope& scope) const override {
    const auto wall = scope.Zone().GetFlag<IEditDecoration>(DecorationName);
    const auto unit = scope.Value(Unit);
    // Both are looked up before anything is changed, so a missing decoration or unit leaves
    // everything as it was.
    if (!wall || !unit) return;
    unit->FaceTo(wall->Direction());
    unit->Transport(wall->Position());
    unit->SetZoneShape(wall->ZoneShape());
  }
};

}  // namespace

void AddFlagActions(Catalogue& nodes) {
  const auto anyFlag = Given("Flag", "Flag", Make<FlagValue, "EditorPoint">);
  nodes.Action({"FlagCloseAction", "关闭Flag(包括空气墙)", "Flag", "关闭({Flag})"}, anyFlag)
      .Does([](auto&, auto& flag) { flag->SetEnable(false); });
  nodes.Action({"FlagOpenAction", "开启Flag(包括空气墙)", "Flag", "开启({Flag})"}, anyFlag).Does([](auto&, auto& flag) {
    flag->SetEnable(true);
  });
  nodes.Action({"FlagTagAction", "设置Flag的Tag", "Flag", "{Flag}.Tag={Tag}"}, anyFlag, Given("Tag", "Tag", NullString))
      .Does([](auto&, auto& flag, auto& tag) { flag->SetTag(tag.AsText()); });

  // Each pair of place and crossing is a node type of its own, and is known to the module only
  // when listed here.
  AddNodes<WhenUnitCrosses<IEditRegion, Crossing::Enter>, WhenUnitCrosses<IEditRegion, Crossing::Leave>,
           WhenUnitCrosses<IEditArea, Crossing::Enter>, WhenUnitCrosses<IEditArea, Crossing::Leave>,
           CopyDecorationShape>(nodes.module);
}

}  // namespace QuarnCore::GameData::EventTrigger
