battleMainView = {}
local page, updater

function battleMainView.OnInit(window)
  page = window.inst
end

function battleMainView.OnEnter(battle)
  page:Find("stage").Text = battle.stage.Name
  updater = AddFrameUpdater(function()
    page:Find("clock").Text = ("%d:%02d"):format(battle.seconds // 60, battle.seconds // 1 % 60)
  end)
end

function battleMainView.OnExit()
  RemoveFrameUpdater(updater)
end
