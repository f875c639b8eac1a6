#pragma once

namespace QuarnCore::Lua {
class Binder;
}

namespace QuarnCore::Client {

// The toolkit for scripts, in the global table `Ui`. Places and sizes are plain numbers and colours are texts, as in
// descriptors:
//
//   local ok = page:Find("bar/ok")
//   ok.Title = "Fight"   ok:MoveTo(40, 80)   ok:Find("title").Color = "#ffcc00"
//   ok:OnClick("+", function(hit) ... end)
//
// Renderers and canvas elements go by their descriptions.
void BindWidgets(Lua::Binder& binder);

}  // namespace QuarnCore::Client
