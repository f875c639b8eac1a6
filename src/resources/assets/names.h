#pragma once

#include "core/collections/array.h"
#include "core/errors.h"
#include "core/values.h"

namespace QuarnCore {
namespace Engine {}
namespace IO {}
}  // namespace QuarnCore

// The asset layer lies outside the core library's namespace, and speaks its language.
namespace AssetMgr {

using namespace QuarnCore;
using ByteArray = Array<uint8_t>;

QUARN_ERROR(InvalidDataError, Exception);

}  // namespace AssetMgr
