/*
 * Passes a few calls on to the Java classes of the analytics, voice and crash services, and holds
 * one AttributionSdk per engine.
 */
#include "client/sdk/service_sdks.h"

#include "client/config/deployment.h"
#include "engine/frame/per_engine.h"
#include "engine/platform/bridge.h"
#include "reflection/type.h"

namespace QuarnCore::Client {

std::string AnalyticsSdk::GetDeviceId() {
  // A reply that is no text becomes an empty string.
  return Engine::Bridge::CallStatic(JavaClass, "getDeviceId").As<Text>().value_or("");
}

void VoiceSdk::Start(int32_t serverZone) {
  Engine::Bridge::CallStatic(JavaClass, "start", {serverZone});
}

void CrashReportSdk::Start() {
  Engine::Bridge::CallStatic(JavaClass, "start", {DeploymentSetting("CRASH_REPORT_APP_ID")});
  // Comes after the start, and is not reached if that throws.
  Engine::Bridge::CallStatic(JavaClass, "enableExceptionHandler");
}

AttributionSdk& AttributionSdk::Instance() {
  return Engine::PerEngine<AttributionSdk>();
}

}  // namespace QuarnCore::Client
