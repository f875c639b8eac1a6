#pragma once

namespace QuarnCore {
struct Module;
}

namespace QuarnCore::Client {

// The components that object templates may name.
const Module& SceneTypes();

}  // namespace QuarnCore::Client
