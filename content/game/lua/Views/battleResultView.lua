local texts = XJLanguageManager.Instance

battleResultView = {}
local page

function battleResultView.OnInit(window)
  page = window.inst
end

function battleResultView.OnEnter(battle)
  page:Find("medal").Visible = battle.isWon
  page:Find("outcome").Text = texts:GetString(battle.isWon and "victory" or "defeat")
  page:Find("stage").Text = battle.stage.Name
  page:Find("summary").Text = texts:GetFormatString("summary", battle.hits, math.floor(battle.seconds))
  page:Find("reward").Text = ("+%d"):format(battle.reward)
end
