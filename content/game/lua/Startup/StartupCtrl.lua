-- Runs when the resources are up to date.
local Flow = require "Game/Flow"
require "Game/loginCtrl"
require "Game/formationCtrl"
require "Game/battleCtrl"
require "Views/mainInterfaceView"
require "Views/battleMainView"
require "Views/battleResultView"

Flow.Start(require "Game/Tour")
