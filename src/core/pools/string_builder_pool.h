#pragma once

#include "core/pools/loan.h"
#include "core/pools/string_writer.h"

namespace QuarnCore {

// Text writers for any thread: empty when handed out, emptied and given back when disposed.
struct StringBuilderObjectPool {
  using AutoRelease = Loan<StringWriter>;
  static AutoRelease AllocAutoRelease();
};

}  // namespace QuarnCore
