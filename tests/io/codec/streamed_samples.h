#pragma once

#include "core/collections/array_list.h"
#include "io/serializable.h"

// Classes whose users see nothing of their descriptions.
namespace QuarnCore::IO::Apart {

struct Span {
  uint8_t from = 0;
  uint8_t to = 0;
  QUARN_STREAMED(Span);
};

struct Part : IExternalizable {
  enum class Kind : uint8_t { Plain, Rare };
  Kind kind = Kind::Plain;
  QUARN_RECORD(Part);
};
QUARN_DESCRIBED_ENUM(Part::Kind);

// Its body is written by hand.
struct Gear : Part {
  uint8_t bonus = 0;  // travels for rare ones
  QUARN_RECORD(Gear);
};

class Machine : public Gear {
 public:
  Span span;
  uint32_t count = 0;
  Ref<ArrayList<Ref<Part>>> parts;
  uint8_t note = 0;
  uint8_t cache = 0;

  uint8_t& Seal() { return seal_; }
  QUARN_RECORD(Machine);

 private:
  uint8_t seal_ = 0;
};

}  // namespace QuarnCore::IO::Apart
