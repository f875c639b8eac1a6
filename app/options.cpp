/*
 * Reads the command line from left to right into one Options value, then checks the options
 * against each other and fills in the default folder for pictures. Bad input of any kind that it
 * detects becomes an ArgumentError. When an option is repeated, the later value replaces the
 * earlier one.
 */
#include "options.h"

#include <charconv>
#include <string_view>

#include "core/errors.h"

namespace Program {

using QuarnCore::ArgumentError;

// The limit of 250 and the defaults are written out by hand here, so they must be changed together
// with Read and the fields of Options.
const char* const Options::kHelp = R"(usage: tabrine --game FOLDER --home FOLDER [OPTION]...
Runs the scripts of a game until they end the run. A value may also follow its option as in --game=FOLDER.

  --game FOLDER       the installed game, which holds Resources/ and StreamingAssets/; it is only read
  --home FOLDER       where the client keeps updates and preferences; it is made when missing
  --service URL       the game's web service; scripts read it as DataPathHelper.VERSION_SERVER_URL
  --signing-key KEY   signs what goes to the account service. Other users can see a command line:
                      better put it into the environment as TABRINE_SIGNING_KEY
  --pictures FOLDER   where the pictures go that scripts ask for; by default pictures/ in the home
  --log LEVEL         what goes to standard error: none, errors (the default), warnings or all
  --frame-ms N        every frame takes N ms (up to 250) of a clock of the run's own, so that a battle repeats exactly.
                      Frames then follow each other at once, except while a server is awaited. 0, the default, is real time
  --clock SECONDS     with --frame-ms: where that clock starts, in seconds since 1970; by default now
  -CustomArgs:PAIRS   ResPath=FOLDER;MapID=N, for a game whose first scene holds the test battle
  --help              this text

Exit code: 0 when the scripts ended the run well, 1 when the run failed, 2 for a wrong command line,
128 and the signal's number after an interruption.
)";

namespace {

// Takes the text only when from_chars has used all of it. "16" passes, while "", "16ms", "+16" and
// a number too large for int64_t fail with the same message as one out of range.
int64_t ReadNumber(const std::string& option, std::string_view text, int64_t least, int64_t most) {
  int64_t number = 0;
  const auto [end, error] = std::from_chars(text.begin(), text.end(), number);
  if (error == std::errc() && end == text.end() && number >= least && number <= most) return number;
  throw ArgumentError(option + " takes a number from " + std::to_string(least) + " to " + std::to_string(most));
}

// The words must match exactly, so "All" is refused.
LogLevel ReadLogLevel(std::string_view text) {
  if (text == "none") return LogLevel::None;
  if (text == "errors") return LogLevel::Errors;
  if (text == "warnings") return LogLevel::Warnings;
  if (text == "all") return LogLevel::All;
  throw ArgumentError("--log takes none, errors, warnings or all");
}

}  // namespace

Options Options::Read(std::span<char* const> arguments) {
  // Bounds the start so that it still fits when counted in ticks: times 10,000,000 it is about
  // 2.2e18, and int64_t ends near 9.2e18.
  constexpr int64_t kYear9000 = 221'845'392'000;
  Options read;
  // The header has no increment because the body moves `next` itself, by one argument or by two.
  for (auto next = arguments.begin(); next != arguments.end();) {
    const std::string argument = *next++;
    // Only arguments with two dashes are split, so the "=" signs inside -CustomArgs: stay
    // untouched. The split is at the first "=": "--game=a=b" gives the option "--game" and the
    // value "a=b".
    const bool joined = argument.starts_with("--") && argument.find('=') != argument.npos;
    const std::string option = joined ? argument.substr(0, argument.find('=')) : argument;
    // Called only by options that take a value, since it may consume the next argument. That one
    // is taken whatever it looks like: "--game --home" makes "--home" the game's folder. A joined
    // value may be empty.
    const auto value = [&]() -> std::string {
      if (joined) return argument.substr(option.size() + 1);
      if (next == arguments.end()) throw ArgumentError(option + " needs a value");
      return *next++;
    };
    // clang-format off
    if (argument == "--help") read.WantsHelp = true;
    else if (option == "--game") read.Game = value();
    else if (option == "--home") read.Home = value();
    else if (option == "--service") read.Service = value();
    else if (option == "--signing-key") read.SigningKey = value();
    else if (option == "--pictures") read.Pictures = value();
    else if (option == "--log") read.Log = ReadLogLevel(value());
    else if (option == "--frame-ms") read.FrameMS = static_cast<int32_t>(ReadNumber(option, value(), 0, 250));
    else if (option == "--clock") read.StartSeconds = ReadNumber(option, value(), 0, kYear9000);
    else if (option.starts_with("-CustomArgs:")) read.CustomArgs = option;
    else throw ArgumentError("There is no option " + option.substr(0, option.find('=')));  // never echo a key
    // clang-format on
  }
  // Comes before the checks below, so that --help works without the two required folders.
  // Arguments after --help have still been parsed, and a wrong one among them throws.
  if (read.WantsHelp) return read;
  if (read.Game.empty() || read.Home.empty()) throw ArgumentError("Both --game and --home are needed");
  // Checked after the loop, so the two options may come in either order. An explicit --frame-ms 0
  // counts as real time and is refused here too.
  if (read.StartSeconds && read.FrameMS == 0) throw ArgumentError("--clock needs --frame-ms");
  // With "--home h" the pictures go to "h/pictures", also after an empty "--pictures=".
  if (read.Pictures.empty()) read.Pictures = read.Home + "/pictures";
  return read;
}

}  // namespace Program
