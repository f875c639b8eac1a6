#include "reference/references.h"

namespace Reference {

std::string ZoneDataReference() {
  return "# Data and messages of the zone\n";
}

}  // namespace Reference
