#pragma once

namespace QuarnCore {
struct Module;
}

namespace Tabrine::Core {

// Every class and enumeration of the protocol, and the bases that net/ has for messages.
const QuarnCore::Module& ProtocolTypes();

}  // namespace Tabrine::Core
