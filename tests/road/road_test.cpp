// The real program plays the sample game.

#include <gtest/gtest.h>

#include <csignal>
#include <filesystem>
#include <fstream>
#include <functional>
#include <future>
#include <thread>

#include "core/text/md5.h"
#include "io/files/cfiles.h"
#include "servers/sample_servers.h"

namespace Road {
namespace {

namespace fs = std::filesystem;
using namespace Support;
using Request = HttpServer::Request;
using Reply = HttpServer::Reply;

// The limit for one client, and for each wait on something that it should do.
constexpr int kMostSeconds = 200;

// A file that does not exist reads as empty. Picture and the waiting loops below count on this.
std::string Read(const std::string& path) {
  std::ifstream file(path, std::ios::binary);
  return {std::istreambuf_iterator<char>(file), {}};
}

// What a client leaves when it ends. The checks return an AssertionResult, so a failed one shows
// the exit code, the whole story and the errors.
struct Outcome {
  // The first line of the story that holds `words`; empty without one.
  std::string Line(std::string_view words) const {
    const size_t at = story.find(words);
    if (at == story.npos) return "";
    // On the first line rfind gives npos, and npos + 1 is 0, the start of the story.
    const size_t begin = story.rfind('\n', at) + 1;
    // If the last line has no line break, the length becomes huge and substr cuts it at the end of
    // the story.
    return story.substr(begin, story.find('\n', at) - begin);
  }
  testing::AssertionResult EndedWell() const {
    // A single word among the errors is enough to fail, even with exit code 0. Tests in which the
    // client may log a mishap on the way turn its log off.
    if (code == 0 && errors.empty() && !Line("Left the game").empty()) return testing::AssertionSuccess();
    return Unexpected();
  }
  // With one line, which holds `words`.
  testing::AssertionResult Failed(std::string_view words, int expectedCode = 1) const {
    // The only line break must be the last character, so a second line of errors fails the check.
    const bool told = errors.find(words) != errors.npos && errors.find('\n') == errors.size() - 1;
    return code == expectedCode && told ? testing::AssertionSuccess() : Unexpected();
  }
  // The first line holds `words`; a script's calls may follow.
  testing::AssertionResult FailedToStart(std::string_view words) const {
    const std::string told = errors.substr(0, errors.find('\n'));
    const bool isRight = told.starts_with("tabrine: The game could not start") && told.find(words) != told.npos;
    return code == 1 && isRight ? testing::AssertionSuccess() : Unexpected();
  }
  testing::AssertionResult Unexpected() const {
    return testing::AssertionFailure() << "exit code " << code << " after\n" << story << errors;
  }

  int code;
  std::string story, errors;
};

// One test has one home folder and one set of servers, and may start several clients. The home
// stays between them, so a later client finds the updates of an earlier one.
class RoadTest : public testing::Test {
 protected:
  RoadTest() : folder(fs::temp_directory_path() / "road-XXXXXX") { EXPECT_TRUE(mkdtemp(folder.data())); }
  ~RoadTest() override { fs::remove_all(folder); }

  // All clients of a test write to the same two files, so an outcome is to be read before the next
  // start.
  ChildProcess Start(const std::vector<std::string>& options = {}) {
    auto command = servers.ClientCommand(folder + "/home");
    command.Environment.insert(command.Environment.end(), environment.begin(), environment.end());
    command.Arguments.insert(command.Arguments.end(), options.begin(), options.end());
    command.OutputFile = folder + "/story";
    command.ErrorFile = folder + "/errors";
    return ChildProcess(command);
  }
  Outcome End(ChildProcess&& client) {
    // The order matters: a braced list is evaluated from left to right, so the client has ended
    // before its files are read.
    return {client.Wait(kMostSeconds), Read(folder + "/story"), Read(folder + "/errors")};
  }
  Outcome Play(const std::vector<std::string>& options = {}) { return End(Start(options)); }
  // For a bad day, of which the log may tell too.
  Outcome PlayWithoutLog() { return Play({"--log", "none"}); }
  std::string Picture(const std::string& name) const { return Read(folder + "/home/pictures/" + name + ".png"); }

