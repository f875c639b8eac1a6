/*
 * Each type lists itself in a static Describe template, which hands a name and, for codec-driven
 * types, the member pointers to whatever visitor D is passed. Small, Equip, Hero and Heroes leave
 * the bytes to a codec built from that list, while Move and Moves write and read their own. Heroes
 * refers to Hero records, which in turn refer to Equip records.
 */
#pragma once

#include "io/codec/wire_codec.h"

// Messages shaped like the game's own: a request, a response with many records, and a zone message full of
// variable-length numbers.
namespace QuarnCore::IO::Bench {

struct Small : ISerializable {
  int32_t requestId = 0;
  int32_t heroId = 0;
  int32_t count = 0;
  bool isAuto = false;
  Text token;

  const Type& RuntimeType() const override { return TypeOf<Small>(); }
  // The visitor sees just the fields named here, so a new member also needs a line in this method.
  template <class D>
  static void Describe(D& d) {
    d.Class("Bench.Small", Base<ISerializable>);
    d.Field("requestId", &Small::requestId);
    d.Field("heroId", &Small::heroId);
    d.Field("count", &Small::count);
    d.Field("isAuto", &Small::isAuto);
    d.Field("token", &Small::token);
  }
};

struct Equip : ISerializable {
  int32_t id = 0;
  int32_t level = 0;
  int32_t slot = 0;

  const Type& RuntimeType() const override { return TypeOf<Equip>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("Bench.Equip", Base<ISerializable>);
    d.Field("id", &Equip::id);
    d.Field("level", &Equip::level);
    d.Field("slot", &Equip::slot);
  }
};

struct Hero : ISerializable {
  int32_t id = 0;
  Text uuid;
  Text name;
  int32_t level = 0;
  int32_t star = 0;
  int64_t exp = 0;
  double power = 0;
  bool locked = false;
  // The list is a separate object behind a Ref, and one has to be assigned before anything is
  // added through it.
  Ref<ArrayList<int32_t>> skills;
  Ref<ArrayList<Ref<Equip>>> equips;

  const Type& RuntimeType() const override { return TypeOf<Hero>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("Bench.Hero", Base<ISerializable>);
    d.Field("id", &Hero::id);
    d.Field("uuid", &Hero::uuid);
    d.Field("name", &Hero::name);
    d.Field("level", &Hero::level);
    d.Field("star", &Hero::star);
    d.Field("exp", &Hero::exp);
    d.Field("power", &Hero::power);
    d.Field("locked", &Hero::locked);
    d.Field("skills", &Hero::skills);
    d.Field("equips", &Hero::equips);
  }
};

struct Heroes : ISerializable {
  int32_t code = 0;
  // The codec benchmark leaves this text unset on both sides.
  Text msg;
  Ref<ArrayList<Ref<Hero>>> heroes;

  const Type& RuntimeType() const override { return TypeOf<Heroes>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("Bench.Heroes", Base<ISerializable>);
    d.Field("code", &Heroes::code);
    d.Field("msg", &Heroes::msg);
    d.Field("heroes", &Heroes::heroes);
  }
};

// A plain value without a base class, so a list holds the moves themselves and not references to
// them.
struct Move {
  uint32_t object = 0;
  uint32_t state = 0;
  int32_t dx = 0;
  int32_t dy = 0;
  uint32_t time = 0;

  // The bytes carry no field names, so ReadExternal must read in exactly this order and with the
  // matching signed or unsigned call. dx and dy use the signed form since they can be negative,
  // such as -100.
  void WriteExternal(IOutputStream& output) const {
    output.PutVU32(object);
    output.PutVU32(state);
    output.PutVS32(dx);
    output.PutVS32(dy);
    output.PutVU32(time);
  }
  void ReadExternal(IInputStream& input) {
    object = input.GetVU32();
    state = input.GetVU32();
    dx = input.GetVS32();
    dy = input.GetVS32();
    time = input.GetVU32();
  }
  template <class D>
  static void Describe(D& d) {
    // No fields are listed, because the two methods above define the layout.
    d.Struct("Bench.Move");
  }
};

struct Moves : IExternalizable {
  uint32_t frame = 0;
  Ref<ArrayList<Move>> moves;

  const Type& RuntimeType() const override { return TypeOf<Moves>(); }
  void WriteExternal(IOutputStream& output) const override {
    output.PutVU32(frame);
    output.PutStructListNoHead(moves);
  }
  void ReadExternal(IInputStream& input) override {
    frame = input.GetVU32();
    // The element type is stated by the caller here, and the list must be read after frame, as it
    // was written.
    moves = input.GetStructListNoHead<Move>();
  }
  template <class D>
  static void Describe(D& d) {
    // The number 5 stands apart from 1 to 4, which the codec benchmark gives to the row-based
    // types.
    d.Class("Bench.Moves", Base<IExternalizable>, MessageTypeAttribute(5));
  }
};

}  // namespace QuarnCore::IO::Bench
