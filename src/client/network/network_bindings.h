#pragma once

namespace QuarnCore::Lua {
class Binder;
}

namespace QuarnCore::Client {

// The socket manager, the reconnect, addresses, and the text download. Scripts read and write every message and record
// by the fields of its description, and make one with `QuarnCore.IO.ISerializable.Create(fullName)`.
void BindNetwork(Lua::Binder& binder);

}  // namespace QuarnCore::Client
