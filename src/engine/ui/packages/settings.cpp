/*
 * Gives descriptor attributes their meaning through one table of rules, each tying a setting's
 * name to a widget class, a value form and an action. ApplySettings runs the actions on a real
 * widget, CheckSettings only tries to read the values, and ListWidgets reports names and forms, so
 * a new rule serves all three. A widget kind is an index into the list of classes, used for its
 * name, its maker and its bit in a rule's mask. Transitions are read here too, apart from the
 * table.
 */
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

// ---- The widgets ----

template <class... Widgets>
struct Kinds {
  // One maker for each class, in the order of the template's arguments, so that the index from
  // KindNamed picks the right one.
  static constexpr Ref<Widget> (*kMakers[])() = {[]() -> Ref<Widget> { return New<Widgets>(); }...};

  // A bit for each kind that is a `Base`.
  template <class Base>
  static constexpr uint32_t Of() {
    // The first class has bit 1, the second 2, the third 4. Of<Label>() therefore holds 8 for
    // Label, the fourth, and the bits of the classes derived from it. With 32 bits there is room
    // for 32 kinds.
    uint32_t kinds = 0, next = 1;
    ((kinds |= std::is_base_of_v<Base, Widgets> ? next : 0, next <<= 1), ...);
    return kinds;
  }
};
using AllKinds = Kinds<Group, Shape, Image, Label, RichLabel, TextBox, Button, Bar, List>;
// Has to keep the order of AllKinds, because both are used with the same index. The assertion
// below compares the lengths only, so two swapped names would still compile and make the wrong
// widgets.
constexpr std::string_view kKindNames[] = {"group",   "shape",  "image", "label", "richLabel",
                                           "textBox", "button", "bar",   "list"};
static_assert(std::size(kKindNames) == std::size(AllKinds::kMakers));

// The position of the name in kKindNames, so "label" gives 3. An unknown name throws, so callers
// can index and shift with the result unchecked.
size_t KindNamed(std::string_view name) {
  const size_t kind = std::ranges::find(kKindNames, name) - kKindNames;
  if (kind == std::size(kKindNames)) throw FormatError("<" + std::string(name) + "> is no widget");
  return kind;
}

// ---- Their settings ----

template <class T>
struct FormOf;
// Each form pairs the name that ListWidgets reports with the reader for that type. RuleOf picks it
// by the type of an action's value, so an action that takes a new type needs a form here first.
template <>
struct FormOf<std::string> {
  static constexpr const char* kName = "text";
  static Value Read(Value text) { return text; }
};
template <>
struct FormOf<float> {
  static constexpr const char* kName = "number";
  static float Read(Value text) { return ReadFloat(text); }
};
template <>
struct FormOf<bool> {
  static constexpr const char* kName = "flag";
  static bool Read(Value text) { return ReadFlag(text); }
};
template <>
struct FormOf<Vector2> {
  static constexpr const char* kName = "pair";
  static Vector2 Read(Value text) { return ReadPair(text); }
};
template <>
struct FormOf<Color> {
  static constexpr const char* kName = "colour";
  static Color Read(Value text) { return ReadColor(text); }
};

// Several rules may share a name, as "color" does for Shape, Image and Label. `kinds` tells them
// apart when there is only a kind's name, and the result of `apply` when there is a widget.
struct SettingRule {
  std::string_view name;
  const char* form;
  uint32_t kinds;
  void (*check)(Value value);
  bool (*apply)(Widget& widget, Value value);  // false for a widget of another class
};

// Deduces the widget class and the value type from the signature of the lambda's call operator, so
// a rule states them just once, in its action.
template <class Apply, class W, class T>
constexpr SettingRule RuleOf(std::string_view name, void (Apply::*)(W&, T) const) {
  using Form = FormOf<std::remove_cvref_t<T>>;
  // Reads the value and drops it: only the FormatError of a wrong one matters.
  return {name, Form::kName, AllKinds::Of<W>(), [](Value value) { Form::Read(value); },
          [](Widget& widget, Value value) {
            // The value is read only once the class fits. A widget of another class is left alone,
            // and the setting stays for a later rule of the same name.
            W* fitting = dynamic_cast<W*>(&widget);
            // The action is made anew from its type, which works for lambdas without captures
            // only. That also lets this one become a plain function pointer.
            if (fitting) Apply()(*fitting, Form::Read(value));
            return fitting != nullptr;
          }};
}
// For the class of widgets that `Apply` takes, in the form of its value.
template <class Apply>
constexpr SettingRule On(std::string_view name, Apply) {
  return RuleOf(name, &Apply::operator());
}

