/*
 * Checks that a battle started after other events runs exactly like one started in a new game.
 * Requests from scripts and happenings inside a battle are played by name through Do, and After
 * plays one, then turns the screen, the object counts and the heard events of the following 20
 * frames into a text, so that two histories can be compared as strings. Further tests make their
 * requests from inside callbacks of the running battle, end a battle twice, and copy the manager's
 * object to see which copy answers.
 */
#include <map>
#include <sstream>

#include "battle_test.h"
#include "client/battle/guaji_scene.h"
#include "client/ui/pavo_ui_manager.h"
#include "core/time/clock.h"
#include "engine/pictures/capture.h"
#include "engine/ui/packages/package.h"
#include "support/core/log_recorder.h"
#include "zone/data/messages/events/scene_entry_events.h"
#include "zone/data/messages/events/zone_events.h"
#include "zone/data/records/launch_effect.h"
#include "zone/mirror/layer_zone.h"

namespace QuarnCore::Client::Battles {
namespace {

std::string Fire(const std::string& name, const std::string& payload = "{}") {
  return "pcall(fire, 'Event." + name + "', " + payload + ") ";
}
// The list {7} has a number where the heroes are otherwise tables such as {1, 60001}. The pcall in
// Fire keeps the resulting error inside, so the statement that puts the good function back still
// runs.
std::string WithAnError(const std::string& script) {
  return "local good = battleCtrl.GetHeroesByArrangement battleCtrl.GetHeroesByArrangement = function() return {7} "
         "end " +
         script + "battleCtrl.GetHeroesByArrangement = good ";
}

const std::string kStage = Fire("Battle.EnterBattle", "{id = 1, fightType = 1}");
const std::string kAnew = Fire("Battle.StartBattle");

// The scripts' requests that end a battle, if there is one.
const std::map<std::string, std::string> kRequests = {
    {"stage", kStage},
    {"stage without a scene", Fire("Battle.EnterBattle", "{id = 1203, fightType = 1}")},
    {"stage with an error", WithAnError(kStage)},
    {"anew", kAnew},
    {"anew with an error", WithAnError(kAnew)},
    {"exit", Fire("Battle.ExitBattle")},
    {"main window on", Fire("View.MainInterfaceView", "{IsEnter = true}")},
    {"main window off", Fire("View.MainInterfaceView", "{IsEnter = false}")},
};

// Every battle has the same seed.
class NextBattle : public BattleTest {
 protected:
  NextBattle() {
    for (const char* event : {"battleResult", "UnitHitEvent", "UnitDropItemEvent", "GuaJiState"}) {
      Hear(std::string("Event.Battle.") + event);
    }
    page = PavoUIManager::Instance().CreateFUI("mainInterface", "Main", PavoUIType::HUD);
    Engine::Ui::Package::Hooks() = {};  // no package is collected between two pictures
  }

  // What happens by itself needs a battle.
  void Do(const std::string& deed) {
    // A request returns here without letting a frame pass, so two requests in a row, and the one
    // After makes, fall between the same two frames.
    if (const auto request = kRequests.find(deed); request != kRequests.end()) return Run(request->second);
    if (!Manager->CurBattle) return;
    if (deed == "refused request") Run(Fire("Battle.EnterBattle", "{id = 7, fightType = 'idle'}"));
    if (deed == "pause") Run(Fire("Battle.SetPauseBattle", "{isPause = true}"));
    if (deed == "victory") Simulation().GameOver(1, "");
    if (deed == "scrolling") Send(New<Zone::ScriptCommandEvent>("guaji run"));
    if (deed == "effect") {
      const auto spark = New<Zone::LaunchEffect>();
      spark->Name = "Spark", spark->IsLoop = true;
      Send(New<Zone::AddEffectEvent>(0, Vector3(30, 30, 0), 0.0f, spark));
    }
    Frames(deed == "a second" ? 20 : 1);
    if (auto* wolf = deed == "death" ? Simulation().Objects().GetUnitByName("2") : nullptr) wolf->Kill();
  }

  // All that is seen and told in the second after it.
  std::string After(const std::string& deed) {
    TakeHeard();
    Do(deed);
    std::ostringstream story;
    for (const int frames : {2, 18}) {
      Frames(frames);
      for (const Engine::DrawItem& item : Engine::Capture::ListScreen()) {
        story << item.Box.X << " " << item.Box.Y << " " << item.Box.Width << " " << item.Paint.A << item.Text << "; ";
      }
      story << "main window " << page->inst->Visible << ", objects " << CountSceneObjects() << " "
            << LayerZoneObject::AllocObjectCount() << " " << Game3D::Slave::LayerZone::AllocZoneLayerCount() << " "
            << AbstractBattle::AllocZoneLayerCount() << "\n";
    }
    for (const std::string& told : TakeHeard()) story << told << "\n";
    return story.str();
  }

