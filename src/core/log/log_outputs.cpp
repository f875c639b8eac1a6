/*
 * Each logger here builds its entry from the name, the text and the attached error, then hands it
 * to a stream or keeps it in a list. The stream loggers share one write step, which turns a
 * refused line into an error. The list logger holds its entries until a caller pops them.
 */
#include "core/log/log_outputs.h"

#include <cstdio>
#include <ostream>

#include "core/errors.h"
#include "core/log/exception_ext.h"

namespace QuarnCore::Log {
namespace {

std::string EntryText(const Logger& logger, const std::string& text, const std::exception* error) {
  return logger.Name() + " - " + text + (error ? " : " + ExceptionExt::MessageAndStack(*error) : "");
}

std::string InnerErrorsText(const std::exception* error, const std::string& before_each) {
  std::string text;
  if (!error) return text;
  ExceptionExt::EachInner(*error, [&](const std::exception& inner) {
    text += before_each + "InnerException : " + ExceptionExt::MessageAndStack(inner);
  });
  return text;
}

void WriteLogLine(std::ostream& output, const std::string& line) {
  // The line break is joined on first, since + binds tighter than <<, so line and break go out in
  // one insertion.
  if (output << line + '\n' << std::flush) return;
  output.clear();  // the next line gets its own try
  throw IOError("The stream refused a log line");
}

}  // namespace

void FileStreamLogger::Print(LoggerLevel, const TextArg&, const std::string& text, const std::exception* error) {
  // The text is made before the lock is taken, so that loggers sharing the writer wait only for
  // the write itself.
  const std::string line = EntryText(*this, text, error);
  const std::lock_guard guard(writer->lock);
  WriteLogLine(*writer->output, line);
}

TextWriterLogger::TextWriterLogger(Ref<std::ostream> writer, const TextArg& name)
    : Logger(name), output(std::move(writer)) {
  *output << std::unitbuf;
}

void TextWriterLogger::Print(LoggerLevel, const TextArg&, const std::string& text, const std::exception* error) {
  WriteLogLine(*output, EntryText(*this, text, error) + InnerErrorsText(error, "\n"));
}

void ListLogger::Print(LoggerLevel, const TextArg&, const std::string& text, const std::exception* error) {
  const std::string entry = EntryText(*this, text, error) + InnerErrorsText(error, "");
  const std::lock_guard guard(lock_);
  output.Add(entry);
  // Still under the lock, so the console shows entries in the order of the list.
  if (EnableConsole) std::puts(entry.c_str());
}

void ListLogger::PopLogs(ArrayList<std::string>& input) {
  const std::lock_guard guard(lock_);
  // Copying and clearing share one lock, or an entry printed between them would be lost.
  input.AddRange(output);
  output.Clear();
}

}  // namespace QuarnCore::Log