  // A copy of the game, to be spoiled. Gives its folder.
  std::string CopyGame() const {
    // Without this, what one case has spoiled would still be there in the next.
    fs::remove_all(folder + "/game");
    fs::copy(SampleFolder() + "/game", folder + "/game", fs::copy_options::recursive);
    return folder + "/game";
  }

  // The first download stops half-way, and the line stays open or not. The future is ready from then on.
  std::future<void> SpoilFirstDownload(bool stall) {
    // To be set before the client starts, and once in a test, because a promise gives its future
    // only once.
    servers.OnDownload([this, stall](const Request& request, Reply& reply) {
      // Later downloads are served whole. Each of them notes whether it asked for a part, so
      // `resumed` tells of the last one.
      if (downloads++ > 0) return void(resumed = !request.Header("Range").empty());
      // The head stays whole and about half of the body is lost. With the blank line at 100 and
      // 1100 bytes in all, 600 are sent, of which 496 belong to the body.
      reply.bytes.resize((reply.bytes.find("\r\n\r\n") + reply.bytes.size()) / 2);
      reply.stall = stall;
      // The counter above lets only the first request come here; a second set_value would throw.
      spoiled.set_value();
    });
    return spoiled.get_future();
  }
  Outcome SignalDuringUpdate(int signal) {
    const std::future<void> stalled = SpoilFirstDownload(true);
    ChildProcess client = Start();
    // With the download stalled the client is surely in the middle of its update, so the signal
    // comes neither before it nor after it.
    EXPECT_EQ(stalled.wait_for(std::chrono::seconds(kMostSeconds)), std::future_status::ready);
    client.Signal(signal);
    return End(std::move(client));
  }