  const LogRecorder log;  // some requests are meant to fail
  const ManualClock clock{Clock::UnixEpochTicks};
  Ref<PavoUI> page;
};

TEST_F(NextBattle, BeginsAsInANewGameWhateverCameBefore) {
  Texts deeds = {"a second", "refused request", "pause", "victory", "scrolling", "effect", "death"};
  for (const auto& [name, script] : kRequests) deeds.push_back(name);
  for (const char* deed : {"stage", "effect", "main window off"}) Do(deed), Frames();  // fills the pools
  std::map<std::string, std::string> inANewGame;
  for (const char* last : {"stage", "exit", "main window on", "main window off"}) inANewGame[last] = After(last);

  Texts wrong;
  for (const std::string& first : deeds) {
    for (const std::string& second : deeds) {
      for (const auto& [last, expected] : inANewGame) {
        // With 7 happenings and 8 requests there are 15 deeds, hence 225 pairs, each tried before
        // all four last requests. Nothing is reset in between, so a pair also inherits what the
        // pairs before it left behind.
        Do(first), Do(second);
        if (After(last) != expected) wrong.push_back(first + ", " + second + ", " + last);
      }
      Do("stage"), Do(first), Do(second);
      // The result is compared with the baseline of "stage", since "anew" has to repeat that
      // battle from its start. Pairs that ended the battle or left one of another type are
      // skipped, and After is then not run at all.
      if (Manager->CurBattle && Manager->CurBattle->BattleType == 1 && After("anew") != inANewGame["stage"])
        wrong.push_back("stage, " + first + ", " + second + ", anew");
    }
  }
  EXPECT_EQ(wrong, Texts());
  TakeFailures();  // of the scripts
}

TEST_F(NextBattle, IsAskedForFromInsideTheOneBeforeWhichTellsNoMore) {
  std::string requests;
  for (const auto& [name, script] : kRequests) requests += "['" + name + "'] = function() " + script + "end, ";
  Run("requests = {" + requests + "}");
  // The wrapped functions and the event handlers call called(), which makes the chosen request
  // when its name equals from. Clearing from first keeps the request from starting itself again.
  // left holds the frame of the request; a handler that runs later in that frame finds left ==
  // frame and notes its event, which means the old battle still talks. The check stands before
  // called(), so the event that carries the request is not noted itself.
  Run(R"(
    frame = 0
    local function called(name)
      if name ~= from then return end
      from, left = nil, frame
      requests[request]()
    end
    for _, event in ipairs {"battleResult", "UnitHitEvent", "UnitDropItemEvent", "GuaJiState"} do
      EventManager.Subscribe("Event.Battle." .. event, function()
        if left == frame then note(event) end
        called(event)
      end)
    end
    for module, names in pairs {[battleCtrl] = {"GetHeroesByArrangement", "GetMonstersByStageId", "GetStageIdByMod"},
                                [loginCtrl] = {"GetGameSetting"}} do
      for _, name in ipairs(names) do
        local good = module[name]
        module[name] = function(...) called(name) return good(...) end
      end
    end)");
  for (const char* from : {"battleResult", "UnitHitEvent", "UnitDropItemEvent", "GuaJiState", "GetHeroesByArrangement",
                           "GetMonstersByStageId", "GetStageIdByMod", "GetGameSetting"}) {
    for (const auto& [request, script] : kRequests) {
      for (const char* start : {"stage", "exit"}) {
        Run("from, request, left = '" + std::string(from) + "', '" + request + "', nil");
        Do(start);
        for (int i = 0; i < 20; ++i) {
          Run("frame = frame + 1");
          // Both deaths and two opposite results are caused together, so a request made from the
          // first event has others behind it that must stay unheard.
          if (i == 16 && Manager->CurBattle) {  // all in one step
            for (const char* name : {"1", "2"}) Unit(name).Kill();
            Simulation().GameOver(1, "");
            Simulation().GameOver(2, "");
          }
          Frames();
        }
        EXPECT_EQ(TakeNotes(), "") << start << ", in a call of " << from << ": " << request;
      }
    }
  }
  TakeFailures();  // of the scripts
}

TEST_F(NextBattle, TellsOneResultAndPlacesTheHeroesOfNow) {
  Run("heroes, monsters = {{1, 60001}}, {}");
  Do("stage"), Frames();
  // The second result arrives a frame after the first and must not be told; one entry with
  // winForce=1 is heard.
  for (const uint8_t winner : {1, 2}) Simulation().GameOver(winner, ""), Frames();
  EXPECT_EQ(TakeHeard(), Texts{"battleResult winForce=1 fightType=1"});

  Run("heroes = {{2, 60001}}");
  Do("anew"), Frames();
  EXPECT_FALSE(View("1"));
  EXPECT_TRUE(View("2"));
  Simulation().GameOver(2, ""), Frames();
  EXPECT_EQ(TakeHeard(), Texts{"battleResult winForce=2 fightType=1"});
  TakeFailures();  // of the place without a template
}

TEST_F(NextBattle, IsShownInTheNewestFieldAlone) {
  const auto hitsOf = [&](const char* deed) {
    TakeHeard(), Do(deed), Frames(40);
    return TakeHeard();
  };
  const Texts hits = hitsOf("stage");
  // Guards the comparison below, which two empty lists would pass too.
  EXPECT_GT(hits.size(), 2u);
  Run(R"(EventManager.Subscribe("Event.Battle.GuaJiState", function() fire("Event.Battle.ExitBattle") end))");
  // Manager moves on to the copy of the copy. Were an older field to answer the request too, its
  // hits would be added to the list and the comparison below would fail.
  for (int i = 0; i < 2; ++i) Manager = Manager->Owner()->Copy()->Get<BattleMgr>();
  EXPECT_TRUE(page->inst->Visible);
  Frames(2);
  EXPECT_EQ(hitsOf("stage"), hits);

  Do("exit"), Frames();
  // The handler subscribed above answers this command by firing ExitBattle from inside the
  // dispatch. The command is heard once, and the GuaJiScene found afterwards must not be running
  // because of it.
  Simulation().PostEvent(New<Zone::ScriptCommandEvent>("guaji run"));
  Frames(2);
  EXPECT_EQ(TakeHeard(), Texts{"GuaJiState guaji run"});
  EXPECT_FALSE(Manager->SceneRoot->Get<GuaJiScene>()->IsRun) << "that was said of the scenery before";
}

}  // namespace
}  // namespace QuarnCore::Client::Battles
