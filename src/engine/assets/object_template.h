#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/asset_kind.h"

namespace QuarnCore::Engine {

class SceneObject;

// The XML form of object templates:
//
//   <object name="Soldier" active="true" layer="0" position="0,1,0" angles="0,90,0" scale="1,1,1">
//     <component class="Camera" enabled="false" Background="0,0,1,1"/>
//     <component class="Full.Class.Name" speed="5" target="Body/Head" icon="@ui/icon.png">
//       <ClearList><item value="Body"/></ClearList>
//       <Clips><item Name="idle" Seconds="1.5"/></Clips>
//     </component>
//     <object name="Body"><object name="Head"/></object>
//   </object>
//
// Attributes and child elements of a component set its described fields and properties. Plain structures are their
// fields in order. A scene object or component is a path from the template's root, which is "."; "@name.ext" is
// another asset, or none with a warning. The engine's own classes need no namespace. A data asset is one element
// `<asset class="..." .../>`.
//
// Whatever is wrong with the text, an unknown class, member or path included, is a FormatError.
Ref<SceneObject> ReadObjectTemplate(std::string_view xml, const AssetFinder& find = nullptr);
Ref<Asset> ReadDataAsset(std::string_view xml, const AssetFinder& find = nullptr);

// The names behind "@" in either form, in order.
std::vector<std::string> AssetsNamedIn(std::string_view xml);

}  // namespace QuarnCore::Engine
