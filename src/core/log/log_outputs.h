#pragma once

#include <iosfwd>

#include "core/collections/array_list.h"
#include "core/log/logger.h"

// Loggers that print elsewhere than to the console. Unlike it, they put " : " and an attached error's own message
// between the text and the stack. A stream that refuses a line is an IOError.
namespace QuarnCore::Log {

// A stream that loggers share, and the lock that keeps their lines apart.
struct SharedWriter {
  explicit SharedWriter(Ref<std::ostream> stream) : output(std::move(stream)) {}

  const Ref<std::ostream> output;
  std::mutex lock;
};

// Flushes every line, and leaves inner errors out.
class FileStreamLogger : public Logger {
 public:
  FileStreamLogger(Ref<SharedWriter> writer, const TextArg& name) : Logger(name), writer(std::move(writer)) {}
  void Print(LoggerLevel, const TextArg&, const std::string& text, const std::exception* error) override;

 private:
  const Ref<SharedWriter> writer;
};

// All its loggers write into the one file, which it never closes.
class FileStreamLogFactory : public LoggerFactory {
 public:
  explicit FileStreamLogFactory(Ref<std::ostream> output) : writer(New<SharedWriter>(std::move(output))) {}
  Ref<Logger> CreateLogger(const TextArg& owner) override { return New<FileStreamLogger>(writer, owner); }

 private:
  const Ref<SharedWriter> writer;
};

// Each inner error has a line of its own. It takes no lock, and has the writer flush after every write.
class TextWriterLogger : public Logger {
 public:
  TextWriterLogger(Ref<std::ostream> output, const TextArg& name);
  void Print(LoggerLevel, const TextArg&, const std::string& text, const std::exception* error) override;

 private:
  const Ref<std::ostream> output;
};

// Keeps one text for each print, inner errors included, until they are collected.
class ListLogger : public Logger {
 public:
  // Whether they go to the console too.
  static inline std::atomic<bool> EnableConsole{true};

  explicit ListLogger(const TextArg& name) : Logger(name) {}
  void Print(LoggerLevel, const TextArg&, const std::string& text, const std::exception* error) override;
  // Appends them, the oldest first, and forgets them.
  void PopLogs(ArrayList<std::string>& input);

 private:
  std::mutex lock_;
  ArrayList<std::string> output;
};

}  // namespace QuarnCore::Log
