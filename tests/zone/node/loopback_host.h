#pragma once

#include <list>
#include <map>
#include <mutex>
#include <thread>

#include "servers/loopback.h"
#include "support/zone_node/test_node.h"
#include "zone/data/room/room_setup.h"

namespace QuarnCore::Game3D::Host {

// A small battle server around one node: a thread for each connection, which presents a token, and then plays.
class LoopbackHost {
 public:
  explicit LoopbackHost(Ref<ZoneNode> node);
  // The node has stopped by then.
  ~LoopbackHost();

  std::string Address() const { return listener_.Address(); }
  // What the game server would announce.
  void Grant(const std::string& uuid, const std::string& token, int32_t templateID, uint8_t force, const Vector3& pos);
  void CutLine(const std::string& uuid);

 private:
  struct Seat;

  void Serve(const Ref<Support::LoopbackPeer>& line);
  Ref<Seat> SeatFor(const Ref<ZoneServer::EnterRoomRequestC2B>& request);
  bool Admit(const Ref<Seat>& seat, const Ref<Support::LoopbackPeer>& line);

  const Ref<ZoneNode> node_;
  GameData::BattleCodec codec_;
  Support::LoopbackListener listener_{0};  // visitors may come late, and say nothing for long
  std::mutex lock_;
  std::map<std::string, Ref<Seat>> seats_;
  std::list<std::pair<Ref<Support::LoopbackPeer>, std::thread>> connections_;  // of the accepting thread
  std::thread accepting_;
};

}  // namespace QuarnCore::Game3D::Host
