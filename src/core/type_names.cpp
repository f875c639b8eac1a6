/*
 * Turns compiler symbols into readable names through the C++ ABI's demangler.
 */
#include "core/type_names.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>
#include <typeinfo>

#include "core/text/text_utils.h"

namespace QuarnCore {

std::string Demangled(const char* symbol) {
  // The demangler's buffer comes from malloc, hence free; on failure it is null.
  const std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(symbol, nullptr, nullptr, nullptr), std::free);
  return name ? name.get() : symbol;
}

std::string TypeNameOf(const std::exception& error) {
  return CUtils::ReplaceAll(Demangled(typeid(error).name()), "::", ".");
}

}  // namespace QuarnCore
