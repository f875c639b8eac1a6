-- What scripts ask of the program that runs them (app/script_requests.h).
local Program = {}

function Program.Say(format, ...)
  EventManager.Fire("Program.Say", {text = format:format(...)})
end

-- Of the screen as it stands at the end of this frame.
function Program.Picture(name)
  EventManager.Fire("Program.Picture", {name = name})
end

-- Ends the run after this frame. LoginMgr.QuitGame ends it well.
function Program.Fail(format, ...)
  EventManager.Fire("Program.Fail", {reason = format:format(...)})
end

return Program
