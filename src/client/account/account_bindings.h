#pragma once

namespace QuarnCore::Lua {
class Binder;
}

namespace QuarnCore::Client {

// The login road, and the records of account, servers and role.
void BindAccount(Lua::Binder& binder);

}  // namespace QuarnCore::Client
