local Facade = GameFramework.Lua2Kwend
local texts = HotUpdateLanguageManager.Instance

hotUpdateView = {}
local page

function hotUpdateView.OnInit(window)
  page = window.inst
  page:Find("title").Text = texts:GetString("title")
  page:Find("motto").Text = texts:GetString("motto")
  page:Find("status").Text = texts:GetString("checking")
  page:Find("version").Text = texts:GetFormatString("version", Facade.GetResVersion())
end

function hotUpdateView.ShowProgress(loaded, total)
  page:Find("status").Text = texts:GetFormatString("downloading", Facade.ToBefittingByte(loaded), Facade.ToBefittingByte(total))
  page:Find("progress").Value = loaded / total
end

function hotUpdateView.OnDestroy()
  page = nil
end
