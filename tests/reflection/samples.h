#pragma once

#include "core/collections/array_list.h"
#include "core/collections/hash_map.h"
#include "reflection/access/reflection_util.h"
#include "reflection/desc_attributes.h"

// A small data model with every kind of member.
namespace QuarnCore::Samples {

enum class Mood : int8_t { Calm = 0, Angry = 1, Lost = -1 };
template <class D>
void Describe(D& d, Mood*) {
  d.Enum("Samples.Mood");
  d.Value("Lost", Mood::Lost, DescAttribute("somewhere"));
  d.Value("Calm", Mood::Calm, DescAttribute("quiet"));
  d.Value("Angry", Mood::Angry);
}

struct Tag : Attribute {
  int32_t id;
  constexpr explicit Tag(int32_t id) : id(id) {}
  constexpr std::string_view AttributeName() const override { return "Tag"; }
};

struct Unit : Object {
  static constexpr int32_t kMax = 9;
  int32_t hp = 1;
  Text name;
  int32_t power = 0;
  Ref<ArrayList<Ref<Unit>>> children;

  virtual int32_t Level() const { return 1; }
  int32_t Sum(int32_t more) const { return hp + more; }
  static int32_t Twice(int32_t value) { return 2 * value; }

  const Type& RuntimeType() const override { return TypeOf<Unit>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("Samples.Unit", Base<Object>, Mark::Data, DescAttribute("a unit", "fight"));
    d.Constant("kMax", &kMax);
    d.Field("hp", &Unit::hp, DescAttribute("health"));
    d.Field("name", &Unit::name);
    d.Field("power", &Unit::power, Tag(1));
    d.Field("children", &Unit::children, ListAttribute(Types<Unit>));
    d.Property("Level", &Unit::Level, DynamicPropertyAttribute(), DescAttribute("rank"));
    d.Method("Sum", &Unit::Sum);
    d.Method("Twice", &Unit::Twice);
  }
};

struct Hero : Unit {
  bool famous = false;
  int64_t gold = 0;
  Ref<HashMap<int32_t, Any>> bag;
  Any friendly;

  int32_t Level() const override { return 2; }
  int32_t Age() const { return 30; }
  void SetSecret(int32_t value) { secret = value; }
  int32_t secret = 0;

  const Type& RuntimeType() const override { return TypeOf<Hero>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("Samples.Hero", Base<Unit>);
    d.Field("famous", &Hero::famous);
    d.Field("gold", &Hero::gold, DependOnPropertyAttribute("famous", true),
            DependOnPropertyAttribute("Nothing", false));
    d.Field("bag", &Hero::bag);
    d.Field("friendly", &Hero::friendly, Tag(2));
    d.Property("Level", &Hero::Level);
    d.Method("Age", &Hero::Age, DynamicGetMethodAttribute());
    d.Method("SetSecret", &Hero::SetSecret, DynamicSetMethodAttribute());
  }
};

struct Trap : Object {
  virtual void Spring() = 0;
  template <class D>
  static void Describe(D& d) {
    d.Class("Samples.Trap", Base<Object>);
  }
};
struct Pit : Trap {
  void Spring() override {}
  const Type& RuntimeType() const override { return TypeOf<Pit>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("Samples.Pit", Base<Trap>, DescAttribute("a pit", "traps"));
  }
};
struct Net : Trap {
  void Spring() override {}
  const Type& RuntimeType() const override { return TypeOf<Net>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("Samples.Net", Base<Trap>);
  }
};
struct Abyss : Pit {
  const Type& RuntimeType() const override { return TypeOf<Abyss>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("Samples.Abyss", Base<Pit>);
  }
};

inline const Module& SampleTypes() {
  static const Module module{
      "Samples",
      {&TypeOf<Mood>, &TypeOf<Hero>, &TypeOf<Unit>, &TypeOf<Trap>, &TypeOf<Pit>, &TypeOf<Net>, &TypeOf<Abyss>}};
  return module;
}

}  // namespace QuarnCore::Samples
