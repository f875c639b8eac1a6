#pragma once

namespace Tabrine::Core {

// Makes every class and enumeration of the protocol known to names in files and streams, after StartData.
void StartProtocol();

}  // namespace Tabrine::Core
