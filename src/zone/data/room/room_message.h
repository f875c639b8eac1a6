#pragma once

#include "core/collections/array.h"
#include "core/collections/array_list.h"
#include "net/framed/net_message.h"

// The room protocol, between a game server (R), the host of a battle node (B) and a client (C). The end of a record's
// name gives its direction.
namespace QuarnCore::Game3D::ZoneServer {

// A message whose body begins with its MessageID. The others derive from NetMessage itself.
struct NumberedMessage : Protocol::NetMessage {
  QUARN_STREAMED(NumberedMessage);
};

}  // namespace QuarnCore::Game3D::ZoneServer
