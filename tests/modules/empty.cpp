#include "reflection/type.h"

// A code module with a mistake: it gives no types.
extern "C" const QuarnCore::Module* QuarnModule() {
  return nullptr;
}
