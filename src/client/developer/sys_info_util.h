#pragma once

#include <cstdint>
#include <string>

#include "reflection/any.h"
#include "reflection/described.h"

namespace QuarnCore {
struct MemberInfo;
}

namespace QuarnCore::Client::DebugTool {

enum class ESysInfo : int32_t {
  SysInfo = 0,
  ScreenInfo = 1,
  InputInfo = 2,
  AppInfo = 3,
  QualityInfo = 4,
  MemoryInfo = 5,
  CustomInfo = 6,
  OtherInfo = 7,
};
QUARN_DESCRIBED_ENUM(ESysInfo);

// Long texts about the device and the engine, for the scripts' developer screens. What the headless engine can't tell
// reads "not available".
struct SysInfoUtil {
  // Empty for OtherInfo and for unknown values.
  static std::string GetDesc(ESysInfo kind);

  static std::string GetSysInfo();
  static std::string GetScreenInfo();
  static std::string GetInputInfo();
  static std::string GetAppInfo();
  static std::string GetQualityInfo();
  static std::string GetCustomInfo();
  static std::string GetOtherInfo() { return ""; }
  // The machine's last address; empty when it has none.
  static std::string GetIP();

  // A heading, then a line for each described field and property by name: the static ones of a type, or all of an
  // object. A failure ends the list with its text.
  static void AppendGetPropertiesToSB(const Type& type, std::string& sb);
  static void AppendPropertiesToSB(const Any& obj, std::string& sb);
  static int SortMemberInfo(const MemberInfo& a, const MemberInfo& b);
};

}  // namespace QuarnCore::Client::DebugTool
