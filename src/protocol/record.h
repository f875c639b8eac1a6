#pragma once

#include "core/collections/array.h"
#include "core/collections/array_list.h"
#include "core/collections/hash_map.h"
#include "core/time/date_time.h"
#include "io/serializable.h"

// What the classes made from the schema name without their home.
namespace Tabrine::Core {
using QuarnCore::Any;
using QuarnCore::Array;
using QuarnCore::ArrayList;
using QuarnCore::DateTime;
using QuarnCore::HashMap;
using QuarnCore::New;
using QuarnCore::Object;
using QuarnCore::Ref;
using QuarnCore::Text;
using QuarnCore::TimeSpan;
using QuarnCore::IO::ISerializable;
}  // namespace Tabrine::Core

namespace Tabrine::Core::ORM {

// A record that expires.
struct IPublicSnap {
  virtual ~IPublicSnap() = default;
  // The instant in UTC.
  virtual DateTime ExpiredUtcTime() const = 0;
};

}  // namespace Tabrine::Core::ORM
