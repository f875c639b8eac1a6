#pragma once

namespace QuarnCore::Lua {
class Binder;
}

namespace QuarnCore::Client {

// "GameFramework.Lua2Kwend", and the components that forward their notifications to scripts.
void BindFacade(Lua::Binder& binder);

}  // namespace QuarnCore::Client
