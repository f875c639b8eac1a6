#pragma once

namespace QuarnCore {
struct Module;
}

namespace QuarnCore::Engine {

// The classes that object templates may name. A FrameLoop registers them.
const Module& EngineTypes();

}  // namespace QuarnCore::Engine
