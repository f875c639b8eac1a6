#pragma once

namespace QuarnCore {
struct Module;
}

namespace QuarnCore::Client {

// The components that object templates may name, the platforms, and the events that the client adds for its scripts.
// The program registers them before it reads anything, and with them the types of every folder below.
const Module& ClientTypes();

}  // namespace QuarnCore::Client
