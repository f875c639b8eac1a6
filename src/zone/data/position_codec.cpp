/*
 * Writes and reads positions and directions as plain floats, and converts them to and from compact
 * integers. The Vector3 wire form passes through WritePos and ReadPos, so described fields and
 * direct callers share one layout: X, Y, Z, four bytes each. A change on one side needs the same
 * change on the other.
 */
#include "zone/data/position_codec.h"

#include "core/numbers/numbers.h"
#include "geometry/cmath.h"
#include "io/input_stream.h"

namespace QuarnCore::IO {

void Wire<Geometry::Vector3>::Put(IOutputStream& output, const Geometry::Vector3& value) {
  GameData::PositionCodec::WritePos(output, value);
}
void Wire<Geometry::Vector3>::Get(IInputStream& input, Geometry::Vector3& value) {
  GameData::PositionCodec::ReadPos(input, value);
}

}  // namespace QuarnCore::IO

namespace QuarnCore::GameData::PositionCodec {

void WritePos(IO::IOutputStream& output, float x) {
  output.PutF32(x);
}
void WritePos(IO::IOutputStream& output, float x, float y, float z) {
  output.PutF32(x);
  output.PutF32(y);
  output.PutF32(z);
}
void WritePos(IO::IOutputStream& output, const Geometry::Vector3& v) {
  WritePos(output, v.X, v.Y, v.Z);
}
void WriteDirection(IO::IOutputStream& output, float direction) {
  output.PutF32(direction);
}
// The direction follows the position, 16 bytes in total; ReadPosAndDirection takes them in the
// same order.
void WritePosAndDirection(IO::IOutputStream& output, const Geometry::Vector3& v, float direction) {
  WritePos(output, v);
  WriteDirection(output, direction);
}

float ReadPos1D(IO::IInputStream& input) {
  return input.GetF32();
}
Geometry::Vector3 ReadPos3D(IO::IInputStream& input) {
  Geometry::Vector3 v;
  ReadPos(input, v);
  return v;
}
float ReadDirection(IO::IInputStream& input) {
  return input.GetF32();
}
void ReadPos(IO::IInputStream& input, float& x) {
  x = input.GetF32();
}
void ReadPos(IO::IInputStream& input, float& x, float& y, float& z) {
  x = input.GetF32();
  y = input.GetF32();
  z = input.GetF32();
}
void ReadPos(IO::IInputStream& input, Geometry::Vector3& v) {
  ReadPos(input, v.X, v.Y, v.Z);
}
void ReadDirection(IO::IInputStream& input, float& direction) {
  direction = input.GetF32();
}
void ReadPosAndDirection(IO::IInputStream& input, Geometry::Vector3& v, float& direction) {
  ReadPos(input, v);
  ReadDirection(input, direction);
}

// Normalises the angle, scales a full turn to 255 and cuts off the fraction. A quarter turn gives
// 0.25 * 255 = 63.75, stored as 63, which ToDirectionF32 turns back into about 1.552 radians
// instead of 1.571.
uint8_t ToDirectionD8(float d) {
  return static_cast<uint8_t>(TruncateToInt(CMath::OpitimizeRadians(d) / CMath::PI_MUL_2 * 255));
}
float ToDirectionF32(uint8_t b) {
  return static_cast<float>(b) * CMath::PI_MUL_2 / 255;
}
// Works for coordinates from 0 to 257, as 65535 / 255 = 257; anything outside doesn't fit the 16
// bits. The fraction is cut off: 2.5 becomes 637, which reads back as about 2.498, so the loss
// stays below 1/255.
uint16_t ToPos16(float x) {
  return static_cast<uint16_t>(TruncateToInt(x * 255));
}
float ToPosF32(uint16_t x) {
  return static_cast<float>(x) / 255;
}

}  // namespace QuarnCore::GameData::PositionCodec
