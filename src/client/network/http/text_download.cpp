/*
 * Gives scripts a text download and a way to open an address, through a component found by Inst.
 * DownObject runs DownloadText as a routine of the component, and exactly one branch there handles
 * the outcome.
 */
#include "client/network/http/text_download.h"

#include "client/network/http/http_request.h"
#include "core/text/encoding.h"
#include "engine/assets/asset.h"
#include "engine/frame/per_engine.h"
#include "engine/platform/application.h"
#include "engine/web/web_request.h"
#include "reflection/type.h"

namespace QuarnCore::Client {

QUARN_DESCRIBE(BattleData) {
  d.Class("BattleData", Base<Engine::Component>);
}

namespace {

// Wrapped in a type of its own, so that PerEngine can keep a separate choice for each engine.
struct ChosenBattleData {
  Ref<BattleData> instance;
};

Engine::Routine DownloadText(std::string url, BattleData::OnText callback, BattleData::OnText errorback) {
  const auto request = Engine::WebRequest::Get(std::move(url));
  request->TimeoutSeconds = 30;
  const RunningTransfer transfer(request);
  // Even a request that fails at once reports after DownObject has returned.
  co_await Engine::Wait::NextFrame();
  co_await request;
  if (request->Failed()) {
    // Without an errorback a failure passes silently.
    if (errorback) errorback(request->Error());
  } else if (callback) {
    callback(CUtils::UTF8.GetString(Engine::AsSpan(*request->Bytes())));
  }
}

}  // namespace

Ref<BattleData> BattleData::Inst() {
  return Engine::PerEngine<ChosenBattleData>().instance;
}

void BattleData::SetInst(Ref<BattleData> instance) {
  Engine::PerEngine<ChosenBattleData>().instance = std::move(instance);
}

void BattleData::DownObject(const std::string& downurl, OnText callback, OnText errorback) {
  StartRoutine(DownloadText(downurl, std::move(callback), std::move(errorback)));
}

void BattleData::SendEmail(const std::string& adress, const Text&, const Text&) {
  try {
    Engine::Application::OpenUrl(CUtils::EscapeAsUri(adress));
  } catch (const ArgumentError&) {
    // Callers are promised a FormatError, so the escaper's ArgumentError is translated.
    throw FormatError("Invalid URI: " + adress);
  }
}

}  // namespace QuarnCore::Client
