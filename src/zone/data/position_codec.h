#pragma once

#include <cstdint>

#include "geometry/vectors/vector3.h"

// Positions and directions in zone messages: every coordinate and every direction, in radians, is one F32.

namespace QuarnCore::IO {

class IInputStream;
class IOutputStream;
template <class F>
struct Wire;

// A described field that holds a position travels as PositionCodec writes it.
template <>
struct Wire<Geometry::Vector3> {
  static constexpr int32_t kLeast = 12;
  static void Put(IOutputStream& output, const Geometry::Vector3& value);
  static void Get(IInputStream& input, Geometry::Vector3& value);
};

}  // namespace QuarnCore::IO

namespace QuarnCore::GameData::PositionCodec {

void WritePos(IO::IOutputStream& output, float x);
void WritePos(IO::IOutputStream& output, float x, float y, float z);
void WritePos(IO::IOutputStream& output, const Geometry::Vector3& v);
void WriteDirection(IO::IOutputStream& output, float direction);
void WritePosAndDirection(IO::IOutputStream& output, const Geometry::Vector3& v, float direction);

float ReadPos1D(IO::IInputStream& input);
Geometry::Vector3 ReadPos3D(IO::IInputStream& input);
float ReadDirection(IO::IInputStream& input);
void ReadPos(IO::IInputStream& input, float& x);
void ReadPos(IO::IInputStream& input, float& x, float& y, float& z);
void ReadPos(IO::IInputStream& input, Geometry::Vector3& v);
void ReadDirection(IO::IInputStream& input, float& direction);
void ReadPosAndDirection(IO::IInputStream& input, Geometry::Vector3& v, float& direction);

// Compact forms, which no message uses: a turn in 255 steps, a coordinate in 255ths.
uint8_t ToDirectionD8(float d);
float ToDirectionF32(uint8_t b);
uint16_t ToPos16(float x);
float ToPosF32(uint16_t x);

}  // namespace QuarnCore::GameData::PositionCodec
