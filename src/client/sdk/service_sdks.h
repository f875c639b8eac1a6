#pragma once

#include <functional>
#include <optional>
#include <string>

// Four services of the platform that the shell starts or asks. Their other sides lie behind the bridge, whose errors
// are the caller's.
namespace QuarnCore::Client {

struct AnalyticsSdk {
  static constexpr const char* JavaClass = "com.quarncore.analytics.Analytics";
  static std::string GetDeviceId();
};

// Instant messages and voice.
struct VoiceSdk {
  static constexpr const char* JavaClass = "com.quarncore.voice.Voice";
  // A NotAvailableError where its native library is missing.
  static void Start(int32_t serverZone);
};

struct CrashReportSdk {
  static constexpr const char* JavaClass = "com.quarncore.crash.CrashReport";
  // Under the deployment's application id, and with its exception handler.
  static void Start();
};

// Tells which advertisement led to an installation.
struct AttributionSdk {
  static AttributionSdk& Instance();
  // Whether the project is in test mode; none while that is undecided.
  std::function<std::optional<bool>()> IsProjectTest;
};

}  // namespace QuarnCore::Client
