#pragma once

namespace QuarnCore {

struct Module;

// The types of this folder that files and streams may name.
const Module& GeometryTypes();

}  // namespace QuarnCore
