#pragma once

namespace QuarnCore {

// Makes this folder's types known to names in files and streams, and lets binary streams carry objects as XML. The
// program calls it once, before it reads anything.
void StartData();

}  // namespace QuarnCore
