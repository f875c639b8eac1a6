#pragma once

#include <string>

#include "reflection/type.h"

// What diagnostics show of types and objects.
namespace QuarnCore {

namespace Printer {
// "Outer.Name" for a class nested in another, else "Name"; no namespaces.
std::string ToVisibleName(const Type& type);
}  // namespace Printer

namespace CUtils {
// A table of the fields that are not none, ordered by name: name, value and description. Secrets are masked.
std::string GetObjectFieldsInfo(const Any& t);
}  // namespace CUtils

}  // namespace QuarnCore
