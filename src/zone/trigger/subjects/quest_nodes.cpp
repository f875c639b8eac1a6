/*
 * Adds actions that send quest requests for a player and values that read the player's quests.
 * Each request exists in two forms, one with a typed id and one whose id comes from a node, and
 * both end in an overload of Request that evaluates the remaining operands and calls the player's
 * method. The values look at the player's quests directly, so a request may not show in them at
 * once.
 */
#include "core/text/text_utils.h"
#include "zone/data/state/variables.h"
#include "zone/trigger/bases/catalogue.h"

// The actions ask the quest system for a change; a player's quests are what it has confirmed. A unit that is no player
// counts as missing. The triggers of quests are among the zone's happenings.
namespace QuarnCore::GameData::EventTrigger {
namespace {

constexpr std::string_view kQuests = "任务";

// Gives the quest id that the event's arguments carry. It is the default of GivenQuest, so an
// action under a quest trigger works on that quest unless another node is chosen.
struct TriggingQuestIdentify final : ZoneStringValue {
  QUARN_NODE(TriggingQuestIdentify) { d.Node("触发的任务ID", kQuests, "触发的任务"); }
  SharedText GetValue(const ZoneScope& scope) const override { return scope.args.TriggingQuestID; }
};

// The label changes only what is displayed. The field is named "Unit" in every case, which the
// sentences rely on with "{Unit}".
auto QuestPlayer(std::string_view label = "单位") {
  return Unit("Unit", label).As<IZonePlayer>();
}
auto TypedQuest() {
  return Plain<Text>("Quest", "任务ID").Marked(Zone::QuestIDAttribute());
}
auto GivenQuest() {
  return Given("QuestID", "任务ID", NewNode<StringValue, TriggingQuestIdentify>);
}

// The method to call is a template argument, so one body serves several requests. The number of
// detail nodes selects the overload: one node gives the method two texts, two nodes give it three.
template <auto kRequest>
void Request(const ZoneScope& scope, IZonePlayer& player, const Text& quest, const Ref<StringValue>& args) {
  (player.*kRequest)(quest, scope.Value(args).AsText());
}
template <auto kRequest>
void Request(const ZoneScope& scope, IZonePlayer& player, const Text& quest, const Ref<StringValue>& keyNode,
             const Ref<StringValue>& value) {
  // The key gets a statement of its own so that its node is evaluated before the value's; as
  // arguments of one call, the two could run in either order.
  const Text key = scope.Value(keyNode).AsText();
  (player.*kRequest)(quest, key, scope.Value(value).AsText());
}

// A request in both forms. An id that is typed in is passed on as it is; one that a node gives must not be empty.
// `sentence` has "{0}" for the field of the quest.
template <auto kRequest, class... Details>
void AddQuestRequest(Catalogue& nodes, std::string name, std::string menu, std::string_view sentence,
                     const Details&... details) {
  // "AcceptQuest" gives the nodes "AcceptQuest" and "AcceptQuestVar". Plain replacement touches
  // only "{0}" and leaves fields such as "{Unit}" and "{Key}" in the sentence: "({Unit})接受任务({0})"
  // becomes "({Unit})接受任务({Quest})" here and ends in "({QuestID})" below.
  nodes
      .Action({name, menu + "(常量)", kQuests, CUtils::ReplaceAll(std::string(sentence), "{0}", "{Quest}")},
              QuestPlayer(), TypedQuest(), details.Later()...)
      .Does([](auto& scope, auto& player, auto& quest, auto&... detail) {
        Request<kRequest>(scope, *player, quest, detail...);
      });
  nodes
      .Action({name + "Var", menu + "(变量)", kQuests, CUtils::ReplaceAll(std::string(sentence), "{0}", "{QuestID}")},
              QuestPlayer(), GivenQuest(), details.Later()...)
      .Does([](auto& scope, auto& player, auto& quest, auto&... detail) {
        // With an empty id nothing is sent, and the detail nodes are not evaluated either, because
        // Request is what evaluates them. The test also has to come before the id is dereferenced.
        if (!quest.View().empty()) Request<kRequest>(scope, *player, *quest, detail...);
      });
}

// Null means that there is no such quest for the player or that the id is empty; in the second
// case the player isn't asked.
Ref<Data::QuestData> QuestOf(const IZonePlayer& player, const SharedText& id) {
  return id.View().empty() ? nullptr : player.GetQuest(*id);
}

void AddQuestValues(Catalogue& nodes) {
  AddNodes<TriggingQuestIdentify>(nodes.module);
  nodes
      .Value<ZoneStringValue>(
          {"GetQuestField", "单位任务子状态查询", kQuests, "单位({Unit})任务({QuestID})子状态({Key})"}, QuestPlayer(),
          GivenQuest().Later(), String("Key", "任务子状态字段", "key").Later())
      .Gives([](auto& scope, auto& player, auto& id, auto& keyNode) {
        // Both nodes are evaluated, the id before the key, even when the quest turns out to be
        // missing. A missing quest or an empty key then gives no text.
        const auto quest = QuestOf(*player, scope.Value(id));
        const SharedText key = scope.Value(keyNode);
        return quest && !key.View().empty() ? quest->Attributes.Get(*key) : std::nullopt;
      });
  nodes
      .Value<ZoneBooleanValue>(
          {"GetQuestState", "单位任务主状态判断", kQuests, "单位({Unit})任务({QuestID})状态是否为({ExpectState})"},
          QuestPlayer(), GivenQuest().Later(), Plain("ExpectState", "预期任务状态", Data::QuestState::Accepted))
      .Gives([](auto& scope, auto& player, auto& id, auto expected) {
        // A quest that the player doesn't have gives false for every expected state, so this can't
        // be used to test for its absence.
        const auto quest = QuestOf(*player, scope.Value(id));
        return quest && quest->State == expected;
      });

  const auto anyPlayer = QuestPlayer("单位 - 某个单位");
  // Unlike the two values above, these ask the player by id and never fetch the quest. The ids
  // arrive evaluated, since Later() is not used, and a null one gives false.
  nodes
      .Value<ZoneBooleanValue>({"QuestAccepted", "任务是否已接受", kQuests, "({Unit})是否已接受任务({Quest})"},
                               anyPlayer, TypedQuest())
      .Gives([](auto&, auto& player, auto& id) { return id && player->IsQuestAccepted(id); });
  nodes
      .Value<ZoneBooleanValue>(
          {"QuestAcceptedSV", "任务是否已接受(变量)", kQuests, "({Unit})是否已接受任务({QuestID})"}, anyPlayer,
          GivenQuest())
      .Gives([](auto&, auto& player, auto& id) { return id && player->IsQuestAccepted(*id); });
}

}  // namespace

void AddQuestNodes(Catalogue& nodes) {
  // One operand description is shared by the three requests that take a single detail text.
  const auto args = String("Args", "参数", "");
  AddQuestRequest<&IZonePlayer::DoAcceptQuest>(nodes, "AcceptQuest", "接受任务", "({Unit})接受任务({0})", args);
  AddQuestRequest<&IZonePlayer::DoCommitQuest>(nodes, "CommitQuest", "提交完成任务", "({Unit})完成任务({0})", args);
  AddQuestRequest<&IZonePlayer::DoDropQuest>(nodes, "DropQuest", "放弃任务", "({Unit})放弃任务({0})", args);
  // The two details, "Key" and "Value", select the overload of Request with a key. Both names also
  // appear in braces in the sentence and have to match it.
  AddQuestRequest<&IZonePlayer::DoUpdateQuestStatus>(nodes, "UpdateQuestStatus", "更新任务子状态",
                                                     "({Unit})更新任务({0})状态({Key})=({Value})",
                                                     String("Key", "字段", "key"), String("Value", "值", "value"));
  AddQuestValues(nodes);
}

}  // namespace QuarnCore::GameData::EventTrigger
