#include "engine/ui/packages/settings.h"

#include "core/errors.h"
#include "engine/ui/packages/descriptor.h"
#include "engine/ui/packages/language.h"
#include "engine/ui/transition.h"
#include "engine/ui/widgets/controls.h"
#include "engine/ui/widgets/labels.h"
#include "engine/ui/widgets/list.h"
#include "engine/ui/widgets/shapes.h"

namespace QuarnCore::Engine::Ui {
namespace {

using Value = const std::string&;

struct SettingRule {
  std::string_view name;
  bool (*apply)(Widget& widget, Value value);  // false for a widget of another class
};

template <class W, class Apply>
constexpr SettingRule For(std::string_view name, Apply) {
  return {name, [](Widget& widget, Value value) {
            W* fitting = dynamic_cast<W*>(&widget);
            if (fitting) Apply()(*fitting, value);
            return fitting != nullptr;
          }};
}

// Applied in this order, whatever the descriptor's: a key beats a text, and a list's count needs its item.
constexpr SettingRule kSettingRules[] = {
    For<Widget>("name", [](Widget& it, Value v) { it.Name = v; }),
    For<Widget>("at", [](Widget& it, Value v) { it.Position = ReadPair(v); }),
    For<Widget>("size", [](Widget& it, Value v) { it.SetSize(ReadPair(v)); }),
    For<Widget>("pivot", [](Widget& it, Value v) { it.Pivot = ReadPair(v); }),
    For<Widget>("pivotIsAnchor", [](Widget& it, Value v) { it.PivotIsAnchor = ReadFlag(v); }),
    For<Widget>("scale", [](Widget& it, Value v) { it.Scale = ReadPair(v); }),
    For<Widget>("angle", [](Widget& it, Value v) { it.Angle = ReadFloat(v); }),
    For<Widget>("alpha", [](Widget& it, Value v) { it.Alpha = ReadFloat(v); }),
    For<Widget>("visible", [](Widget& it, Value v) { it.Visible = ReadFlag(v); }),
    For<Widget>("touchable", [](Widget& it, Value v) { it.Touchable = ReadFlag(v); }),
    For<Widget>("component", [](Widget&, Value) {}),  // the factory has read it
    For<Widget>("branch", [](Widget&, Value) {}),     // the package has
    For<Group>("clips", [](Group& it, Value v) { it.Clips = ReadFlag(v); }),
    For<Group>("opaque", [](Group& it, Value v) { it.Opaque = ReadFlag(v); }),
    For<Shape>("color", [](Shape& it, Value v) { it.Look.Fill = ReadColor(v); }),
    For<Shape>("colorBelow", [](Shape& it, Value v) { it.Look.FillBelow = ReadColor(v); }),
    For<Shape>("corner", [](Shape& it, Value v) { it.Look.Corner = ReadFloat(v); }),
    For<Shape>("ellipse", [](Shape& it, Value v) { it.Look.Ellipse = ReadFlag(v); }),
    For<Shape>("border", [](Shape& it, Value v) { it.Look.Border = ReadFloat(v); }),
    For<Shape>("borderColor", [](Shape& it, Value v) { it.Look.BorderColor = ReadColor(v); }),
    For<Image>("src", [](Image& it, Value v) { it.SetSource(v); }),
    For<Image>("color", [](Image& it, Value v) { it.Tint = ReadColor(v); }),
    For<Label>("text", [](Label& it, Value v) { it.SetContent(v); }),
    For<Label>("key", [](Label& it, Value v) { it.SetContent(Language::Current().StringFor(v, it.Content())); }),
    For<Label>("font", [](Label& it, Value v) { it.SetFontName(v); }),
    For<Label>("fontSize", [](Label& it, Value v) { it.Look.Size = ReadFloat(v); }),
    For<Label>("color", [](Label& it, Value v) { it.Look.Ink = ReadColor(v); }),
    For<Label>("bold", [](Label& it, Value v) { it.Look.Bold = ReadFlag(v); }),
    For<Label>("align", [](Label& it, Value v) { it.Look.Align = ReadPair(v); }),
    For<Label>("wrap", [](Label& it, Value v) { it.Look.Wrap = ReadFlag(v); }),
    For<Label>("outline", [](Label& it, Value v) { it.Outline = ReadFloat(v); }),
    For<Button>("title", [](Button& it, Value v) { it.SetTitle(v); }),
    For<Button>("key", [](Button& it, Value v) { it.SetTitle(Language::Current().StringFor(v, it.Title())); }),
    For<Button>("icon", [](Button& it, Value v) { it.SetIcon(v); }),
    For<Bar>("max", [](Bar& it, Value v) { it.Max = ReadFloat(v); }),
    For<Bar>("value", [](Bar& it, Value v) { it.Value = ReadFloat(v); }),
    For<List>("gap", [](List& it, Value v) { it.Gap = ReadFloat(v); }),
    For<List>("columns", [](List& it, Value v) { it.Columns = TruncateToInt(ReadFloat(v)); }),
    For<List>("item", [](List& it, Value v) { it.ItemUrl = v; }),
    For<List>("count", [](List& it, Value v) { it.SetItemCount(std::max(0, TruncateToInt(ReadFloat(v)))); }),
};

Transition::Step ReadStep(const Blueprint& plan) {
  using enum Transition::Channel;
  static const std::pair<std::string_view, Transition::Channel> kChannels[] = {
      {"x", X}, {"y", Y}, {"alpha", Alpha}, {"scale", Scale}, {"angle", Angle}};
  const auto orZero = [&](const char* name) { return plan.Setting(name).empty() ? 0 : ReadFloat(plan.Setting(name)); };
  for (const auto& [name, channel] : kChannels) {
    if (plan.Kind != "step" || plan.Setting("value") != name) continue;
    return {
        std::string(plan.Setting("target")), channel, orZero("from"), orZero("to"), orZero("start"), orZero("seconds")};
  }
  throw FormatError("A transition holds steps, each with a known value");
}

}  // namespace

void ApplySettings(Widget& widget, const Blueprint& plan) {
  auto left = plan.Settings;
  for (const SettingRule& rule : kSettingRules) {
    std::erase_if(left, [&](const auto& it) { return it.first == rule.name && rule.apply(widget, it.second); });
  }
  if (!left.empty()) throw FormatError("<" + plan.Kind + "> has no setting \"" + left.front().first + "\"");
}

void AddTransition(Group& group, const Blueprint& plan) {
  std::vector<Transition::Step> steps;
  for (const Blueprint& part : plan.Parts) steps.push_back(ReadStep(part));
  const Ref<Transition> transition = group.AddTransition(std::string(plan.Setting("name")));
  transition->Steps = std::move(steps);
  transition->Loops = !plan.Setting("loop").empty() && ReadFlag(plan.Setting("loop"));
}

}  // namespace QuarnCore::Engine::Ui
