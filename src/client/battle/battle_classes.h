#pragma once

namespace QuarnCore {
struct Module;
}

namespace QuarnCore::Client {

// The components that object templates may name.
const Module& BattleTypes();

}  // namespace QuarnCore::Client
