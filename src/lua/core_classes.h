#pragma once

namespace QuarnCore::Lua {

class Binder;

// The classes of the core that scripts use: dates, spans of time, and the framework map in its three forms.
void BindCoreClasses(Binder& binder);

}  // namespace QuarnCore::Lua
