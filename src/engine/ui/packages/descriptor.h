#pragma once

#include <string_view>
#include <vector>

#include "engine/ui/packages/item.h"

// The XML form of a package:
//
//   <package name="bag">
//     <needs package="bag_res"/>
//     <picture name="coin" texture="atlas0.png" area="0,0,32,32"/>      without an area, the whole texture
//     <picture name="coin" texture="atlas0_en.png" branch="en"/>        taken instead while that branch is chosen
//     <font name="heading" family="zh_CN"/>                             a font that was registered under that name
//     <button name="Ok" size="240,90">                                  any widget at this level is a component
//       <shape color="#3a7bd5" corner="20"/>
//       <label name="title" fontSize="36" align="0.5,0.5"/>
//     </button>
//     <group name="Main" size="1080,1920">
//       <use component="ui://bag/Ok" name="close" at="420,1600" title="Close"/>
//       <transition name="appear"><step target="close" value="alpha" from="0" to="1" seconds="0.3"/></transition>
//     </group>
//   </package>
//
// Every widget takes name, at, size, pivot, pivotIsAnchor, scale, angle, alpha, visible and touchable. One without a
// size is as large as its parent; an image, as its picture.
//
//   group       clips, opaque; other widgets and transitions inside     shape      color, colorBelow, corner, ellipse,
//   button      title, icon: handed to its children of those names                 border, borderColor
//   bar         value, max: its child "fill" shows the share            image      src, color
//   list        item (a component's URL), count, gap, columns           use        component, and that one's settings
//   label, richLabel, textBox    text, key (of the string table), font, fontSize, color, bold, align, wrap, outline
//   transition  name, loop       step    target, value (x, y, alpha, scale, angle), from, to, start, seconds
//
// Colours are "#rrggbb" or "#rrggbbaa"; pairs are "x,y"; flags "true" or "false". No outline is drawn.
namespace QuarnCore::Engine::Ui {

// Everything here fails with a FormatError.
Blueprint ReadDescriptor(std::string_view xml);

float ReadFloat(std::string_view text);
bool ReadFlag(std::string_view text);
Vector2 ReadPair(std::string_view text);
RectangleF ReadArea(std::string_view text);
Color ReadColor(std::string_view text);

}  // namespace QuarnCore::Engine::Ui
