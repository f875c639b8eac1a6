#include "core/text/compare.h"

#include <unicode/ucol.h>

#include "core/errors.h"

namespace QuarnCore {
namespace {

// The root order holds for every language, so that saved files do not depend on the device's. Never closed: it is
// read until the last static object is gone.
const UCollator* RootOrder() {
  static const UCollator* const order = [] {
    UErrorCode status = U_ZERO_ERROR;
    UCollator* opened = ucol_open("", &status);
    if (U_FAILURE(status)) {
      throw InvalidOperationError(std::string("The text order cannot be loaded: ") + u_errorName(status));
    }
    return opened;
  }();
  return order;
}

}  // namespace

int CompareText(std::string_view a, std::string_view b) {
  UErrorCode status = U_ZERO_ERROR;
  auto order = ucol_strcollUTF8(RootOrder(), a.data(), static_cast<int32_t>(a.size()), b.data(),
                                static_cast<int32_t>(b.size()), &status);
  return order != UCOL_EQUAL ? static_cast<int>(order) : a.compare(b);
}

}  // namespace QuarnCore
