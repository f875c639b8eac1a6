#pragma once

#include <string>
#include <string_view>

#include "engine/ui/packages/item.h"

// The XML form of a package; docs/reference/windows.md shows it, and lists the widgets with their settings.
namespace QuarnCore::Engine::Ui {

// Everything here fails with a FormatError.
Blueprint ReadDescriptor(std::string_view xml);

// What the element of a package stands for, but for its owner and its hooks.
Item ReadItem(const Blueprint& part, const std::string& package);
std::string ReadName(const Blueprint& plan, std::string_view setting);

float ReadFloat(std::string_view text);
bool ReadFlag(std::string_view text);
Vector2 ReadPair(std::string_view text);
RectangleF ReadArea(std::string_view text);
Color ReadColor(std::string_view text);

}  // namespace QuarnCore::Engine::Ui