  std::string folder;
  // Entries of the form NAME=value that Start adds for each client from then on.
  std::vector<std::string> environment;
  std::promise<void> spoiled;
  std::atomic<int> downloads{0};
  std::atomic<bool> resumed{false};
  // Declared last and so destroyed first, while the promise and the counters that its handler uses
  // still exist.
  SampleServers servers;
};

// What is left alive at the end is an error line, too.
TEST_F(RoadTest, IsPlayedWithoutAnErrorAndRepeatsItsBattleWithTheUpdateInPlace) {
  const Outcome first = Play();
  ASSERT_TRUE(first.EndedWell());
  // Each search goes on from the place of the last find, so the steps must come in this order.
  size_t place = 0;
  for (const char* step : {"Started with resources 1.0", "downloaded", "update is installed", "Logged in",
                           "server list", "Entered the game", "with resources 1.1", "5 heroes against 5", "wave of 3",
                           "Victory", "pays 120", "idle battle", "update.png main.png battle.png result.png"}) {
    ASSERT_NE(place = first.story.find(step, place), std::string::npos) << step << " in\n" << first.story;
  }
  EXPECT_EQ(servers.Victories(), 1);
  const std::string battle = Picture("battle");
  EXPECT_TRUE(battle.starts_with("\x89PNG"));

  // So the picture compared below is one that the second run has drawn.
  fs::remove_all(folder + "/home/pictures");
  // It starts at a time that is set here, and still the victory and the picture must be the same
  // as in the first run.
  const Outcome second = Play({"--clock", "1700000123"});
  ASSERT_TRUE(second.EndedWell());
  EXPECT_EQ(second.Line("Started"), "Started with resources 1.1.");
  EXPECT_EQ(second.Line("downloaded"), "");
  EXPECT_EQ(second.Line("Victory"), first.Line("Victory"));
  // Not EXPECT_EQ, which would print the bytes of both pictures on a failure.
  EXPECT_TRUE(Picture("battle") == battle);
}

TEST_F(RoadTest, TellsOfAPictureThatCouldNotBeWritten) {
  // A folder that is not empty stands where the picture should go, and no file can replace it. The
  // game plays on and draws result.png, but ends with exit code 1.
  fs::create_directories(folder + "/home/pictures/battle.png/in the way");
  const Outcome outcome = Play();
  EXPECT_TRUE(outcome.Failed("Can not replace " + folder + "/home/pictures/battle.png"));
  EXPECT_TRUE(outcome.Line("Pictures in").ends_with("update.png main.png result.png"));
}

TEST_F(RoadTest, ItsIdleBattleGoesOnWithoutEnd) {
  const std::string game = CopyGame();
  // Added behind the update script, this changes what quitting means: the timer runs for 300
  // first, and then the next hit in the battle ends the game. If there is none until 330, the
  // client fails.
  std::ofstream(game + "/StreamingAssets/ClientScript/HotUpdate/HotUpdateCtrl.lua", std::ios::app) << R"(
    local Quit, HIT = LoginMgr.QuitGame, 'Event.Battle.UnitHitEvent'
    function LoginMgr.QuitGame()
      Ui.Timer.After(300, function() EventManager.Unsubscribe(HIT) EventManager.Subscribe(HIT, Quit) end)
      Ui.Timer.After(330, function() Program.Fail('Nobody fights any more') end)
    end)";
  EXPECT_TRUE(Play({"--game", game}).EndedWell());
}

TEST_F(RoadTest, ResumesADownloadThatWasCutHalfWay) {
  // The line is closed after the first half, so the client notices the cut itself and has to ask
  // for the rest.
  SpoilFirstDownload(false);
  const Outcome outcome = PlayWithoutLog();
  EXPECT_TRUE(outcome.EndedWell());
  EXPECT_TRUE(resumed);
  EXPECT_NE(outcome.Line("with resources 1.1"), "");
}

TEST_F(RoadTest, InstallsNoDamagedPackage) {
  // Flipping a bit always changes the byte, and it happens to each download, so trying again does
  // not help.
  servers.OnDownload([](const Request&, Reply& reply) { reply.bytes.back() ^= 1; });
  EXPECT_TRUE(PlayWithoutLog().Failed("The update failed"));
  // The failed update must not count as installed: the next start still has the old resources.
  EXPECT_EQ(PlayWithoutLog().Line("Started"), "Started with resources 1.0.");
}

TEST_F(RoadTest, APackageThatCannotBeExtractedFailsOnlyUntilItIsRepaired) {
  const std::string cache = folder + "/home/cache/1.0/dev/ab/", bad = "no zip";
  QuarnCore::IO::CFiles::WriteAllText(cache + "bad.zip", bad);
  // Size and checksum are right for the 6 bytes of "no zip", so the file passes for a finished
  // download and the fault shows only when it is extracted.
  QuarnCore::IO::CFiles::WriteAllText(cache + "pending-update.json", R"([{"path": "bad.zip", "size": 6, "md5Hash": ")" +
                                                                         QuarnCore::CMD5::CalculateMD5(bad) + R"("}])");
  const Outcome outcome = PlayWithoutLog();
  EXPECT_TRUE(outcome.EndedWell());
  EXPECT_NE(outcome.Line("with resources 1.1"), "");
}

TEST_F(RoadTest, FinishesTheUpdateAfterAKill) {
  // A killed client can tidy up nothing. The next one finds the home as it was left, and its
  // download is no longer spoiled.
  EXPECT_EQ(SignalDuringUpdate(SIGKILL).code, 128 + SIGKILL);
  const Outcome next = Play();
  EXPECT_TRUE(next.EndedWell());
  EXPECT_NE(next.Line("with resources 1.1"), "");
}

TEST_F(RoadTest, TellsOfAnInterruption) {
  // Unlike a kill, this lets the client speak: one line, and 128 plus the number of the signal as
  // its exit code.
  EXPECT_TRUE(SignalDuringUpdate(SIGINT).Failed("Interrupted", 128 + SIGINT));
}

TEST_F(RoadTest, TellsOfARefusedLogin) {
  // Two refusals at different doors: a wrong key already fails at the login, while RefusesEntry
  // lets the login pass and stops the player at the game server.
  EXPECT_TRUE(Play({"--signing-key", "another"}).Failed("The login was refused"));
  servers.RefusesEntry = true;
  EXPECT_TRUE(Play().Failed("refused the entry with code 504"));
}

