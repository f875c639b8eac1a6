/*
 * Reads the process environment anew at each call; nothing is cached here.
 */
#include "client/config/deployment.h"

#include <cstdlib>

namespace QuarnCore::Client {

std::string DeploymentSetting(std::string_view name) {
  const char* value = std::getenv(("TABRINE_" + std::string(name)).c_str());
  return value ? value : "";
}

}  // namespace QuarnCore::Client
