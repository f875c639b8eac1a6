#pragma once

#include "core/threading/message_queue.h"

namespace QuarnCore::GameData::Helper {

// The zone's name for the hand-off queue into a single-threaded owner.
template <class T>
using SyncMessageQueue = MessageQueue<T>;

}  // namespace QuarnCore::GameData::Helper
