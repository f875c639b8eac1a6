#include "core/log/logger.h"

#include <gtest/gtest.h>

#include <locale>

#include "core/errors.h"
#include "core/log/exception_ext.h"

namespace QuarnCore::Log {
namespace {

struct Line {
  LoggerLevel level;
  std::string text;
  std::string error;
};

class RecordingLogger : public Logger {
 public:
  RecordingLogger() : Logger("Test") {}
  void Print(LoggerLevel level, const TextArg&, const std::string& text, const std::exception* error) override {
    lines.push_back({level, text, error ? error->what() : ""});
  }
  std::string Last() const { return lines.empty() ? "" : lines.back().text; }
  std::vector<Line> lines;
};

struct Costly {
  mutable int made = 0;
  std::string ToString() const {
    ++made;
    return "costly";
  }
};

TEST(Logger, LevelsOutsideTheMaskAreDroppedBeforeAnyTextIsMade) {
  RecordingLogger log;
  Costly value;
  auto write_all = [&] {
    log.lines.clear();
    log.Fine(value), log.Debug(value), log.Trace(value), log.Log(value);
    log.Info(value), log.Warn(value), log.Error(value), log.Fatal(value), log.BI(value);
    return log.lines.size();
  };
  EXPECT_EQ(write_all(), 9u);
  log.SetLevelFlag(LoggerLevel::RELEASE);
  EXPECT_EQ(write_all(), 5u);
  EXPECT_EQ(value.made, 14);
  log.SetLevelDisable(LoggerLevel::ERROR);
  EXPECT_FALSE(log.IsErrorEnabled());
  log.lines.clear();
  log.ErrorFormat("{0}", value), log.Error(value, IOError("lost"));
  EXPECT_TRUE(log.lines.empty());
  EXPECT_EQ(value.made, 14);
  log.SetLevelEnable(LoggerLevel::ERROR);
  log.Error("back");
  EXPECT_EQ(log.Last(), "back");
}

TEST(Logger, FormatsItsMessage) {
  RecordingLogger log;
  const std::vector<TextArg> none;
  const std::vector<TextArg> half{0.5};
  struct Comma : std::numpunct<char> {
    char do_decimal_point() const override { return ','; }
  };
  const std::locale comma(std::locale::classic(), new Comma);

  log.Debug(std::nullopt);
  EXPECT_EQ(log.Last(), "null");
  log.ErrorFormat("a {0}", std::span<const TextArg>(none));
  EXPECT_EQ(log.Last(), "a {0}");
  log.InfoFormat("{1}{0} {{{2}}} {3}", 7, std::string("x"), true, std::nullopt);
  EXPECT_EQ(log.Last(), "x7 {True} ");
  log.WarnFormat(comma, "{0}", std::span<const TextArg>(half));
  EXPECT_EQ(log.Last(), "0,5");
  for (const char* malformed : {"{", "}", "{}", "{x}", "{1}", "{0", "{99999999999999999999}"}) {
    log.ErrorFormat(malformed, 1);
    EXPECT_EQ(log.Last(), malformed);
  }
}

TEST(Logger, AnErrorAsMessageBecomesTheAttachedError) {
  RecordingLogger log;
  const IOError error("broken"), other("other");
  const auto caught = std::make_exception_ptr(error);
  log.Info(error, other);
  log.Error(caught);
  log.ErrorFormat(error, 1);
  log.Error("text", caught);
  ASSERT_EQ(log.lines.size(), 4u);
  for (const Line& line : log.lines) EXPECT_EQ(line.error, "broken");
  EXPECT_EQ(log.lines[0].text, "broken");
  EXPECT_EQ(log.lines[3].text, "text");

  log.SetLevelFlag(0u);
  EXPECT_THROW(log.Error(std::exception_ptr()), NullReferenceError);
}

TEST(Logger, GuardedWorkGivesBackTheErrorThatIsLogged) {
  RecordingLogger log;
  EXPECT_FALSE(log.Guarded([] {}));
  EXPECT_TRUE(log.lines.empty());
  EXPECT_EQ(MessageOf(log.Guarded([] { throw IOError("broken"); })), "broken");
  EXPECT_EQ(log.Last(), "broken");
  EXPECT_TRUE(log.Guarded([] { throw 1; }));
  EXPECT_EQ(log.Last(), "unknown error");
}

TEST(Logger, CutsWhatAnErrorQuotes) {
  RecordingLogger log;
  log.Error(IOError("too long : " + std::string(40000, 'x')));
  EXPECT_LT(log.Last().size(), 20000u);
  EXPECT_TRUE(log.Last().starts_with("too long : xxx")) << log.Last().substr(0, 50);
}

std::string Printed(const std::function<void()>& print) {
  testing::internal::CaptureStdout();
  print();
  return testing::internal::GetCapturedStdout();
}

TEST(ExceptionExt, TrimsTheStackTrace) {
  struct ScriptError : Exception {
    ScriptError() : Exception("failed", Stack{"  at main.lua:3\n \r\n"}) {}
  };
  EXPECT_EQ(ExceptionExt::StackTrim(ScriptError()), "\n  at main.lua:3");
  EXPECT_EQ(ExceptionExt::StackTrim(std::runtime_error("bare")), "");
}

TEST(ConsoleLogger, PrintsTheInnerErrorsBelowTheText) {
  ConsoleLogger log("Net");
  const IOError cause("cause", std::make_exception_ptr(std::runtime_error("root")));
  const Exception error("unseen", std::make_exception_ptr(cause));
  EXPECT_EQ(Printed([&] { log.Error("lost", error); }),
            "Net - lost" + ExceptionExt::StackTrim(error) + "\nInnerException : cause" +
                ExceptionExt::StackTrim(cause) + "\nInnerException : root\n");
  EXPECT_EQ(Printed([] { ExceptionExt::PrintStackTrace(std::runtime_error("bare"), "while reading: "); }),
            "Exception - while reading: bare\n");
}

TEST(LazyLogger, TakesItsLoggerFromTheFactoryOfItsFirstPrint) {
  struct Factory : LoggerFactory {
    Ref<RecordingLogger> made = New<RecordingLogger>();
    Ref<Logger> CreateLogger(const TextArg&) override { return made; }
  };
  const auto before = LoggerFactory::CurrentFactory();
  const auto factory = New<Factory>();
  LazyLogger early("Early"), late("Late");
  EXPECT_EQ(Printed([&] { early.Info("one"); }), "Early - one\n");
  LoggerFactory::SetFactory(factory);
  late.Info("two");
  EXPECT_EQ(Printed([&] { early.Info("three"); }), "Early - three\n");
  LoggerFactory::SetFactory(before);
  late.Info("four");
  ASSERT_EQ(factory->made->lines.size(), 2u);
  EXPECT_EQ(factory->made->Last(), "four");
  EXPECT_THROW(LoggerFactory::SetFactory(nullptr), NullReferenceError);
}

TEST(LoggerTest, ShortensALongTextThatHoldsNoWholeCharacter) {
  RecordingLogger logger;
  logger.Info(std::string(20'000, '\x80'));
  EXPECT_NEAR(logger.Last().size(), 16 * 1024, 8);
}

}  // namespace
}  // namespace QuarnCore::Log
