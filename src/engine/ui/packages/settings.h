#pragma once

#include <string_view>
#include <utility>
#include <vector>

#include "engine/ui/packages/item.h"
#include "engine/ui/transition.h"

// What the attributes of a descriptor mean. An unknown one, or a wrong value, is a FormatError.
namespace QuarnCore::Engine::Ui {

class Group;
class Widget;

// By the name of its element.
Ref<Widget> MakeWidget(std::string_view kind);
void ApplySettings(Widget& widget, const Blueprint& plan);
void AddTransition(Group& group, const Blueprint& plan);

// ---- Without making a widget ----
bool HoldsWidgets(std::string_view kind);
void CheckSettings(std::string_view kind, const Blueprint& plan);
struct TransitionPlan {
  std::vector<Transition::Step> Steps;
  bool Loops = false;
};
TransitionPlan ReadTransition(const Blueprint& plan);

struct ListedWidget {
  std::string_view Kind;
  std::vector<std::pair<std::string_view, std::string_view>> Settings;  // with the forms of their values
};
std::vector<ListedWidget> ListWidgets();

}  // namespace QuarnCore::Engine::Ui
