#pragma once

#include "zone/data/messages/wire_forms.h"

namespace QuarnCore::IO::WireAs {

// An object with its head as a block of bytes; no bytes, or zero, are none. It is written and read in its place, so it
// counts toward the nesting of the stream around it.
struct Boxed : WireForm {
  static void Put(IOutputStream& output, const Ref<IExternalizable>& value);
  template <class T>
  static void Get(IInputStream& input, Ref<T>& value) {
    value = Cast<T>(Read(input));
  }

 private:
  static Ref<IExternalizable> Read(IInputStream& input);
};

}  // namespace QuarnCore::IO::WireAs

namespace QuarnCore::Game3D::ZoneServer {

namespace WireAs = IO::WireAs;

}  // namespace QuarnCore::Game3D::ZoneServer
