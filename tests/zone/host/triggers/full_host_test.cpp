/*
 * Runs the nodes that need more than the plain stage offers: quests, and layers that belong to a
 * player. A factory supplies a quest adapter that answers each request at once through the
 * matching handler, and a layer for a player. Two tests follow quests and layers through bound
 * events and the notes these leave. The last one creates every node class by reflection, fills its
 * fields through Furnish and runs it for a player, a puppet and a monster.
 */
#include "reflection/access/property_util.h"
#include "support/zone_trigger/node_classes.h"
#include "zone/data/state/variables.h"
#include "zone/host/runtime/zone_host_factory.h"
#include "zone/host/space/object_aoi_status.h"
#include "zone/host/triggers/stage_test.h"
#include "zone/trigger/bases/zone_values.h"

namespace QuarnCore::Game3D::Host::ZoneEditor {
namespace {

// A host with quests, which grants every request, and with layers.
class FullHostFactory : public SimpleZoneHostFactory {
 public:
  Ref<IQuestAdapter> CreateQuestAdapter(InstanceZone& zone) override { return New<Granting>(zone); }
  // The layer is also set on the player before it is returned. The unit then knows its layer by
  // the time the caller gets it.
  Ref<ObjectAoiStatus> CreateAOI(InstancePlayer* player) override {
    const auto layer = New<ObjectAoiStatus>(player);
    static_cast<IZoneUnit&>(*player).SetAoiStatus(layer);
    return layer;
  }

 private:
  // Each request calls its handler before it returns, so the quest events follow without any
  // answer from outside. Nothing is checked or turned down here; a refusal seen in a test comes
  // from the nodes.
  struct Granting final : IQuestAdapter {
    using IQuestAdapter::IQuestAdapter;
    void DoAcceptQuest(const Text& player, const Text& quest, const Text&) override {
      OnQuestAcceptedHandler(player, quest);
    }
    void DoCommitQuest(const Text& player, const Text& quest, const Text&) override {
      OnQuestCommittedHandler(player, quest);
    }
    void DoDropQuest(const Text& player, const Text& quest, const Text&) override {
      OnQuestDroppedHandler(player, quest);
    }
    void DoUpdateQuestStatus(const Text& player, const Text& quest, const Text& key, const Text& value) override {
      OnQuestStatusChangedHandler(player, quest, key, value);
    }
  };
};

class FullHostTest : public StageTest {
 protected:
  // Each call adds another player of the same name, so a test calls this once and keeps the
  // reference.
  InstancePlayer& Pia() {
    InstancePlayer& player = AddPlayer(kPlayer, 1, {30, 10, 0}, "Pia");
    Step();
    return player;
  }

  // Gives the fields of a node what is on the stage, so that it does not stop at something missing.
  void Furnish(const Any& node, const char* unit) {
    namespace Nodes = GameData::EventTrigger;
    for (const FieldInfo* field : Reflection::PropertyUtil::GetFields(*node.GetType(), false)) {
      // Types are compared by address, which is an exact match. A field declared with a base or
      // derived type of these goes on to the later branches.
      const Type& type = field->FieldType();
      const Any held = field->GetValue(node.Address());
      const auto set = [&](const Any& value) { SetField(node, {field->Name, value}); };
      if (&type == &TypeOf<Nodes::UnitValue>()) {
        set(UnitNamed(field->Name == "Target" || field->Name == "VIP" ? "Bob" : unit));
      } else if (&type == &TypeOf<Nodes::ItemValue>()) {
        set(Gem());
      } else if (&type == &TypeOf<Nodes::PositionValue>()) {
        set(At({24, 24, 0}));
      } else if (field->Name == "EditorName") {
        // The attribute says which kind of scene object the name refers to, and every field called
        // EditorName is expected to carry it. Kinds not listed, such as decorations, get "Wall".
        const auto& kind = field->Get<Zone::SceneObjectIDAttribute>()->ObjectType().Name();
        set(kind == "RegionData"  ? "Camp"
            : kind == "AreaData"  ? "Field"
            : kind == "PointData" ? "Post"
            : kind == "UnitData"  ? unit
                                  : "Wall");
      } else if (const auto* id = field->Get<Zone::TemplateIDAttribute>()) {
        // A node that refers to another kind of template needs an entry in this map.
        const HashMap<std::string_view, int32_t> ids{{"UnitInfo", kMonster},    {"BuffTemplate", kBuff},
                                                     {"AuraTemplate", kAura},   {"ItemTemplate", kGem},
                                                     {"SkillTemplate", kSkill}, {"SpellTemplate", kSpell}};
        set(ids.At(id->TemplateType().Name()));
      } else if (field->Name == "array") {
        set(ListOf({"text"}));
      } else if (held.Is<Ref<EventTrigger::AbstractValue>>()) {
        // A value node that is already in place is kept and its own fields are filled in turn, so
        // nested values are furnished at any depth.
        Furnish(held, unit);
      }
    }
  }