TEST_F(RoadTest, ReportsTheResultWhenTheGameServerIsBack) {
  servers.GoAwayAtResult(1);
  const Outcome outcome = PlayWithoutLog();
  EXPECT_TRUE(outcome.EndedWell());
  EXPECT_NE(outcome.Line("The line is back"), "");
  // The result was neither lost with the line nor counted twice when it came back.
  EXPECT_EQ(servers.Victories(), 1);
}

TEST_F(RoadTest, TellsOfAGameServerThatStaysAway) {
  // Here the server is away for longer than the client is willing to wait.
  servers.GoAwayAtResult(100);
  EXPECT_TRUE(PlayWithoutLog().Failed("did not come back"));
}

TEST_F(RoadTest, StaysOutOnceItsPlayerIsThrownOut) {
  servers.KicksAtResult = true;
  const Outcome outcome = PlayWithoutLog();
  EXPECT_TRUE(outcome.Failed("thrown the player out"));
  // Being thrown out must not be taken for a lost line, after which the client would try again.
  EXPECT_EQ(outcome.Line("calling again"), "");
}

TEST_F(RoadTest, TellsWhatIsWrongWithTheGameOrTheCommandLine) {
  // CopyGame makes this very folder, so before its first call there is none, as the first check
  // needs.
  const std::string game = folder + "/game", root = game + "/StreamingAssets/ab/ab_art.ab";
  EXPECT_TRUE(Play({"--game", game}).Failed("no game folder"));
  CopyGame();
  fs::remove(root);
  EXPECT_TRUE(Play({"--game", game}).Failed("ab_art.ab"));
  std::ofstream(root) << "no bundle";
  EXPECT_TRUE(Play({"--game=" + game}).Failed("could not start"));
  // A mistake on the command line has an exit code of its own, 2.
  EXPECT_TRUE(Play({"--frame-ms=999"}).Failed("--frame-ms takes", 2));
}

TEST_F(RoadTest, EndsAStartThatHasFailed) {
  const std::string updateScript = "StreamingAssets/ClientScript/HotUpdate/HotUpdateCtrl.lua";
  const struct {
    std::string file, addition;  // without one the file goes
    const char* words;
  } cases[] = {
      {updateScript, "x = = 1", "HotUpdateCtrl.lua:50: unexpected symbol"},
      {updateScript, "error 'no luck'", "HotUpdateCtrl.lua:50: no luck"},
      {updateScript, "require 'HotUpdate/Program'.Say = function() error 'no luck' end",
       "HotUpdateCtrl.lua:50: no luck"},
      {updateScript, "function OnLuaStarting() error 'no luck' end", "HotUpdateCtrl.lua:50: no luck"},
      {"StreamingAssets/ab/lua/game.ab", "", "Startup/StartupCtrl.lua:2: module 'Game/Flow' not found"},
      {"StreamingAssets/ab/lua/startup.ab", "", "No script file 'Startup/StartupCtrl.lua'"},
      {"Resources/BuildParams.asset", "", "BuildParams.asset"},
  };
  for (const auto& [file, addition, words] : cases) {
    const std::string game = CopyGame(), path = game + "/" + file;
    // The casts give both branches the same type. The temporary stream is closed at once, so the
    // client reads the whole file.
    addition.empty() ? void(fs::remove(path)) : void(std::ofstream(path, std::ios::app) << addition);
    EXPECT_TRUE(Play({"--game", game, "--log", "none"}).FailedToStart(words)) << file << " " << addition;
  }
  const std::string game = CopyGame();
  // The reason has two lines, and Failed makes sure that only one reaches the errors.
  std::ofstream(game + "/" + updateScript, std::ios::app)
      << "EventManager.Fire('Program.Fail', {reason = 'The text of an error\\n   at Its::Call()'})";
  EXPECT_TRUE(Play({"--game", game}).Failed("The text of an error"));
  std::ofstream(game + "/Resources/FirstScene.prefab") << "<object><component class='TabrineMain'/></object>";
  EXPECT_TRUE(Play({"--game", game}).Failed("no object with a component TabrineMain"));
  environment = {"TABRINE_SCRIPT_KEY=of another game"};
  EXPECT_TRUE(Play().Failed("TABRINE_SCRIPT_KEY"));
}

