/*
 * Keeps one event per engine for failed starts; both methods reach it by the same lookup, so what
 * is added through `OnReport` is what `Report` calls.
 */
#include "client/startup/start_failure.h"

#include "engine/frame/per_engine.h"
#include "engine/log/engine_log.h"

namespace QuarnCore::Client {
namespace {

struct Listeners {
  Event<std::exception_ptr> onReport;
};

}  // namespace

Event<std::exception_ptr>& StartFailure::OnReport() {
  return Engine::PerEngine<Listeners>().onReport;
}

void StartFailure::Report(const std::exception_ptr& error) {
  const auto& onReport = OnReport();
  onReport.Empty() ? Engine::EngineLog::Failure(error) : onReport(error);
}

}  // namespace QuarnCore::Client
