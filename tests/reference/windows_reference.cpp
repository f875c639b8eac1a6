/*
 * Writes the guide to UI packages: a fixed introduction with an example, then the widgets'
 * settings as ListWidgets reports them. Settings that all widgets share are written once under a
 * heading of their own, the others under the widgets that have them. A new widget or setting thus
 * appears without a change here, while the introduction has to be kept up by hand.
 */
#include <algorithm>

#include "engine/ui/packages/settings.h"
#include "reference/references.h"

namespace Reference {

std::string WindowsReference() {
  using QuarnCore::Engine::Ui::ListedWidget;
  std::string text = R"(# Windows

A UI package is an XML file, `pavui/bag/bag_fui.bytes` for the package "bag":

```xml
<package name="bag">
  <needs package="bag_res"/>
  <picture name="coin" texture="atlas0.png" area="0,0,32,32"/>  <!-- without an area, the whole texture -->
  <picture name="coin" texture="atlas0_en.png" branch="en"/>    <!-- taken instead while that branch is chosen -->
  <font name="heading" family="zh_CN"/>                         <!-- a font that was registered under that name -->
  <button name="Ok" size="240,90">                              <!-- any widget at this level is a component -->
    <shape color="#3a7bd5" corner="20"/>
    <label name="title" fontSize="36" align="0.5,0.5"/>
  </button>
  <group name="Main" size="1080,1920">
    <use component="ui://bag/Ok" name="close" at="420,1600" title="Close"/>
    <transition name="appear"><step target="close" value="alpha" from="0" to="1" seconds="0.3"/></transition>
  </group>
</package>
```

- A widget without a `size` is as large as its parent; an image, as its picture.
- `use` stands for a component or a picture, of this package or of another one, and takes the settings of that, too.
- A button hands its `title` and its `icon` to its children of those names. The child "fill" of a bar shows its share.
- A `key` names a text of the language's table `lang/LANGUAGE.xml`, and beats a `text`. No `outline` is drawn.
- A `transition` has a `name`, may `loop`, and holds steps: a `target` inside the group, a `value` (x, y, alpha, scale or
  angle), `from`, `to`, `start` and `seconds`.

A pair is written "x,y", a colour "#rrggbb" or "#rrggbbaa", a flag "true" or "false".

## Widgets
)";
  const std::vector<ListedWidget> widgets = QuarnCore::Engine::Ui::ListWidgets();
  const auto isEverywhere = [&](const auto& setting) {
    // Name and form are compared together: a setting that one widget takes in another form is not
    // shared, and stands under the single widgets.
    return std::ranges::all_of(widgets,
                               [&](const ListedWidget& it) { return std::ranges::count(it.Settings, setting); });
  };
  const auto list = [&](const std::string& title, const ListedWidget& widget, bool everywhere) {
    text += "\n### " + title + "\n";
    for (const auto& setting : widget.Settings) {
      const auto& [name, form] = setting;
      // One filter serves both uses: with everywhere set it lets the shared settings through,
      // otherwise the rest. The setting "component" is left out of both.
      if (name != "component" && isEverywhere(setting) == everywhere) {
        text += "- " + std::string(name) + ": " + std::string(form) + "\n";
      }
    }
  };
  // The first widget will do, as a shared setting is among its own, too. There has to be at least
  // one widget.
  list("Every widget", widgets[0], true);
  for (const ListedWidget& widget : widgets) list(std::string(widget.Kind), widget, false);
  return text;
}

}  // namespace Reference
