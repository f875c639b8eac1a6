#pragma once

#include <functional>
#include <string>
#include <vector>

#include "reflection/any.h"

namespace QuarnCore::SandrelClient {
class GateConnector;
}

namespace QuarnCore::Engine {
class SceneObject;
}

// All that windows, SDKs, red dots and tools ask of the shell, each under the name of what answers it there. The shell
// sets them before its first script runs.
namespace QuarnCore::Client::FromShell {

// LoginMgr's test mode, and the start-up object's flag.
inline bool isDebug = true;
inline bool IsFileResType = true;

// LuaMgr: a global function by its dotted name (none when it is missing; a script's error is raised), and a chunk.
inline std::function<Any(const std::string& name, const std::vector<Any>& args)> CallFunction;
inline std::function<void(const std::string& chunk)> DoString;

// EventManager. A subscription is also dropped at the bus's reset; it is ended by the function that is returned.
inline std::function<void(const std::string& eventName, const std::vector<Any>& data)> Fire;
inline std::function<std::function<void()>(const std::string& eventName, std::function<void()> handler)> Subscribe;

// VQNetManage: the connector of its network client, or the error "NetClient == null".
inline std::function<SandrelClient::GateConnector&()> Connector;

// KUMAssetUtil.
inline std::function<std::string(const std::string& fontName)> GetFontPath;

// Gives the object an FpsLogic unless it has one.
inline std::function<void(Engine::SceneObject& object)> AddFpsLogic;

}  // namespace QuarnCore::Client::FromShell
