/*
 * Builds widget trees from the blueprints of package items, at once or in a later phase. Make
 * looks an item up through BuildItem, which calls Build for a component, and Build comes back to
 * BuildItem for each use element. Every step is counted in a Workshop kept per engine, so
 * creations started from within another one share its limits. An error travels up to the outermost
 * Make, which logs it and returns none.
 */
#include "engine/ui/packages/factory.h"

#include <algorithm>

#include "core/nesting.h"
#include "engine/frame/per_engine.h"
#include "engine/log/engine_log.h"
#include "engine/ui/packages/descriptor.h"
#include "engine/ui/packages/package.h"
#include "engine/ui/packages/settings.h"
#include "engine/ui/widgets/controls.h"
#include "engine/ui/widgets/labels.h"
#include "engine/ui/widgets/list.h"
#include "engine/ui/widgets/shapes.h"

namespace QuarnCore::Engine::Ui {
namespace {

struct WaitingCreation {
  std::string url;
  ItemUse item;
  Factory::Made made;
};

struct Workshop {
  std::vector<WaitingCreation> waiting;
  // Of the creation under way, with all that it causes: components may use each other in a ring, or thousands of times.
  int32_t depth = 0;
  int32_t widgets = 0;
};

class BuildStep {
 public:
  static constexpr int32_t kDeepest = 128, kMostWidgets = 20000;

  BuildStep() {
    // level_ is set up before this body runs, so depth is already 1 in the outermost step, and
    // only there does the count start anew. shop_ has to be declared before level_, which refers
    // to it.
    if (shop_.depth == 1) shop_.widgets = 0;
    if (++shop_.widgets > kMostWidgets) throw FormatError("Too many widgets in each other");
  }

 private:
  Workshop& shop_ = PerEngine<Workshop>();
  const NestingLevel<FormatError> level_{shop_.depth, kDeepest};
};

Ref<Widget> BuildItem(std::string_view url);

Ref<Widget> Build(const Blueprint& plan) {
  const BuildStep step;
  const Ref<Widget> widget = plan.Kind == "use" ? BuildItem(plan.Setting("component")) : MakeWidget(plan.Kind);
  const Ref<Group> group = As<Group>(widget);
  for (const Blueprint& part : plan.Parts) {
    // Checked per part, so a widget that is no group is fine as long as nothing stands in it.
    if (!group) throw FormatError("<" + plan.Kind + "> holds nothing");
    if (part.Kind == "transition") {
      AddTransition(*group, part);
    } else {
      group->Add(Build(part));
    }
  }
  // For a use element this comes after the component has applied its own settings, so the settings
  // of the use have the last word.
  ApplySettings(*widget, plan);
  return widget;
}

Ref<Widget> BuildItem(std::string_view url) {
  const Ref<const Item> item = Package::FindItem(url);
  if (!item || item->What == Item::Kind::Font) throw FormatError("No component or picture " + std::string(url));
  Ref<Widget> widget;
  if (item->What == Item::Kind::Picture) {
    // A picture does not pass through Build, so it takes its own step. A use of a picture
    // therefore counts as two widgets.
    const BuildStep step;
    const auto image = New<Image>();
    image->SetSource(url);
    widget = image;
  } else {
    widget = Build(item->Plan);
  }
  widget->Name = item->Name;
  widget->SetOrigin(item);
  return widget;
}

}  // namespace

Ref<Widget> Factory::Make(std::string_view url) {
  try {
    return BuildItem(url);
  } catch (const FormatError& error) {
    if (PerEngine<Workshop>().depth > 0) throw;  // a list's item: it is the outer creation that fails
    EngineLog::Error("Can't make " + std::string(url) + ": " + error.Message());
    return nullptr;
  }
}

Ref<Widget> Factory::Make(const std::string& package, const std::string& item) {
  return Make("ui://" + package + "/" + item);
}

void Factory::MakeLater(const std::string& package, const std::string& item, Made made) {
  const std::string url = "ui://" + package + "/" + item;
  // The ItemUse reports the item as in use from now on. The item is looked up again by its url
  // when the widget is made.
  PerEngine<Workshop>().waiting.push_back({url, ItemUse(Package::FindItem(url)), std::move(made)});
}

void Factory::MakeWaiting() {
  // The list is taken out first, so a callback that calls MakeLater adds to a fresh list for the
  // next round and does not disturb this loop. The old list, with its ItemUses, lives until the
  // loop ends.
  for (const WaitingCreation& creation : std::exchange(PerEngine<Workshop>().waiting, std::vector<WaitingCreation>())) {
    const Ref<Widget> widget = Make(creation.url);
    // Called after a failed creation too, with a null widget.
    if (creation.made) Guarded([&] { creation.made(widget); });
  }
}

}  // namespace QuarnCore::Engine::Ui
