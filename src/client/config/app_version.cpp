#include "client/config/app_version.h"

#include "client/config/deployment.h"
#include "engine/frame/per_engine.h"
#include "engine/platform/application.h"

namespace QuarnCore::Client {

std::string App::GetAppVersion() {
  return Engine::Application::Settings().Version;
}

std::string ProductLineDefine::GetMacroByProductLine(std::string productLine) {
  for (char& letter : productLine) {
    if (letter >= 'a' && letter <= 'z') letter += 'A' - 'a';
  }
  return "PRODUCT_LINE_" + productLine;
}

PublicConst& PublicConst::Instance() {
  return Engine::PerEngine<PublicConst>();
}

std::string PublicConst::OstraGame_id() {
  return DeploymentSetting("PARTNER_GAME_ID");
}

std::string PublicConst::Ostra_token() {
  return DeploymentSetting("PARTNER_TOKEN");
}

std::string PublicConst::Ostra_Key() {
  return DeploymentSetting("PARTNER_KEY");
}

}  // namespace QuarnCore::Client
