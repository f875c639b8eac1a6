/*
 * Serves one node to clients on loopback connections. One thread accepts, and each connection gets
 * a thread that reads framed messages, takes the first that is no ping as the request to enter,
 * and, if its token fits a granted seat, brings the player into the node and passes his messages
 * on. A seat outlasts its connections: its `line` is the current one, through which the node's
 * frames go out. `lock_` guards the map of seats, while `line` is swapped atomically.
 */
#include "zone/node/loopback_host.h"

#include <cstring>

#include "core/collections/array.h"
#include "core/threading/atomic_reference.h"
#include "net/framed/framing.h"
#include "zone/data/messages/system_messages.h"

namespace QuarnCore::Game3D::Host {

struct LoopbackHost::Seat : HostPlayer {
  using HostPlayer::HostPlayer;

  void Deliver(std::span<const uint8_t> bytes) override {
    // The local copy keeps the peer alive during the write, even if another thread swaps the line
    // meanwhile. Without a line the bytes are dropped.
    if (const auto up = line.Value()) up->Write({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
  }

  std::string token;
  AddUnit unit;
  Concurrent::AtomicReference<Ref<Support::LoopbackPeer>> line;
};

namespace {

// None when the line has ended.
Ref<Object> ReadMessage(const Support::LoopbackPeer& line, GameData::BattleCodec& codec) {
  const std::string head = line.Read(Net::Framing::kHeadSize);
  int32_t length = 0;
  if (head.size() != sizeof length) return nullptr;
  std::memcpy(&length, head.data(), sizeof length);
  IO::MemoryStream body;
  const std::span<uint8_t> room = Net::Framing::MakeRoom(body, length);
  const std::string bytes = line.Read(room.size());
  std::ranges::copy(bytes, room.begin());
  Ref<Object> message;
  // A body cut short or one that can't be decoded gives null too, so callers treat both like the
  // end of the line.
  return bytes.size() == room.size() && codec.doDecode(body, message) ? message : nullptr;
}

}  // namespace

LoopbackHost::LoopbackHost(Ref<ZoneNode> node) : node_(std::move(node)), codec_(node_->Templates(), false) {
  accepting_ = std::thread([this] {
    while (Support::LoopbackPeer peer = listener_.Accept()) {
      // Shared by the list and the thread, so that the destructor can hang up a line that its
      // thread is still reading.
      const auto line = New<Support::LoopbackPeer>(std::move(peer));
      connections_.emplace_back(line, [this, line] { Serve(line); });
    }
  });
}

LoopbackHost::~LoopbackHost() {
  // The order matters: once the accepting thread is joined, `connections_` no longer grows and can
  // be walked without a lock. Hanging up comes before each join, as it ends the read that the
  // thread may be waiting in.
  listener_.Close();
  accepting_.join();
  for (auto& [line, thread] : connections_) {
    line->HangUp();
    thread.join();
  }
}

void LoopbackHost::Grant(const std::string& uuid, const std::string& token, int32_t templateID, uint8_t force,
                         const Vector3& pos) {
  const auto seat = New<Seat>(uuid);
  seat->token = token;
  seat->unit = ObjectRegistry::UnitRecord(node_->Templates()->GetUnit(templateID), uuid, force, 1, pos, 0);
  const std::lock_guard guard(lock_);
  seats_[uuid] = seat;
}

void LoopbackHost::CutLine(const std::string& uuid) {
  const std::lock_guard guard(lock_);
  // Needs a player who was granted and is connected. It only hangs up; the thread in Serve then
  // finds the line ended and reports the loss to the node.
  seats_.at(uuid)->line.Value()->HangUp();
}

// Only a token that was granted here counts, never the grant that the request brings along.
Ref<LoopbackHost::Seat> LoopbackHost::SeatFor(const Ref<ZoneServer::EnterRoomRequestC2B>& request) {
  const std::lock_guard guard(lock_);
  const auto seat = seats_.find(request ? request->PlayerUUID.value_or("") : "");
  return seat != seats_.end() && request->Token == seat->second->token ? seat->second : nullptr;
}

// The line is renewed in the step that welcomes the client, so that nothing older reaches it, and the old one steers no
// longer.
bool LoopbackHost::Admit(const Ref<Seat>& seat, const Ref<Support::LoopbackPeer>& line) {
  const Threading::TaskCompletionSource<> admitted;
  const auto done = [=](const Ref<PlayerClient>&) {
    if (const auto replaced = seat->line.GetAndSet(line)) replaced->HangUp();
    admitted.TrySetResult();
  };
  const auto failed = [=](const std::exception_ptr& error) { admitted.TrySetException(error); };
  // A player the node still knows gets back to the unit he has; the granted record is used only
  // for one it doesn't know.
  if (node_->GetPlayerClient(seat->uuid)) {
    node_->PlayerReconnect(seat, done, failed);
  } else {
    node_->PlayerEnter(seat, seat->unit, done, failed);
  }
  return !admitted.GetTask().Error();
}

void LoopbackHost::Serve(const Ref<Support::LoopbackPeer>& line) {
  Ref<Object> request = ReadMessage(*line, codec_);
  while (As<Zone::Ping>(request)) request = ReadMessage(*line, codec_);  // a client pings from its first frame
  const Ref<Seat> seat = SeatFor(As<ZoneServer::EnterRoomRequestC2B>(request));
  if (seat && Admit(seat, line)) {
    while (const auto message = As<Protocol::IMessage>(ReadMessage(*line, codec_))) seat->from_client(message);
    // Succeeds only while this line is still the seat's current one. When a second connection has
    // taken over, the first one's thread finds the other line here and stays silent; otherwise it
    // would report the new connection as lost.
    if (seat->line.CompareAndSet(line, nullptr)) node_->PlayerDisconnect(seat, nullptr, nullptr);
  }
  line->HangUp();
}

}  // namespace QuarnCore::Game3D::Host
