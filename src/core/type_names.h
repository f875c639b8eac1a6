#pragma once

#include <exception>
#include <string>

// Names as the compiler gives them, for logs and errors. They differ between compilers; where a name must not, use that
// of the type's description.
namespace QuarnCore {

// "Game::Hero" of a symbol or of a std::type_info's name; what is neither comes back as it is.
std::string Demangled(const char* symbol);

// The class of an error, with dots: "QuarnCore.IOError".
std::string TypeNameOf(const std::exception& error);

}  // namespace QuarnCore
