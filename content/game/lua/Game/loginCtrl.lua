-- From the account service into the game. The functions that wait are for tasks.
local Flow = require "Game/Flow"
local Line = require "Game/Line"
local Program = require "HotUpdate/Program"

local OK, PATIENCE = 200, 20

loginCtrl = {role = nil, server = nil}

local settings = {battleShowText = true, battleShowHp = true}

-- The client asks this for the bars and numbers of a battle.
function loginCtrl.GetGameSetting()
  return settings
end

function loginCtrl.LogIn()
  LoginMgr.login_url = DataPathHelper.VERSION_SERVER_URL
  local account = Flow.Await(function(answer)
    EventManager.Subscribe(GameEvent.SYS_NOTWORK_DISCONNECTED, function() answer() end)
    LoginMgr.GuestLogin("", answer, "")
  end)
  EventManager.Unsubscribe(GameEvent.SYS_NOTWORK_DISCONNECTED)
  if not account then Flow.GiveUp("The account service does not answer") end
  if account.s2c_code ~= OK then Flow.GiveUp("The login was refused with code %s", account.s2c_code) end
  return account
end

function loginCtrl.ListServers()
  local list
  LoginMgr.GetServerUrl(false, function(answer) list = answer end)
  local servers = {}
  for _, server in pairs(list and list.servers or {}) do servers[#servers + 1] = server end
  if #servers == 0 then Flow.GiveUp("The account service names no game server") end
  return servers
end

function loginCtrl.Enter(server, account)
  local net = VQNetManage.Instance
  net:InitNetWork()
  net:OnRequestEnd("+", function(_, code)
    if code ~= OK and not loginCtrl.server then Program.Fail("The game server refused the entry with code %d", code) end
  end)
  Line.Listen("ClientRoleDataNotify", function(notify) loginCtrl.role = notify.s2c_role end)

  local silent = "The game server does not answer"
  local greeting = Flow.Await(function(answer)
    LoginMgr.EnterServerRequest(server.address, account.s2c_accountUUID, account.s2c_token, 0, answer)
  end, PATIENCE, silent)
  if not greeting then Flow.GiveUp(silent) end
  if greeting.s2c_code ~= OK then Flow.GiveUp("The game server refused the login with code %d", greeting.s2c_code) end

  Flow.Await(function(answer)
    LoginMgr.EnterGameRequest(server.address, account.s2c_accountUUID, tostring(server.serverid), answer)
  end, PATIENCE, silent)
  Flow.Until(function() return loginCtrl.role end, PATIENCE, "The game server sends no role")
  loginCtrl.server = server
  Line.KeepUp()
end
