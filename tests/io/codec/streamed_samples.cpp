/*
 * Holds the descriptions and hand-written bodies of the sample classes, apart from their header.
 */
#include "io/codec/streamed_samples.h"

#include "io/codec/streamed.h"

namespace QuarnCore::IO::Apart {

QUARN_DESCRIBE_STREAMED(Span) {
  d.Struct("Apart.Span");
  QUARN_FIELD(from);
  QUARN_FIELD(to);
}

QUARN_DESCRIBE_ENUM(Part::Kind) {
  d.Enum("Apart.Part+Kind");
  QUARN_VALUE(Plain);
  QUARN_VALUE(Rare);
}

QUARN_DESCRIBE_RECORD(Part) {
  d.Class("Apart.Part", Base<IExternalizable>, Mark::Abstract);
  QUARN_FIELD(kind);
}

QUARN_DEFINE_CLONE(Gear)
QUARN_DESCRIBE(Gear) {
  d.Class("Apart.Gear", Base<Part>);
  QUARN_FIELD(bonus, WireAs::Nothing());
}

void Gear::WriteExternal(IOutputStream& output) const {
  WriteBody(output, *this);
  // The body above already carries kind, so the reader knows whether a bonus byte follows. Both
  // methods must keep the same condition.
  if (kind == Kind::Rare) output.PutU8(bonus);
}

void Gear::ReadExternal(IInputStream& input) {
  ReadBody(input, *this);
  if (kind == Kind::Rare) bonus = input.GetU8();
}

QUARN_DESCRIBE_RECORD(Machine) {
  // Fields travel in this order, not in that of the lines below, and count must repeat its form
  // here.
  d.Class("Apart.Machine", Base<Gear>,
          WireOrder(&Machine::seal_, In(WireAs::VU32(), &Machine::count), &Machine::span, &Machine::parts));
  QUARN_FIELD(span);
  QUARN_FIELD(count, WireAs::VU32());
  QUARN_FIELD(parts);
  QUARN_FIELD(note, Mark::NotWritten);
  // Unlike note, this one is still copied by Clone.
  QUARN_FIELD(cache, WireAs::Nothing());
  QUARN_PRIVATE_FIELD(seal_);
}

}  // namespace QuarnCore::IO::Apart
