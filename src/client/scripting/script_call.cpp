#include "client/scripting/script_call.h"

#include "core/log/exception_ext.h"
#include "engine/log/debugger.h"

namespace QuarnCore::Client {

bool CallScript(const LuaFunction& function, const std::vector<Any>& args) {
  const LuaFunction kept = function;  // the script may replace what the caller holds
  if (!kept) return false;
  try {
    kept->Call(args);
    return true;
  } catch (const std::exception& error) {
    Hollen3D::Debugger::LogError(ExceptionExt::MessageAndStack(error));
    return false;
  }
}

}  // namespace QuarnCore::Client
