/*
 * Exercises the hand-written methods of messages and stored data: growing and clearing
 * collections, views for the client, bit fields, parsing and typed values. The tests stand alone
 * and build their objects in place. Many compare references rather than contents, because whether
 * a view shares a collection with its source or gets its own is part of what callers rely on.
 * Others pin down what happens with null, missing keys and indexes out of range, where the answer
 * differs from method to method.
 */
#include <gtest/gtest.h>

#include <limits>

#include "protocol/client/battle.h"
#include "protocol/client/common.h"
#include "protocol/client/feedback.h"
#include "protocol/client/guild.h"
#include "protocol/client/task.h"
#include "protocol/data/arena.h"
#include "protocol/data/attributes.h"
#include "protocol/data/copy_map.h"
#include "protocol/data/enums.h"
#include "protocol/data/fight_util.h"
#include "protocol/data/hero.h"
#include "protocol/data/role.h"
#include "protocol/data/task_args_parse.h"
#include "protocol/data/task_cond_type.h"
#include "protocol/orm/account.h"
#include "protocol/orm/activity.h"
#include "protocol/orm/bounty.h"
#include "protocol/orm/copy_map.h"
#include "protocol/orm/dig.h"
#include "protocol/orm/guild.h"
#include "protocol/orm/hero.h"
#include "protocol/orm/inventory.h"
#include "protocol/orm/maze.h"
#include "protocol/orm/role.h"
#include "protocol/orm/task.h"

