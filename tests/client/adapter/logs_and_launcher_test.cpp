/*
 * Checks the two loggers and the launcher that starts a program's main class. Each test reads the
 * lines that a test engine has recorded, sorted by kind, and the GameLog tests also read the file
 * written below the engine's folder. The launcher test runs one engine for each combination of
 * preset class and program argument, and looks at the added component, the exit code and the
 * failures.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <thread>

#include "client/adapter/hollen_exe_launcher.h"
#include "client/adapter/log/game_log.h"
#include "client/adapter/log/launcher_logger.h"
#include "client/client_types.h"
#include "client/developer/free_camera.h"
#include "core/text/encoding.h"
#include "core/time/clock.h"
#include "core/time/date_time.h"
#include "io/files/cfiles.h"
#include "reflection/access/reflection_util.h"
#include "support/engine/probe.h"
#include "support/engine/test_engine.h"

namespace QuarnCore::Client {
namespace {

using Engine::LogKind;
using Engine::Texts;

TEST(LauncherLoggerTest, NamesWarningsAndErrorsButNotPlainLines) {
  Engine::TestEngine engine;
  Hollen3D::HollenLogger logger("net");
  const IOError error("why");
  logger.Info("hello");
  logger.Warn("hello");
  logger.Error("hello", error);
  // An error given with an exception makes two lines, the exception first and then the logger's
  // own, hence four lines from three calls.
  ASSERT_EQ(engine.Lines.size(), 4u);
  EXPECT_EQ(engine.Lines[2].Kind, LogKind::Exception);
  EXPECT_EQ(engine.TakeLog(LogKind::Log), Texts{"hello"});
  EXPECT_EQ(engine.TakeLog(LogKind::Warning), Texts{"[net]hello"});
  EXPECT_EQ(engine.TakeLog(LogKind::Error), Texts{"hello : QuarnCore.IOError\n" + error.StackTrace() + "[net]hello"});
}

TEST(LauncherLoggerTest, LinesOfManyThreadsStayWhole) {
  Engine::TestEngine engine;
  Hollen3D::HollenLogger logger("net");
  {
    // The threads join when this scope closes, so all 4 × 500 lines have been written before the
    // engine steps.
    std::vector<std::jthread> threads;
    for (const char letter : {'a', 'b', 'c', 'd'}) {
      threads.emplace_back([&logger, letter] {
        for (int i = 0; i < 500; ++i) logger.Warn(std::string(2000, letter));
      });
    }
  }
  engine.Step();
  const Texts lines = engine.TakeLog(LogKind::Warning);
  // Each line is compared with 2000 copies of its own last letter, so a line mixed from two
  // threads would not be counted.
  EXPECT_EQ(std::ranges::count_if(lines, [](auto& line) { return line == "[net]" + std::string(2000, line.back()); }),
            2000);
}

TEST(LauncherTest, AddsTheMainClassOrQuits) {
  Reflection::ReflectionUtil::RegistAssembly(ClientTypes());
  // The launcher installs its own factory for the whole process. The former one is kept here and
  // put back at the end, so that later tests do not log through it.
  const auto factory = Log::LoggerFactory::CurrentFactory();
  // The MainClass argument beats the preset, even when the preset is valid and the argument is
  // not. Unrelated arguments leave the preset in force, and with neither there is no main class.
  // An empty third field means success.
  const std::tuple<Text, std::string, std::string> cases[] = {
      {"FreeCamera", "other=1", ""},
      {"Nothing", "MainClass=FreeCamera", ""},
      {"FreeCamera", "MainClass=Nothing", "Can not find type : Nothing"},
      {std::nullopt, "program", "No Main Class"},
  };
  for (const auto& [preset, argument, error] : cases) {
    Engine::ApplicationSettings settings;
    settings.Arguments = {argument};
    Engine::TestEngine engine(settings);
    const auto object = Engine::SceneObject::Create("launcher");
    object->Add<Hollen3D::HollenExeLauncher>()->MainClass = preset;
    engine.Step();
    EXPECT_EQ(object->Get<FreeCamera>() != nullptr, error.empty());
    // A launcher that finds no class asks the loop to quit with -1.
    EXPECT_EQ(engine.Loop().ExitCode(), error.empty() ? 0 : -1);
    const Texts failures = engine.TakeFailures();
    EXPECT_TRUE(error.empty() ? failures.empty() : failures.at(0).find(error) != std::string::npos);
  }
  EXPECT_TRUE(As<Hollen3D::HollenLogger>(Log::LoggerFactory::GetLogger("x")));
  Log::LoggerFactory::SetFactory(factory);
}

TEST(GameLogTest, WritesEnabledLevelsAndFormatsOnlyWithArguments) {
  Engine::TestEngine engine;
  GameLog::Init(ELogLevel::All, false);
  const TextArg args[] = {5};
  // Without arguments the braces are plain text and stay as written.
  GameLog::Log("a{0}");
  GameLog::Log("a{0}", args);
  // This lowers the level to Warning and Error, so "silent" is dropped, while the notice of the
  // change is itself a warning and still appears.
  GameLog::DisableLog();
  GameLog::Log("silent");
  GameLog::EnableLog();
  EXPECT_EQ(engine.TakeLog(LogKind::Log), (Texts{"a{0}", "a5"}));
  EXPECT_EQ(engine.TakeLog(LogKind::Warning), (Texts{"newlevel --->Warning, Error", "newlevel --->All"}));
  EXPECT_FALSE(IO::CFiles::DirectoryExists(engine.Folder + "/persistent/Log"));
}

TEST(GameLogTest, CopiesEveryEngineLineIntoTheRunsFile) {
  // The clock takes UTC ticks, while the file name and the stamps show local time. Converting from
  // local time keeps the expected texts right in whatever time zone the test runs.
  const ManualClock clock(
      DateTime::Parse("2024-03-09 14:05:06").WithKind(DateTimeKind::Local).ToUniversalTime().Ticks());
  Engine::TestEngine engine;
  GameLog::Init(ELogLevel::Warning | ELogLevel::Error, true);
  const std::string file = engine.Folder + "/persistent/Log/20240309140506.txt";
  EXPECT_EQ(CUtils::ReadAllText(file), "");
  // GameLog is set to warnings and errors, yet this plain line reaches the file: the level does
  // not filter what the engine logs. A line without a stack leaves an empty line in its place.
  Engine::EngineLog::Info("plain");
  Engine::EngineLog::Write({LogKind::Exception, "failed", "stack"});
  const std::string rule = std::string(56, '-') + "\n";
  EXPECT_EQ(CUtils::ReadAllText(file), "03/09/2024 14:05:06\nLog:     plain\n\n" + rule +
                                           "03/09/2024 14:05:06\nException:     failed\nstack\n" + rule);

  // An append that fails is not logged in its turn.
  IO::CFiles::Delete(engine.Folder + "/persistent/Log");
  // With a file where the folder stood, the next append must fail. A log line about that failure
  // would itself be copied to the file and fail again, so "lost" has to remain the one line
  // recorded.
  engine.Put("persistent/Log", "a file in the folder's place");
  engine.Lines.clear();
  Engine::EngineLog::Info("lost");
  engine.Step();
  EXPECT_EQ(engine.Lines.size(), 1u);
}

}  // namespace
}  // namespace QuarnCore::Client