TEST_F(RoadTest, GoesOnAfterErrorsThatStopNothing) {
  // Leaves an installed update in the home, which the next line damages.
  ASSERT_TRUE(Play().EndedWell());
  fs::remove(folder + "/home/cache/1.0/dev/ab/local_list.bin");  // as a kill leaves an update that is half installed
  const std::string game = CopyGame(),
                    updateScript = game + "/StreamingAssets/ClientScript/HotUpdate/HotUpdateCtrl.lua";
  std::ofstream(updateScript, std::ios::app)
      << "EventManager.Subscribe('Test', function() error 'caught' end) pcall(EventManager.Fire, 'Test', {})";
  fs::remove(game + "/StreamingAssets/ab/pavui/hotupdate.ab");  // the update's own window
  // EndedWell would not do here, as errors are expected although the game is played to its end.
  const Outcome outcome = Play({"--game", game});
  EXPECT_EQ(outcome.code, 0) << outcome.errors;
  EXPECT_NE(outcome.errors.find("local_list.bin"), std::string::npos);
  EXPECT_NE(outcome.errors.find("HotUpdateCtrl.lua:50: caught"), std::string::npos);

  CopyGame();
  std::string patient = Read(updateScript);
  // The 10 is the length of "After(0.1,". The script now waits 9 in place of 0.1, and the game
  // must still end with code 0. If the script loses this text, replace throws.
  std::ofstream(updateScript) << patient.replace(patient.find("After(0.1,"), 10, "After(9,");
  const Outcome late = Play({"--game", game});
  EXPECT_EQ(late.code, 0) << late.errors;
}

TEST_F(RoadTest, StartsANewerInstallOverTheUpdatesOfAnOlderOne) {
  ASSERT_TRUE(Play().EndedWell());
  const std::string game = CopyGame();
  // The home still has the update to 1.1 for the old install, and the start must prefer the 2.0 of
  // the game folder.
  std::ofstream(game + "/StreamingAssets/ab/version.json") << R"({"version":"2.0","platform":"android"})";
  const Outcome newer = Play({"--game", game});
  EXPECT_TRUE(newer.EndedWell());
  EXPECT_EQ(newer.Line("Started"), "Started with resources 2.0.");
}

TEST_F(RoadTest, ASecondInterruptionEndsAScriptThatNeverComesBack) {
  const std::string game = CopyGame();
  // The thread sanitizer holds signals back until the next call of the system's, hence the clock.
  std::ofstream(game + "/StreamingAssets/ClientScript/HotUpdate/HotUpdateCtrl.lua")
      << "EventManager.Fire('Program.Say', {text = 'Looping'}) while true do os.time() end";
  ChildProcess client = Start({"--game", game});
  const auto until = [&](const char* file, const std::function<void()>& meanwhile) {
    // 20 tries a second, so this gives up after about kMostSeconds. A file that is not there yet
    // counts as empty.
    for (int tries = 0; tries < 20 * kMostSeconds && Read(folder + file).empty(); ++tries) {
      meanwhile();
      std::this_thread::sleep_for(std::chrono::milliseconds(50));
    }
  };
  until("/story", [] {});
  // The first signal cannot end a script that never returns, so it is sent again every 50 ms until
  // the client has written its error.
  until("/errors", [&] { client.Signal(SIGTERM); });
  EXPECT_TRUE(End(std::move(client)).Failed("Interrupted", 128 + SIGTERM));
}

TEST_F(RoadTest, LeavesAHomeThatIsInUseAlone) {
  const std::future<void> stalled = SpoilFirstDownload(true);
  ChildProcess first = Start();
  EXPECT_EQ(stalled.wait_for(std::chrono::seconds(kMostSeconds)), std::future_status::ready);
  // The first client hangs in its download and still holds the home. It writes to the same files,
  // so the single line that Failed demands also means that it has reported no error so far.
  EXPECT_TRUE(Play().Failed("Another client is using the home"));
  first.Signal(SIGINT);
  // Waits for its end, so that the folder is not removed under a running client.
  first.Wait(kMostSeconds);
}

}  // namespace
}  // namespace Road
