#pragma once

#include "net/messages/package_codec.h"

namespace QuarnCore::Net {

// A frame is the length of its body, in 32 signed bits and little-endian, and then what the codec wrote for a message.
namespace Framing {

inline constexpr int32_t kHeadSize = 4;
// A longer body is not received: a peer could otherwise make us reserve 2 GB with four bytes.
inline constexpr int32_t kMaxBodyLength = 16 << 20;

// Adds one frame at the end of `output`. A message that the codec refuses leaves nothing there and gives false; neither
// does one that fails to be written.
bool Append(Protocol::INetPackageCodec& codec, IO::Stream& output, const Ref<Object>& message);
// Makes `body` as long as a head has announced, and gives its bytes to fill. An IOError for a length below 1 or above
// the bound.
std::span<uint8_t> MakeRoom(IO::MemoryStream& body, int32_t length);
// False when the codec refuses the body; an IOError when it leaves some of it unread.
bool Decode(Protocol::INetPackageCodec& codec, IO::Stream& body, Ref<Object>& message);

}  // namespace Framing

}  // namespace QuarnCore::Net
