#pragma once

namespace QuarnCore {
struct Module;
}

namespace Tabrine::Core {

// Every class and enumeration of the protocol.
const QuarnCore::Module& ProtocolTypes();

}  // namespace Tabrine::Core
