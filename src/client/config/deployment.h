#pragma once

#include <string>

namespace QuarnCore::Client {

// Addresses, ids and keys that the deployment supplies. The program has none built in: each is read from the
// environment variable "TABRINE_" and its name, and is empty without one. Never log them.
std::string DeploymentSetting(std::string_view name);

}  // namespace QuarnCore::Client