// Applied in this order, whatever the descriptor's: a key beats a text, and a list's count needs its item.
constexpr SettingRule kSettingRules[] = {
    On("name", [](Widget& it, Value v) { it.Name = v; }),
    On("at", [](Widget& it, Vector2 v) { it.Position = v; }),
    On("size", [](Widget& it, Vector2 v) { it.SetSize(v); }),
    On("pivot", [](Widget& it, Vector2 v) { it.Pivot = v; }),
    On("pivotIsAnchor", [](Widget& it, bool v) { it.PivotIsAnchor = v; }),
    On("scale", [](Widget& it, Vector2 v) { it.Scale = v; }),
    On("angle", [](Widget& it, float v) { it.Angle = v; }),
    On("alpha", [](Widget& it, float v) { it.Alpha = v; }),
    On("visible", [](Widget& it, bool v) { it.Visible = v; }),
    On("touchable", [](Widget& it, bool v) { it.Touchable = v; }),
    On("component", [](Widget&, Value) {}),  // the factory has read it
    On("branch", [](Widget&, Value) {}),     // the package has
    On("clips", [](Group& it, bool v) { it.Clips = v; }),
    On("opaque", [](Group& it, bool v) { it.Opaque = v; }),
    On("color", [](Shape& it, Color v) { it.Look.Fill = v; }),
    On("colorBelow", [](Shape& it, Color v) { it.Look.FillBelow = v; }),
    On("corner", [](Shape& it, float v) { it.Look.Corner = v; }),
    On("ellipse", [](Shape& it, bool v) { it.Look.Ellipse = v; }),
    On("border", [](Shape& it, float v) { it.Look.Border = v; }),
    On("borderColor", [](Shape& it, Color v) { it.Look.BorderColor = v; }),
    On("src", [](Image& it, Value v) { it.SetSource(v); }),
    On("color", [](Image& it, Color v) { it.Tint = v; }),
    On("text", [](Label& it, Value v) { it.SetContent(v); }),
    On("key", [](Label& it, Value v) { it.SetContent(Language::Current().StringFor(v, it.Content())); }),
    On("font", [](Label& it, Value v) { it.SetFontName(v); }),
    On("fontSize", [](Label& it, float v) { it.Look.Size = v; }),
    On("color", [](Label& it, Color v) { it.Look.Ink = v; }),
    On("bold", [](Label& it, bool v) { it.Look.Bold = v; }),
    On("align", [](Label& it, Vector2 v) { it.Look.Align = v; }),
    On("wrap", [](Label& it, bool v) { it.Look.Wrap = v; }),
    On("outline", [](Label& it, float v) { it.Outline = v; }),
    On("title", [](Button& it, Value v) { it.SetTitle(v); }),
    On("key", [](Button& it, Value v) { it.SetTitle(Language::Current().StringFor(v, it.Title())); }),
    On("icon", [](Button& it, Value v) { it.SetIcon(v); }),
    On("max", [](Bar& it, float v) { it.Max = v; }),
    On("value", [](Bar& it, float v) { it.Value = v; }),
    On("gap", [](List& it, float v) { it.Gap = v; }),
    On("columns", [](List& it, float v) { it.Columns = TruncateToInt(v); }),
    On("item", [](List& it, Value v) { it.ItemUrl = v; }),
    On("count", [](List& it, float v) { it.SetItemCount(std::max(0, TruncateToInt(v))); }),
};

