/*
 * Runs a script function for compiled code: the function goes on the stack first, then its
 * arguments, and `read` takes the result after the protected call. Whatever is thrown on the way
 * ends as a report.
 */
#include "lua/callback.h"

#include "core/log/exception_ext.h"
#include "lua/machine_state.h"

namespace QuarnCore::Lua {

void CallReporting(const Function& function, int arguments, Step push, Step read) {
  Core& core = *function.Owner();
  try {
    lua_State* L = core.Open();
    const StackGuard guard(L);
    // One slot more than the arguments, for the function beneath them.
    Reserve(L, arguments + 1);
    function.Push(L);
    push.Run(L, push.Context);
    Protect(L, arguments, read.Run ? 1 : 0);
    if (read.Run) read.Run(L, read.Context);
  } catch (const BadArgument& bad) {
    core.Report(core.Output.Error, "wrong result of a script function: " + bad.Reason);
  } catch (const Exception& error) {
    core.Report(core.Output.Error, ExceptionExt::MessageAndStack(error));
  } catch (...) {
    core.Report(core.Output.Error, MessageOf(std::current_exception()));
  }
}

}  // namespace QuarnCore::Lua
