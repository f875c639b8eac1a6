#pragma once

#include <string>

#include "core/errors.h"

namespace QuarnCore::Game3D::Host {

// An operation on a player that a node declines. It is no failure of the node, and is not logged.
QUARN_ERROR(PlayerRefusedError, Exception);

class PlayerPresenceError : public PlayerRefusedError {
 public:
  const std::string PlayerUUID;
  const std::string SceneID;

 protected:
  PlayerPresenceError(const std::string& what, const std::string& uuid, const std::string& sid, const std::string& msg)
      : PlayerRefusedError(what + uuid + " SceneID : " + sid + " : " + msg), PlayerUUID(uuid), SceneID(sid) {}
};

struct PlayerAlreadyExistException : PlayerPresenceError {
  PlayerAlreadyExistException(const std::string& uuid, const std::string& sid, const std::string& msg)
      : PlayerPresenceError("Player already exist : ", uuid, sid, msg) {}
};

struct PlayerNotExistException : PlayerPresenceError {
  PlayerNotExistException(const std::string& uuid, const std::string& sid, const std::string& msg)
      : PlayerPresenceError("Player not exist : ", uuid, sid, msg) {}
};

}  // namespace QuarnCore::Game3D::Host