Transition::Step ReadStep(const Blueprint& plan) {
  using enum Transition::Channel;
  static const std::pair<std::string_view, Transition::Channel> kChannels[] = {
      {"x", X}, {"y", Y}, {"alpha", Alpha}, {"scale", Scale}, {"angle", Angle}};
  // A number that is left out counts as 0: a step with only to="1" and seconds="0.5" goes from 0
  // to 1, starting at 0.
  const auto orZero = [&](const char* name) { return plan.Setting(name).empty() ? 0 : ReadFloat(plan.Setting(name)); };
  for (const auto& [name, channel] : kChannels) {
    // The kind is tested in here so that an element other than a step matches no channel either
    // and ends in the same error.
    if (plan.Kind != "step" || plan.Setting("value") != name) continue;
    return {
        std::string(plan.Setting("target")), channel, orZero("from"), orZero("to"), orZero("start"), orZero("seconds")};
  }
  throw FormatError("A transition holds steps, each with a known value");
}

[[noreturn]] void FailUnknown(const Blueprint& plan, const std::string& setting) {
  throw FormatError("<" + plan.Kind + "> has no setting \"" + setting + "\"");
}

}  // namespace

Ref<Widget> MakeWidget(std::string_view kind) {
  return AllKinds::kMakers[KindNamed(kind)]();
}

// Goes through the rules, not the settings, to keep the table's order. With text="Bag" and
// key="bag.title" the text is set first, and the key's rule then passes "Bag" to StringFor as the
// fallback.
void ApplySettings(Widget& widget, const Blueprint& plan) {
  auto left = plan.Settings;
  for (const SettingRule& rule : kSettingRules) {
    // A setting is struck off once a rule has applied it, so what is left at the end fits no rule
    // for this widget. The others have taken effect by then.
    std::erase_if(left, [&](const auto& it) { return it.first == rule.name && rule.apply(widget, it.second); });
  }
  if (!left.empty()) FailUnknown(plan, left.front().first);
}

void CheckSettings(std::string_view kind, const Blueprint& plan) {
  const uint32_t bit = 1u << KindNamed(kind);
  for (const auto& [name, value] : plan.Settings) {
    // There is no widget to cast here, so the kind's bit decides: "color" on a label skips the
    // rules of Shape and Image, unless the label's bit is in their masks.
    const auto rule = std::ranges::find_if(
        kSettingRules, [&, &wanted = name](const SettingRule& it) { return it.name == wanted && (it.kinds & bit); });
    if (rule == std::end(kSettingRules)) FailUnknown(plan, name);
    rule->check(value);
  }
}

bool HoldsWidgets(std::string_view kind) {
  // The shift binds tighter than the &. For "group", index 0, the lowest bit of the mask is
  // tested, which is Group's own.
  return AllKinds::Of<Group>() >> KindNamed(kind) & 1;
}

std::vector<ListedWidget> ListWidgets() {
  std::vector<ListedWidget> widgets;
  for (const std::string_view kind : kKindNames) {
    ListedWidget& widget = widgets.emplace_back(kind);
    for (const SettingRule& rule : kSettingRules) {
      // The same test as in CheckSettings, so a setting is listed for just the kinds that accept
      // it.
      if (rule.kinds >> KindNamed(kind) & 1) widget.Settings.emplace_back(rule.name, rule.form);
    }
  }
  return widgets;
}

TransitionPlan ReadTransition(const Blueprint& plan) {
  TransitionPlan read;
  for (const Blueprint& part : plan.Parts) read.Steps.push_back(ReadStep(part));
  // A missing "loop" means no, and is never handed to ReadFlag.
  read.Loops = !plan.Setting("loop").empty() && ReadFlag(plan.Setting("loop"));
  return read;
}

void AddTransition(Group& group, const Blueprint& plan) {
  // Read in full before the group is touched, so a bad step throws without leaving an empty
  // transition behind.
  TransitionPlan read = ReadTransition(plan);
  const Ref<Transition> transition = group.AddTransition(std::string(plan.Setting("name")));
  transition->Steps = std::move(read.Steps);
  transition->Loops = read.Loops;
}

}  // namespace QuarnCore::Engine::Ui
