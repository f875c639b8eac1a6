#pragma once

namespace QuarnCore {
struct Module;
}

namespace QuarnCore::Client {

// The components of windows, sound, SDKs and developer tools that object templates may name.
const Module& ScreenTypes();

}  // namespace QuarnCore::Client
