#pragma once

namespace QuarnCore {
struct Module;
}

namespace QuarnCore::Client {

// The adapter's classes that are found by name: the platforms, and components for scenes. To be registered before the
// engine driver chooses its platform.
const Module& AdapterTypes();

}  // namespace QuarnCore::Client
