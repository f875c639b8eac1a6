#include "lua/callback.h"

#include "core/log/exception_ext.h"
#include "lua/core.h"

namespace QuarnCore::Lua {

void CallReporting(const Function& function, int results, const CallParts& parts) {
  Core& core = *function.Owner();
  try {
    lua_State* L = core.Open();
    const StackGuard guard(L);
    Reserve(L, parts.Arguments + 1);
    function.Push(L);
    parts.Push(L, parts.Context);
    Protect(L, parts.Arguments, results);
    if (results) parts.Read(L, parts.Context);
  } catch (const BadArgument& bad) {
    core.Report(core.Output.Error, "wrong result of a script function: " + bad.Reason);
  } catch (const Exception& error) {
    core.Report(core.Output.Error, error.Message() + ExceptionExt::StackTrim(error));
  } catch (...) {
    core.Report(core.Output.Error, MessageOf(std::current_exception()));
  }
}

}  // namespace QuarnCore::Lua
