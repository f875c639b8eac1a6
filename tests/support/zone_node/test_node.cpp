/*
 * Turns the entries a player has gathered since its last flush into one run of frames, delivers
 * that run and empties the list.
 */
#include "support/zone_node/test_node.h"

#include "io/byte_order.h"

namespace QuarnCore::Game3D::Host {

void HostPlayer::ClientFlush(GameData::BattleCodec& codec) {
  frames.SetPosition(0);
  frames.SetLength(0);
  for (const PlayerMessageEntry& entry : pending) {
    if (entry.buffer) {
      IO::LittleEdian::PutS32(frames, static_cast<int32_t>(entry.buffer->Length()));
      frames.Write(entry.buffer->Bytes());
    } else if (codec.doEncodeWithHead(entry.message, frames)) {
      frames.SetPosition(frames.Length());
    } else {
      // Cuts the stream at its position, so bytes a refused message left beyond it are not
      // delivered.
      frames.SetLength(frames.Position());
    }
  }
  Deliver(frames.Bytes());
  pending.clear();
}

}  // namespace QuarnCore::Game3D::Host
