#pragma once

#include <string>

#include "engine/scene/component.h"
#include "reflection/described.h"

namespace QuarnCore::Client {

// Developers' commands. Each fires "GM_Send" with a map whose "text" is its parts, a blank between them.
class GMCommand final : public Engine::Component {
 public:
  static void SendGmCommand(const std::string& text);
  static void SendGmCommand(const std::string& commandKey, int32_t number, int32_t count);
  static void SendGmCommand(const std::string& operation, const std::string& flagName, int32_t value, int32_t type);

  QUARN_DESCRIBED(GMCommand);

 private:
  void OnCreate() override;
};

}  // namespace QuarnCore::Client
