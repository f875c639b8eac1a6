#pragma once

#include <string>

// The listings under docs/reference/, made from the descriptions and bindings of the running code. `reference_tests`
// compares the committed files with them, and writes those anew when it is started with `--write`.
//
// All are Markdown for reading and for grep: a `##` heading for each group, `### Full.Name` for each class with a line
// on its id and base, and then a line for each member, `- Name: Type = default`.
namespace Reference {

std::string ZoneDataReference();
std::string SceneNodesReference();
std::string ScriptApiReference();
std::string WindowsReference();

}  // namespace Reference
