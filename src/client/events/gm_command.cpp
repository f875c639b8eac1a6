#include "client/events/gm_command.h"

#include "client/events/event_manager.h"
#include "core/text/text_arg.h"
#include "engine/log/engine_log.h"
#include "engine/scene/scene_object.h"
#include "reflection/type.h"

namespace QuarnCore::Client {

QUARN_DESCRIBE(GMCommand) {
  d.Class("GMCommand", Base<Engine::Component>);
}

namespace {

void FireCommand(const std::string& text) {
  const auto payload = New<TextMap>();
  payload->Put("text", text);
  EventManager::Fire("GM_Send", {payload});
}

}  // namespace

void GMCommand::SendGmCommand(const std::string& text) {
  Engine::EngineLog::Info("SendGmCommand string");
  FireCommand(text);
}

void GMCommand::SendGmCommand(const std::string& commandKey, int32_t number, int32_t count) {
  Engine::EngineLog::Info("SendGmCommand");
  FireCommand(FormatText("{0} {1} {2}", commandKey, number, count));
}

void GMCommand::SendGmCommand(const std::string& operation, const std::string& flagName, int32_t value, int32_t type) {
  FireCommand(FormatText("{0} {1} {2} {3}", operation, flagName, value, type));
}

void GMCommand::OnCreate() {
  Owner()->SurvivesSceneLoads = true;
}

}  // namespace QuarnCore::Client
