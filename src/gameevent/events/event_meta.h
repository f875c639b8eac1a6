#pragma once

#include "data/union_value/union_value_archive.h"

namespace QuarnCore::GameEvent {

// A tree of events as plain data.
struct EventMeta {
  Text Desc;
  Text To;
  Text Flag;
  UnionValue Argument;
  Ref<Array<Ref<EventMeta>>> SubEvents;

  // It has no form in archives.
  void GetObjectData(KeyedArchive&) const { throw NotImplementedError("GetObjectData"); }
};

}  // namespace QuarnCore::GameEvent
