#pragma once

#include <cstdint>

namespace QuarnCore::Net {

// What every network session tells of itself.
class IAbstractNetSession {
 public:
  virtual ~IAbstractNetSession() = default;
  virtual bool IsConnected() const = 0;
  virtual int64_t TotalSentBytes() const = 0;
  virtual int64_t TotalRecvBytes() const = 0;
};

}  // namespace QuarnCore::Net
