#pragma once

namespace QuarnCore {

struct Module;

// The dynamic values and function tables of this folder, and all that lies below it. With them, binary streams carry
// objects as XML.
const Module& DataTypes();

}  // namespace QuarnCore
