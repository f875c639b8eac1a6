#pragma once

#include "engine/ui/packages/item.h"

// What the attributes of a descriptor mean. An unknown one, or a wrong value, is a FormatError.
namespace QuarnCore::Engine::Ui {

class Group;
class Widget;

void ApplySettings(Widget& widget, const Blueprint& plan);
void AddTransition(Group& group, const Blueprint& plan);

}  // namespace QuarnCore::Engine::Ui