namespace Tabrine::Core {
namespace {

using namespace QuarnCore;
using namespace Protocol::Client;

TEST(ProtocolOperations, CommonNotifyStartsAnew) {
  ClientCommonNotify notify;
  notify.Empty = true;
  notify.s2c_gainItemsReason = 7;
  // Held on to, so that the test can tell a list that was emptied from one that was replaced.
  const auto deleted = notify.s2c_itemsDelete;
  deleted->Add("a");
  notify.s2c_roleDatas = nullptr;
  // Clear empties the lists in place and makes a new one where there was null. Empty and the
  // reason are not collections and keep their values.
  notify.Clear();
  EXPECT_EQ(notify.s2c_itemsDelete, deleted);
  EXPECT_EQ(deleted->Count(), 0);
  EXPECT_EQ(notify.s2c_roleDatas->Count(), 0);
  EXPECT_TRUE(notify.Empty);
  EXPECT_EQ(notify.s2c_gainItemsReason, 7);
}

TEST(ProtocolOperations, TaskListsGrowByKey) {
  TaskChangeNotify notify;
  const auto item = New<ORM::TaskItem>();
  notify.Add(1, item);
  // A null task is an entry like the others, so the list under key 1 grows to two.
  notify.Add(1, nullptr);
  notify.Add(2, item);
  EXPECT_EQ(notify.TaskLists->Count(), 2);
  EXPECT_EQ(notify.TaskLists->At(1)->Count(), 2);
  // Add makes a missing list for a key, but not the map itself.
  notify.TaskLists = nullptr;
  EXPECT_THROW(notify.Add(1, item), NullReferenceError);
}

TEST(ProtocolOperations, ResourceStatesReportChanges) {
  LackOfResourceUpdateNotify notify;
  int calls = 0;
  const auto count = [&] { ++calls; };
  // The first true is new and is reported, the second changes nothing, and false is reported
  // again: two calls.
  for (const bool state : {true, true, false}) notify.RefreshCommonState(5, state, count);
  EXPECT_EQ(calls, 2);

  const auto states = [](std::initializer_list<HashMap<int32_t, bool>::Entry> entries) {
    return New<HashMap<int32_t, bool>>(entries);
  };
  const auto first = states({{1, true}, {2, false}});
  notify.RefreshValueState(3, first, count);
  // The same pairs in another order count as no change: nothing is reported, and the map stored
  // first stays in place.
  notify.RefreshValueState(3, states({{2, false}, {1, true}}), count);
  EXPECT_EQ(notify.c2s_ValueEventStateMap->At(3), first);
  EXPECT_EQ(calls, 3);
  // Swapping key 2 for 4 leaves the count at two and still has to be noticed; the next call merely
  // drops a key. Each adds one report, from 3 to 5.
  notify.RefreshValueState(3, states({{1, true}, {4, false}}), count);
  notify.RefreshValueState(3, states({{1, true}}), count);
  EXPECT_EQ(calls, 5);
  EXPECT_THROW(notify.RefreshValueState(3, nullptr, count), ArgumentNullError);
}

TEST(ProtocolOperations, Statistics) {
  // The share is in ten-thousandths: 50 of 200 gives 2500. It is held between 0 and 10000, and a
  // maximum of 0 gives 0 instead of a division by zero.
  const struct { double current, most, share; } cases[] = {{50, 200, 2500}, {300, 200, 10000}, {-1, 200, 0}, {5, 0, 0}};
  UnitStatistics statistics;
  for (const auto& each : cases) {
    statistics.HpCur = each.current;
    statistics.HpMax = each.most;
    EXPECT_EQ(statistics.GetHpPercent(), each.share);
  }
  UnitStatistics other = statistics;
  // The comparison leaves the uuid out and goes by number, so -0.0 equals 0.0.
  other.uuid = "other";
  other.TakeDamage = -0.0;
  EXPECT_TRUE(statistics.Equals(other));
  // NaN differs from itself, so even an object compared with itself is unequal; a shortcut for
  // equal addresses would break this.
  statistics.MpCur = std::numeric_limits<double>::quiet_NaN();
  EXPECT_FALSE(statistics.Equals(statistics));
}

TEST(ProtocolOperations, ConstructorsWithArguments) {
  // The typed null picks the constructor that takes a list and is kept as null. The constructor
  // that takes a code gives an empty list instead.
  EXPECT_EQ(ClientRecommendGuildListResponse(Ref<ArrayList<Ref<ORM::GuildListData>>>()).s2c_guilds, nullptr);
  const ClientRecommendGuildListResponse failed(500);
  EXPECT_EQ(failed.s2c_code, 500);
  EXPECT_EQ(failed.s2c_guilds->Count(), 0);

  const auto info = New<BattleInfo>();
  info->seed = 3;
  // The number is copied while the left side is shared, so a later change inside it is seen
  // through both.
  const BattleInfoS battle(info, "id");
  EXPECT_EQ(battle.seed, 3);
  EXPECT_EQ(battle.left, info->left);
  EXPECT_THROW(BattleInfoS(nullptr, "id"), ArgumentNullError);

  const auto feedback = New<ORM::FeedbackInfo>();
  feedback->StartTime = 500;
  // The second argument is added to the start time: 500 - 100 = 400.
  EXPECT_EQ(FeedbackStruct(feedback, -100, 1).c2s_EndTime, 400);

  // The event type is stored as its number, and null parameters become an empty collection.
  const ORM::GuildEventData event(Data::GuildEventType::SetProtector, "a", std::nullopt, nullptr);
  EXPECT_EQ(event.EventType, 6);
  EXPECT_EQ(event.Params->Count(), 0);
}

TEST(ProtocolOperations, GuildViews) {
  ORM::GuildData guild;
  guild.MinJoinLevel = 9;
  // Added out of alphabetical order to show that Protectors keeps the order of the map: "a" is no
  // protector, which leaves "c", "b".
  for (const char* uuid : {"c", "a", "b"}) {
    auto member = New<ORM::GuildMemberData>();
    member->IsProtector = uuid[0] != 'a';
    guild.Members->Add(uuid, member);
  }
  EXPECT_EQ(*guild.Protectors(), (ArrayList<Text>{"c", "b"}));
  // The base data shares the member map; the list data carries the count and leaves MinJoinLevel
  // at 0 although the guild has 9.
  EXPECT_EQ(guild.ToBaseData()->Members, guild.Members);
  EXPECT_EQ(guild.ToGuildListData()->MemberCount, 3);
  EXPECT_EQ(guild.ToGuildListData()->MinJoinLevel, 0);
  // A guild without a member map has no protectors, which is an empty list and not an error.
  guild.Members = nullptr;
  EXPECT_EQ(guild.Protectors()->Count(), 0);
}

TEST(ProtocolOperations, Bounties) {
  ORM::BountyTask task;
  task.OpenTime = 1000;
  task.Progress = 60;
  // Status 3 is finished once OpenTime + Progress = 1060 is reached, that moment included. Status
  // 1 is finished at whatever time, even 0, while 2 and 0 stay unfinished long after it.
  const struct {
    int32_t status;
    int64_t now;
    bool finished;
  } cases[] = {{3, 1059, false}, {3, 1060, true}, {1, 0, true}, {2, 5000, false}, {0, 5000, false}};
  for (const auto& each : cases) {
    task.Status = each.status;
    EXPECT_EQ(task.IsFinish(each.now), each.finished) << each.status << " " << each.now;
  }
  // The copy gets its own hero list, so adding to it leaves the task as it was.
  task.Clone()->UsedHeros->Add("hero");
  EXPECT_EQ(task.UsedHeros->Count(), 0);

  ORM::BountyData board;
  // Cloning the board drops entries that are null: one goes in, none comes out.
  board.BountyTasks->Add(1, nullptr);
  EXPECT_EQ(board.Clone()->BountyTasks->Count(), 0);
  EXPECT_EQ(board.Clone()->FinishTasksCount, board.FinishTasksCount);
}

TEST(ProtocolOperations, RoleViews) {
  ORM::RoleData role;
  role.Exp = 500;
  role.TotalCombatValue = 9000;
  role.HighestPower = 12000;
  const auto snap = role.GetRoleSnap();
  const auto client = role.ToClientRoleData();
  // Added after both views were made: the snapshot has its own map and stays empty, the client
  // data shares the role's map and sees the entry.
  role.ChapterMap->Add(1, 2);
  EXPECT_EQ(snap->ChapterMap->Count(), 0);
  EXPECT_EQ(client->ChapterMap->Count(), 1);
  // The snapshot takes NowPower from TotalCombatValue and leaves Exp out. The client data does the
  // reverse for power: it has the highest value and leaves NowPower at 0.
  EXPECT_EQ(snap->NowPower, 9000);
  EXPECT_EQ(snap->Exp, 0);
  EXPECT_EQ(snap->GuildName, "");
  EXPECT_EQ(client->HighestPower, 12000);
  EXPECT_EQ(client->NowPower, 0);
  // The snapshot turns a null map into an empty one.
  role.ChapterMap = nullptr;
  EXPECT_EQ(role.GetRoleSnap()->ChapterMap->Count(), 0);
}

TEST(ProtocolOperations, CopiesAndMazesForTheClient) {
  ORM::CopyTypeData copies;
  copies.CurCopyId = 4;
  copies.CopyDatas->Add(1, New<ORM::CopyData>());
  copies.CopyDatas->At(1)->TotalBattleTimes = 3;
  // The view makes new copy objects and leaves out the battle count, so 3 becomes 0, but the
  // rewards inside are the same object as the source's.
  const auto view = copies.ToClientData();
  EXPECT_EQ(view->CurCopyId, 4);
  EXPECT_EQ(view->CopyDatas->At(1)->TotalBattleTimes, 0);
  EXPECT_EQ(view->CopyDatas->At(1)->GainedRewards, copies.CopyDatas->At(1)->GainedRewards);

  ORM::CopyEventData event;
  event.Pos = New<ORM::CopyMapPos>();
  event.Pos->X = -2;
  event.Layer = 1;
  EXPECT_EQ(event.ToString(), "layer:1 x:-2 y:0 height:0 eventid:0 index:0");

  ORM::MazeData maze;
  maze.LastEnterZhuZaiTime = 8;
  maze.CurGridID = 2;
  // Makes the grids 1, 2 and 3 with two, no and one team; the key is the count before the
  // insertion plus one.
  for (const int teams : {2, 0, 1}) {
    auto grid = New<ORM::MazeGridInfo>();
    grid->RewardStatus = 1;
    for (int i = 0; i < teams; ++i) grid->Heros->Add(New<ArrayList<Ref<ORM::BagHeroData>>>());
    maze.GridInfos->Add(maze.GridInfos->Count() + 1, grid);
  }
  // Grid 1 has teams and is not named in the call, so it goes out without its reward status. Grid
  // 2, which has no teams, and grid 3, which is named, go out as the very same objects.
  const auto shown = maze.ClientData({3});
  EXPECT_EQ(shown->LastEnterZhuZaiTime, 0);
  EXPECT_EQ(shown->CurGridID, 2);
  EXPECT_EQ(shown->GridInfos->At(1)->RewardStatus, 0);
  EXPECT_EQ(shown->GridInfos->At(2), maze.GridInfos->At(2));
  EXPECT_EQ(shown->GridInfos->At(3), maze.GridInfos->At(3));
  EXPECT_EQ(maze.GridInfos->At(1)->GetBagHeros(0), (*maze.GridInfos->At(1)->Heros)[0]);
  // Grid 1 has the teams 0 and 1, so 2 is just past the end; like a negative index it gives null
  // and no error.
  EXPECT_EQ(maze.GridInfos->At(1)->GetBagHeros(2), nullptr);
  EXPECT_EQ(maze.GridInfos->At(1)->GetBagHeros(-1), nullptr);
  // A null grid is refused even when its key is named in the call.
  maze.GridInfos->Put(3, nullptr);
  EXPECT_THROW(maze.ClientData({3}), NullReferenceError);
}

TEST(ProtocolOperations, RewardBits) {
  ORM::TaskItem item;
  // As long as no bit has been set, even a negative index is answered with false; once there is an
  // array, the same call throws.
  EXPECT_FALSE(item.GetIndex(-1));
  EXPECT_EQ(*item.SetIndex(0), (Array<int32_t>{1}));
  // Bit 31 is the sign bit of the first number, so with bit 0 the value is INT32_MIN + 1.
  EXPECT_EQ(*item.SetIndex(31), (Array<int32_t>{INT32_MIN + 1}));
  // 33 is bit 1 of the second number, so the array grows by one element holding 2. Index 64 would
  // be in a third number, which does not exist, and reads as false.
  EXPECT_EQ(*item.SetIndex(33), (Array<int32_t>{INT32_MIN + 1, 2}));
  EXPECT_TRUE(item.GetIndex(33));
  EXPECT_FALSE(item.GetIndex(64));
  EXPECT_THROW(item.SetIndex(-1), ArgumentOutOfRangeError);
  EXPECT_THROW(item.GetIndex(-1), ArgumentOutOfRangeError);

  ORM::TaskInfo info;
  info.TaskStageRewardStatus = 1;
  // A single number holds the stages and the shift wraps at 32, so stage 32 reads bit 0, which is
  // set, and stage 31 reads the sign bit, which is not.
  EXPECT_TRUE(info.IsGetTaskStageReward(32));
  EXPECT_FALSE(info.IsGetTaskStageReward(31));
}

TEST(ProtocolOperations, GuideSteps) {
  ORM::NewerGuideValueData guide;
  guide.Step = 3;
  guide.FinishState = true;
  // The step it already has changes nothing, so PrevStep is still 0 and not 3.
  guide.UpdateStep(3);
  EXPECT_EQ(guide.PrevStep, 0);
  // Going to step 0 sets PrevStep to -1 instead of the step left behind; the second round shows
  // that repeating it gives the same state.
  for (int i = 0; i < 2; ++i) {
    guide.UpdateStep(0);
    EXPECT_EQ(guide.PrevStep, -1);
    EXPECT_EQ(guide.Step, 0);
  }
}

TEST(ProtocolOperations, DropCounts) {
  ORM::RoleDropData drops;
  auto scene = New<ORM::DropData>();
  scene->TotalCount = 12;
  scene->DropTimes->Add(3, 2);
  drops.Drops->Add(5, scene);
  EXPECT_EQ(drops.GetTotalCount(5), 12);
  EXPECT_EQ(drops.GetDropTimes(5, 3), 2);
  // A missing drop and a missing scene both count as 0, so callers need not look first.
  EXPECT_EQ(drops.GetDropTimes(5, 4), 0);
  EXPECT_EQ(drops.GetLeadTimes(6, 3), 0);
}

TEST(ProtocolOperations, ArenaSnapshots) {
  EXPECT_EQ(Data::ClientArenaHeroFullData::ToClientData(nullptr), nullptr);
  const auto full = New<Data::HeroFullData>();
  full->HeroData = New<ORM::HeroData>();
  full->HeroData->HeroPower = 7;
  full->HeroData->HeroHighestPower = 9;
  for (const int race : {4, 1}) {
    auto equip = New<ORM::EquipData>();
    equip->Race = race;
    full->Equips->Add(race, equip);
  }
  // The equipment map becomes a list in the order of insertion, 4 before 1, and the null entry
  // keeps its place as the third.
  full->Equips->Add(9, nullptr);
  const auto snapshot = Data::ClientArenaHeroFullData::ToClientData(full);
  // Power comes from HeroPower, not from the highest value 9.
  EXPECT_EQ(snapshot->HeroData->Power, 7);
  EXPECT_EQ(snapshot->ArtifactData, nullptr);
  ASSERT_EQ(snapshot->Equips->Count(), 3);
  EXPECT_EQ((*snapshot->Equips)[0]->Race, 4);
  EXPECT_EQ((*snapshot->Equips)[2], nullptr);
}

TEST(ProtocolOperations, HeroAttributesFromTables) {
  using Table = HashMap<std::string, Ref<Array<int32_t>>>;
  // Two numbers in each array show the difference below: HP takes the first one alone, buffList
  // keeps the whole array.
  const auto numbers = [](int32_t first) { return New<Array<int32_t>>(std::initializer_list<int32_t>{first, 8}); };
  const auto table = New<Table>();
  // Braces are needed: with parentheses the statement would declare a new variable called table.
  EXPECT_THROW(Data::ExAttrData{table}, KeyNotFoundError);
  table->Add("buffList", numbers(1));
  table->Add("captainbuffList", numbers(2));
  // With these two lists in the table the constructor succeeds; the missing rogueBuffList becomes
  // null instead of an error.
  EXPECT_EQ(Data::ExAttrData(table).rogueBuffList, nullptr);
  table->Add("HP", numbers(5));
  const Data::ExAttrData attributes(table);
  EXPECT_EQ(attributes.HP, 5);
  EXPECT_EQ(attributes.buffList, table->At("buffList"));
  EXPECT_EQ(Data::AttrData(nullptr).attMap->Count(), 0);
}

TEST(ProtocolOperations, CopyMapTables) {
  Data::Table_CopyMapData table;
  for (const int layer : {1, 2, 2}) {
    auto event = New<Data::Table_CopyMapEvent>();
    event->Layer = layer;
    event->X = 3;
    table.MapEvents->Add(event);
  }
  // The position ignores the layer and finds all three events. The key includes it, and of the two
  // events that fit on layer 2 the first is returned.
  EXPECT_EQ(table.GetByPos(3, 0)->Count(), 3);
  EXPECT_EQ(table.GetByKey(2, 3, 0, 0), (*table.MapEvents)[1]);
  EXPECT_EQ(table.GetByKey(2, 3, 0, 1), nullptr);
}

TEST(ProtocolOperations, FightModes) {
  // The two lookups are independent: mode 13 has no tower but has team 13, while 14 gives tower 2
  // and team 12. Mode 103 falls through to a team of the same number.
  const struct {
    int32_t mode, tower, team;
  } cases[] = {{0, 0, 0},   {1, 0, 1},   {2, 0, 11},  {3, 0, 22},  {10, 1, 3},
               {13, 0, 13}, {14, 2, 12}, {19, 7, 17}, {20, 0, 36}, {103, 0, 103}};
  for (const auto& each : cases) {
    EXPECT_EQ(Data::FightUtil::GetTowerIDByFightMod(each.mode), each.tower) << each.mode;
    EXPECT_EQ(Data::FightUtil::GetFormationTypeByFightType(each.mode), each.team) << each.mode;
  }
}

TEST(ProtocolOperations, TaskArguments) {
  // Six entries remain: the empty piece and "d==1" are dropped, while "e=" stays with an empty
  // value. Spaces stay part of the key, so " f " is found and "f" is not.
  const Data::TaskArgsParse args("a=1,b=2|3,c=x,n=1||2,,d==1,e=, f = 6 ");
  EXPECT_EQ(args.Count(), 6);
  int32_t number = 9;
  EXPECT_TRUE(args.GetInt("a", number));
  EXPECT_EQ(number, 1);
  // A failed parse sets the number to 0, so the 1 from the call before does not linger.
  EXPECT_FALSE(args.GetInt("c", number));
  EXPECT_EQ(number, 0);
  EXPECT_TRUE(args.GetInt(" f ", number));
  EXPECT_EQ(number, 6);
  EXPECT_FALSE(args.GetInt("f", number));

  ArrayList<int32_t> numbers;
  EXPECT_TRUE(args.GetIntList("b", numbers));
  EXPECT_EQ(numbers, (ArrayList<int32_t>{2, 3}));
  // Reading stops at the empty piece in "1||2" and keeps the 1 that came before it.
  EXPECT_FALSE(args.GetIntList("n", numbers));
  EXPECT_EQ(numbers, (ArrayList<int32_t>{1}));
  ArrayList<std::string> texts;
  EXPECT_TRUE(args.GetStringList("e", texts));
  EXPECT_EQ(texts, (ArrayList<std::string>{""}));
  EXPECT_THROW(Data::TaskArgsParse("a=1,a=2"), DuplicateKeyError);

  const struct {
    const char* text;
    bool fits;
    int32_t key, value;
  } cases[] = {{"5", true, 5, 0}, {"5:7:9", true, 5, 7}, {"5:x", false, 5, 0}, {":7", false, 0, 0}, {"", false, 0, 0}};
  for (const auto& each : cases) {
    // Starts at 1 so that a 0 has to come from the call. "5:x" fails but still leaves the key 5,
    // and a third part as in "5:7:9" is ignored.
    int32_t key = 1, value = 1;
    EXPECT_EQ(Data::TaskArgsParse::GetKeyValue(each.text, key, value), each.fits) << each.text;
    EXPECT_EQ(key, each.key) << each.text;
    EXPECT_EQ(value, each.value) << each.text;
  }
}

TEST(ProtocolOperations, DigValuesKeepTheirTypes) {
  using ORM::DigDotData;
  using Values = HashMap<std::string, Any>;
  auto json = New<Values>();
  json->Put("a", int64_t{1});
  DigDotData blank(int32_t{0}), tooLarge(int64_t{2147483648}), unknown(Text("42")), damaged(json);
  blank.Content = "   ";
  // The content is one more than a 32-bit number can hold, so under type 1 the value falls back to
  // the text; blank content and the unknown type 9 do the same.
  tooLarge.DataType = 1;
  unknown.DataType = 9;
  const std::pair<DigDotData, Any> cases[] = {
      {DigDotData(Text("42")), "42"},
      {DigDotData(Text()), Any()},
      {DigDotData(-5), -5},
      {DigDotData(int64_t{2147483648}), int64_t{2147483648}},
      {DigDotData(0.1f), 0.1f},
      {DigDotData(1e-300 / 3), 1e-300 / 3},
      {blank, "   "},
      {tooLarge, "2147483648"},
      {unknown, "42"},
  };
  for (const auto& [data, value] : cases) EXPECT_EQ(data.Value(), value) << data.Content.value_or("none");

  ORM::DigData record;
  record.PublicProperties->Add("object", New<DigDotData>(json));
  record.PublicProperties->Add("list", New<DigDotData>(New<ArrayList<Any>>(std::initializer_list<Any>{json})));
  EXPECT_EQ(record.PublicProperties->At("list")->Content, R"([{"a":1}])");
  const auto values = record.PublicObjects();
  // Whole numbers inside the JSON come back as 64-bit, so the comparison needs int64_t.
  EXPECT_EQ(values->At("object").As<Ref<Values>>()->At("a"), Any(int64_t{1}));
  EXPECT_EQ(values->At("list").As<Ref<ArrayList<Any>>>()->Count(), 1);

  record.RecordProperties->Add("full", record.PublicProperties);
  record.RecordProperties->Add("empty", New<HashMap<std::string, Ref<DigDotData>>>());
  EXPECT_EQ(record.RecordObjects()->Count(), 2);
  EXPECT_EQ(record.RecordObjects()->At("empty")->Count(), 0);
  // Broken JSON throws, unlike a number that can't be read, which falls back to its text.
  damaged.Content = "{";
  record.RecordProperties->At("empty")->Add("damaged", New<DigDotData>(damaged));
  EXPECT_THROW(record.RecordObjects(), FormatError);
}

}  // namespace
}  // namespace Tabrine::Core
