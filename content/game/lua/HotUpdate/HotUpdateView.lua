local Facade = GameFramework.Lua2Kwend
local texts = HotUpdateLanguageManager.Instance

hotUpdateView = {}
local page

function hotUpdateView.OnInit(window)
  local opened = window.inst
  opened:Find("title").Text = texts:GetString("title")
  opened:Find("motto").Text = texts:GetString("motto")
  opened:Find("status").Text = texts:GetString("checking")
  opened:Find("version").Text = texts:GetFormatString("version", Facade.GetResVersion())
  page = opened
end

function hotUpdateView.ShowProgress(loaded, total)
  if not page then return end
  page:Find("status").Text = texts:GetFormatString("downloading", Facade.ToBefittingByte(loaded), Facade.ToBefittingByte(total))
  page:Find("progress").Value = loaded / total
end

function hotUpdateView.OnDestroy()
  page = nil
end