  InForce<FullHostFactory> factory;
};

TEST_F(FullHostTest, QuestsAreAskedForAndHeardOf) {
  const Any quest = Say(Node("TriggingQuestIdentify"));
  const Any accepted = Say(Node("QuestAcceptedSV"));
  // The field is read before and after the update. "none" comes from the accepted event, which
  // then changes the status, and "value" from the updated event that the change sets off.
  BindEvents(
      {{.name = "accepted",
        .triggers = {Node("OnQuestAccepted")},
        .actions = {quest, Say(Node("GetQuestState")), Say(Node("GetQuestField")), Node("UpdateQuestStatusVar")}},
       {.name = "updated", .triggers = {Node("OnQuestStateUpdated")}, .actions = {Say(Node("GetQuestField"))}},
       {.name = "committed", .triggers = {Node("OnQuestCommitted")}, .actions = {Say("committed"), accepted}},
       {.name = "dropped",
        .triggers = {Node("OnQuestDropped")},
        .actions = {Say("dropped"), accepted},
        .delayMS = 100}});
  InstancePlayer& pia = Pia();
  const auto ask = [&](const char* request, const FieldValue& id, InstanceUnit* who) {
    Do({Node(request, {id})}, who);
    // This covers the delay of the dropped event, so its notes belong to this request and not to
    // the next.
    RunFor(300);
    return Taken();
  };
  // Ann is no player, so her request must come to nothing.
  EXPECT_EQ(ask("AcceptQuest", {"Quest", "hunt"}, &Ann()), "");
  EXPECT_EQ(ask("AcceptQuestVar", {"QuestID", ""}, &pia), "");
  EXPECT_EQ(ask("AcceptQuest", {"Quest", "hunt"}, &pia), "hunt True none value");
  // The quest still counts as accepted while its commit is being told, unlike the dropped one
  // below.
  EXPECT_EQ(ask("CommitQuestVar", {"QuestID", "hunt"}, &pia), "committed True");
  EXPECT_EQ(ask("AcceptQuestVar", {"QuestID", "fetch"}, &pia), "fetch True none value");
  EXPECT_EQ(ask("DropQuest", {"Quest", "fetch"}, &pia), "dropped False");
}

TEST_F(FullHostTest, APlayersLayerTakesUnitsAndCountsThem) {
  const Any who = Say(Node("UnitValue.Trigging"));
  BindEvents({{.name = "in", .triggers = {Node("UnitEnterAOI")}, .actions = {Say("in"), who}},
              {.name = "out", .triggers = {Node("UnitLeaveAOI")}, .actions = {Say("out"), who}}});
  InstancePlayer& pia = Pia();
  const Any addGhost =
      Node("AddUnitActionAOI",
           {{"UnitTemplateID", kPuppet}, {"Position", At(kInField)}, {"UnitName", "Ghost"}, {"Force", 258}});
  const auto together = [](const char* a, const char* b) {
    return Node("UnitEqualAOIStatus", {{"Units", ListOf({UnitNamed(a), UnitNamed(b)})}});
  };
  // The first ghost is asked for while Pia has no layer and gives no note. After PlayerEnterAOI
  // the same action puts Ghost into her layer, so "in" is heard once for each of the two.
  Do({addGhost, Say(Node("UnitInAOIStatus")), Node("PlayerEnterAOI"), addGhost}, &pia);
  EXPECT_EQ(Taken(), "False in Pia in Ghost");
  // Pia is not counted in her own layer, so Ghost makes the count 1. Ghost was added with force
  // 258, kept as 2, but the count compares the number as given: force 2 finds one unit and 258
  // none.
  Do({Say(Node("GetAOIUnitCount")), Say(Node("GetAOIUnitCountByForce", {{"Force", 2}})),
      Say(Node("GetAOIUnitCountByForce", {{"Force", 258}})),
      Say(Node("GetAOIUnitByTemplateID", {{"TemplateID", kPuppet}})),
      Say(Node("UnitAOIOwnerUnit", {{"Unit", UnitNamed("Ghost")}})), Say(together("Pia", "Ghost")),
      Say(together("Pia", "Ann")), Say(together("Bob", "Ann")), Node("PlayerLeaveAOI")},
     &pia);
  EXPECT_EQ(Taken(), "1 1 0 Ghost Pia True False True out Pia");
}

// Fails through the fixture when a node raises or logs an error, or keeps anything of the zone alive.
TEST_F(FullHostTest, EveryNodeRunsForEveryKindOfUnit) {
  // All three kinds share the puppet's base skill, so that nodes that attack have one to use
  // whichever unit acts.
  Unit(kPlayer).BaseSkillID = Unit(kMonster).BaseSkillID = Unit(kPuppet).BaseSkillID;
  // Variable nodes that are created with no key set use "VarName", so the zone must know it.
  zone().AddEnvironmentVar("VarName", 0, false);
  for (const int32_t kind : {kPlayer, kPuppet, kMonster}) {
    const std::string name = FormatText("Actor{0}", kind);
    for (const Type* type : NodeClasses(TypeOf<EventTrigger::EventExternalizable>())) {
      SCOPED_TRACE(type->FullName());
      IZone& scene = zone();
      // The nodes run one after another on the same stage, and some kill or remove the unit or
      // take the gem. Whatever the last node used up is put back here before the next one runs.
      if (const auto actor = scene.GetUnitByName(name); actor && actor->IsDead()) scene.RemoveObject(actor);
      if (!scene.GetUnitByName(name)) {
        InstanceUnit& actor = kind == kPlayer ? AddPlayer(kind, 2, {40, 20, 0}, name) : Add(kind, 2, {40, 20, 0}, name);
        Step();
        // A player gets a layer right away, so that layer nodes find one.
        if (kind == kPlayer) Do({Node("PlayerEnterAOI")}, &actor);
      }
      if (!scene.GetItemByName("Gem"))
        Do({Node("AddItemAction", {{"ItemTemplateID", kGem}, {"Name", "Gem"}, {"Position", At(kInCamp)}})}, &Bob());

      const Any node = type->Create();
      Furnish(node, name.c_str());
      Script script;
      // The kind of node decides its place in the script. A value is run by saying it, and a
      // condition by an action that expects it to hold.
      if (node.Is<Ref<EventTrigger::AbstractTrigger>>()) script.triggers = {node};
      if (node.Is<Ref<EventTrigger::EventLocalVar>>()) script.locals = {node};
      if (node.Is<Ref<EventTrigger::AbstractAction>>()) script.actions = {node};
      if (node.Is<Ref<EventTrigger::AbstractValue>>()) script.actions = {Say(node)};
      if (Ref<EventTrigger::AbstractCondition> condition; node.TryGet(condition)) {
        // The condition is captured by value, so that the action holds its own reference to it.
        script.actions = {Call([condition](auto& api, auto& args) { EXPECT_TRUE(condition->Test(api, args)); })};
      }
      const auto group = BindEvents({script}, &Named(name.c_str()));
      const auto executor = group->GetEditEvent(script.name);
      // The event is run by hand and does not wait for its trigger, so scripts without one run as
      // well.
      EXPECT_NO_THROW(executor->TestAndDoAction(executor->CreateEventArguments()));
      // An action may leave work for the next step, which has to be done while its group still
      // exists.
      if (node.Is<Ref<EventTrigger::AbstractAction>>()) Step();
      // The errors are taken after the disposal, so one raised while stopping is charged to this
      // node, and the next node starts with none.
      group->Dispose();
      EXPECT_EQ(TakeErrors(), std::vector<std::string>());
    }
  }
}

}  // namespace
}  // namespace QuarnCore::Game3D::Host::ZoneEditor
