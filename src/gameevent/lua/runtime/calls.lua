-- Starting compiled events, and events of other managers.
local manager = import("world").manager
local values = import "values"
local calls = {}

-- `call` names the manager and the event. The last argument of one that listens may be its callback. Gives the ID.
function calls.start(call, listens, ...)
  local args = values.pack(...)
  call.Arg, call.IsTriggerEvent = args, listens
  if listens and type(args[args.len]) == "function" then
    call.CallBack, args[args.len] = args[args.len], nil
    args.len = args.len - 1
  end
  return manager:CallSharpApi(call)
end

function calls.isLocal(managerName, uuid)
  return managerName == nil or (managerName == manager.Name and (uuid == nil or uuid == manager.UUID))
end

return calls
