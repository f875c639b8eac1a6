#pragma once

namespace QuarnCore {

// Makes the types of this folder and of those below it known to names in files and streams, and lets binary streams
// carry objects as XML. The program calls it once, before it reads anything.
void StartData();

}  // namespace QuarnCore
