#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>

namespace Program {

enum class LogLevel { None, Errors, Warnings, All };

// What the command line says. `kHelp` explains each.
struct Options {
  // An ArgumentError for a command line that makes no sense.
  static Options Read(std::span<char* const> arguments);
  static const char* const kHelp;

  bool WantsHelp = false;
  std::string Game;
  std::string Home;
  std::string Pictures;
  std::string CustomArgs;  // the whole argument
  std::optional<std::string> Service;
  std::optional<std::string> SigningKey;
  LogLevel Log = LogLevel::Errors;
  int32_t FrameMS = 0;  // 0 for real time
  std::optional<int64_t> StartSeconds;
};

}  // namespace Program
