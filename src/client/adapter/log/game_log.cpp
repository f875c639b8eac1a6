/*
 * Filters messages by a mask of levels and writes those that pass to the engine's log. If Init is
 * asked for a file, it also subscribes to that log and appends each line it hears. The file
 * therefore gets lines that other code writes to the engine's log too, and the mask holds back
 * only what comes through Log, Warning and Error.
 */
#include "client/adapter/log/game_log.h"

#include "client/texts/string_util.h"
#include "core/text/text_bytes.h"
#include "core/text/utf16.h"
#include "core/time/date_time.h"
#include "engine/frame/per_engine.h"
#include "engine/platform/application.h"
#include "io/files/cfiles.h"
#include "io/files/file_stream.h"
#include "reflection/type.h"

namespace QuarnCore::Client {

QUARN_DESCRIBE_ENUM(ELogLevel) {
  d.Enum("ELogLevel");
  QUARN_VALUE(Log);
  QUARN_VALUE(Warning);
  QUARN_VALUE(Error);
  QUARN_VALUE(All);
}

namespace {

using Engine::LogKind;

struct LogFile {
  std::string _logFolderPath;
  std::string _logFile;
  Subscription copying;
};

bool IsOn(ELogLevel level) {
  return (GameLog::GetLogLevel() & static_cast<int32_t>(level)) != 0;
}

void WriteIfOn(ELogLevel level, LogKind kind, const TextArg& message, std::span<const TextArg> args) {
  // Leaves before the message is turned into text, so a level that is off costs no formatting.
  if (!IsOn(level)) return;
  const std::string text = message.ToString();
  // Without arguments the text is not treated as a format, so braces in it stay as they are.
  Engine::EngineLog::Write({kind, args.empty() ? text : StringUtil::Format(text, args), {}});
}

// "All", or such as "Warning, Error"; the number when it is not made of the flags.
std::string LevelNames() {
  const int32_t mask = GameLog::GetLogLevel();
  if (GameLog::debugLevel == ELogLevel::All) return "All";
  if (mask == 0 || (mask & ~static_cast<int32_t>(ELogLevel::All)) != 0) return std::to_string(mask);
  std::string names;
  for (const ELogLevel level : {ELogLevel::Log, ELogLevel::Warning, ELogLevel::Error}) {
    if (!IsOn(level)) continue;
    if (!names.empty()) names += ", ";
    names += TypeOf<ELogLevel>().FindEnumValue(static_cast<int64_t>(level))->Name;
  }
  return names;
}

void ChangeLevels(int32_t mask) {
  GameLog::debugLevel = static_cast<ELogLevel>(mask);
  // Sent after the change and filtered like any other warning, so it appears only if the new mask
  // includes Warning.
  GameLog::Warning(FormatText("newlevel --->{0}", LevelNames()));
}

void AppendToFile(const std::string& path, std::string_view text) {
  IO::FileStream file(path, IO::FileStream::Access::Write);
  // Moves to the end so that earlier entries are kept. The file is opened and closed for each
  // entry, and no handle stays open in between.
  file.SetPosition(file.Length());
  file.Write(BytesOfText(text));
  file.Dispose();
}

}  // namespace

void GameLog::Init(ELogLevel level, bool writeToFile) {
  debugLevel = level;
  if (!writeToFile) return;
  const std::string stamp = DateTime::Now().ToStamp();
  LogFile& file = Engine::PerEngine<LogFile>();
  file._logFolderPath = Engine::Application::Settings().PersistentFolder + "/Log/";
  // Joins characters 0 to 7 and 9 to 14 of the stamp, leaving out the one at 8: 14 characters
  // before ".txt".
  file._logFile = file._logFolderPath + stamp.substr(0, 8) + stamp.substr(9, 6) + ".txt";
  // Needs _logFile to be set already, as the listener reads it for each line.
  file.copying = Engine::EngineLog::OnLine().Listen(
      [](const Engine::LogLine& line) { WriteLogToFile(line.Message, line.StackTrace, line.Kind); });
  IO::CFiles::CreateDir(file._logFolderPath);
  // Opens the file during Init rather than at the first line. The folder has to be made before
  // this.
  AppendToFile(file._logFile, "");
}

void GameLog::EnableLog() {
  ChangeLevels(GetLogLevel() | static_cast<int32_t>(ELogLevel::Log));
}

void GameLog::DisableLog() {
  // Clears the Log bit alone; Warning and Error stay as they were.
  ChangeLevels(GetLogLevel() & ~static_cast<int32_t>(ELogLevel::Log));
}

void GameLog::Log(const TextArg& msg, std::span<const TextArg> args) {
  WriteIfOn(ELogLevel::Log, LogKind::Log, msg, args);
}

void GameLog::Warning(const TextArg& msg, std::span<const TextArg> args) {
  WriteIfOn(ELogLevel::Warning, LogKind::Warning, msg, args);
}

void GameLog::Error(const TextArg& msg, std::span<const TextArg> args) {
  WriteIfOn(ELogLevel::Error, LogKind::Error, msg, args);
}

// Called from the engine log's own event, so it must not log through the engine itself: that line
// would come back here.
void GameLog::WriteLogToFile(std::string_view logString, std::string_view stackTrace, LogKind type) {
  const std::string entry = FormatText("{0}\n{1}:     {2}\n{3}\n{4}\n", DateTime::Now(), Engine::NameOf(type),
                                       logString, stackTrace, std::string(56, '-'));
  AppendToFile(Engine::PerEngine<LogFile>()._logFile, Utf16::Repair(entry));
}

}  // namespace QuarnCore::Client
