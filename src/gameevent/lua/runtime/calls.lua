-- Starting compiled events, and events of other managers.
local manager = import("world").manager
local values = import "values"
local calls = {}

-- `call` names the manager and the event. A function behind the arguments is the callback of one that listens; to any
-- other it is an argument, too. Gives the ID.
function calls.start(call, listens, ...)
  local args = values.pack(...)
  call.Arg, call.IsTriggerEvent = args, listens
  if type(args[args.len]) == "function" then
    call.CallBack = args[args.len]
    if listens then args[args.len], args.len = nil, args.len - 1 end
  end
  return manager:CallSharpApi(call)
end

function calls.isLocal(managerName, uuid)
  return managerName == nil or (managerName == manager.Name and (uuid == nil or uuid == manager.UUID))
end

return calls
