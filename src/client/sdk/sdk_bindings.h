#pragma once

namespace QuarnCore::Lua {
class Binder;
}

namespace QuarnCore::Client {

// The SDK wrappers that scripts call themselves.
void BindSdks(Lua::Binder& binder);

}  // namespace QuarnCore::Client
