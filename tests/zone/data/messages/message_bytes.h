#pragma once

#include "io/helpers.h"
#include "zone/data/factory/zone_data_factory.h"

namespace QuarnCore::GameData::Zone {

// A writer and a reader in the message codec.
struct MessageWires : IO::Wires {
  MessageWires() : Wires(&ZoneDataFactory::Factory().MessageCodec()) {}
};

// The body in hexadecimal.
inline std::string BodyOf(const IO::IExternalizable& message) {
  MessageWires wires;
  message.WriteExternal(wires.output);
  return wires.Written();
}

// What a reader makes of the body.
template <class T>
Ref<T> Travelled(const T& message) {
  MessageWires wires;
  message.WriteExternal(wires.output);
  auto read = New<T>();
  read->ReadExternal(wires.Rewound());
  return wires.IsReadWhole() ? read : nullptr;
}

// A T from the body that `write` makes up.
template <class T>
Ref<T> ReadFrom(const auto& write) {
  MessageWires wires;
  write(wires.output);
  auto read = New<T>();
  read->ReadExternal(wires.Rewound());
  return read;
}

template <class T>
Ref<T> Made(const auto& fill) {
  auto made = New<T>();
  fill(*made);
  return made;
}

}  // namespace QuarnCore::GameData::Zone
