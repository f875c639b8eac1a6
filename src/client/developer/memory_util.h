#pragma once

#include <cstdint>
#include <string>

namespace QuarnCore {
class Type;
}

namespace QuarnCore::Client::DebugTool {

// Where the memory has gone, for the scripts' developer screens.
struct MemoryUtil {
  // The process, its heap, the Lua state, and the assets by kind; a line each.
  static std::string GetMemoryString();
  // "2kb", "1.5MB", "1.25GB": the next unit begins above one of it.
  static std::string ByteToString(int64_t value);
  // Of the assets of that class and those derived from it.
  static int64_t GetMemoryByType(const Type& type);
  static int64_t GetLuaMemory();
};

struct ProfilerUtil {
  static void AllGC();
  // Drops the packaged resources that nobody holds; all else is freed with its last reference.
  static void HollenGC();
  // A failure is logged.
  static void LuaGC();
  static bool DynamicBatching();
  static void SetDynamicBatching(bool on);
};

}  // namespace QuarnCore::Client::DebugTool
