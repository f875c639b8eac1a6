#include "reflection/type.h"

#include <gtest/gtest.h>

#include "core/collections/array_list.h"
#include "core/collections/hash_map.h"

namespace QuarnCore {
namespace {

enum class Colour : uint8_t { Red = 1, Green = 2 };
template <class D>
void Describe(D& d, Colour*) {
  d.Enum("Test.Colour");
  d.Value("Red", Colour::Red);
  d.Value("Green", Colour::Green);
}

struct Point {
  float X = 0, Y = 0;
  bool operator==(const Point&) const = default;
  template <class D>
  static void Describe(D& d) {
    d.Struct("Test.Point");
    d.Field("X", &Point::X);
    d.Field("Y", &Point::Y);
  }
};

struct IMarked {
  template <class D>
  static void Describe(D& d) {
    d.Interface("Test.IMarked");
  }
};

struct Animal : Object {
  static constexpr int32_t kLegs = 4;
  int32_t Type = 7;  // fields may be called like anything
  Text info;
  Ref<ArrayList<Ref<Animal>>> Young;

  const class Type& RuntimeType() const override { return TypeOf<Animal>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("Test.Animal", Base<Object>, Mark::Data, Implements<IMarked>);
    d.Constant("kLegs", &kLegs);
    d.Field("Type", &Animal::Type);
    d.Field("info", &Animal::info, Mark::Secret);
    d.Field("Young", &Animal::Young);
  }
};

struct Cat : Animal {
  Cat() = default;
  Cat(int32_t lives, const std::string& name) : lives_(lives) { info = name; }
  QuarnCore::Colour Colour = QuarnCore::Colour::Green;  // a field may bear its own type's name
  Point Place;
  Any Extra;
  Ref<HashMap<std::string, int32_t>> Prey;

  int32_t GetLives() const { return lives_; }
  void SetLives(int32_t lives) { lives_ = lives; }
  std::string Meow(int32_t times) { return std::string(times, 'm'); }

  const class Type& RuntimeType() const override { return TypeOf<Cat>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("Test.Home+Cat", Base<Animal>);
    d.Field("Colour", &Cat::Colour);
    d.Field("Place", &Cat::Place);
    d.Field("Extra", &Cat::Extra);
    d.Field("Prey", &Cat::Prey);
    d.Property("Lives", &Cat::GetLives, &Cat::SetLives);
    d.Method("Meow", &Cat::Meow);
    d.Constructor(Signature<Cat, int32_t, std::string>);
  }

 private:
  int32_t lives_ = 9;
};

// Gives out references to itself.
struct Owl : Object, std::enable_shared_from_this<Owl> {
  const class Type& RuntimeType() const override { return TypeOf<Owl>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("Test.Owl", Base<Object>);
  }
};

const FieldInfo& FieldOf(const Type& type, std::string_view name) {
  for (const FieldInfo& field : type.OwnFields()) {
    if (field.Name == name) return field;
  }
  throw KeyNotFoundError(std::string(name));
}

TEST(TypeTest, NamesAndFamily) {
  const Type& cat = TypeOf<Cat>();
  EXPECT_EQ(cat.FullName(), "Test.Home+Cat");
  EXPECT_EQ(cat.Name(), "Cat");
  EXPECT_EQ(cat.Namespace(), "Test");
  EXPECT_EQ(&TypeOf<Ref<Cat>>(), &cat);
  EXPECT_TRUE(TypeOf<Animal>().Accepts(cat));
  EXPECT_FALSE(cat.Accepts(TypeOf<Animal>()));
  EXPECT_TRUE(TypeOf<IMarked>().Accepts(cat));
  EXPECT_TRUE(TypeOf<Any>().Accepts(cat));
  EXPECT_TRUE(cat.IsData());
  EXPECT_TRUE(TypeOf<Point>().IsData());  // a plain value
  using Map = HashMap<std::string, ArrayList<int32_t>>;
  EXPECT_EQ(TypeOf<Map>().FullName(), "QuarnCore.HashMap`2[[System.String],[QuarnCore.ArrayList`1[[System.Int32]]]]");
  EXPECT_EQ(TypeOf<Map>().Name(), "HashMap`2");
}

TEST(TypeTest, MembersReadAndWriteThroughTheRecord) {
  auto cat = New<Cat>();
  cat->Young = New<ArrayList<Ref<Animal>>>();
  Any held = Ref<Animal>(cat);
  EXPECT_EQ(held.GetType(), &TypeOf<Cat>());
  void* owner = held.Address();

  const FieldInfo& info = FieldOf(TypeOf<Animal>(), "info");
  EXPECT_TRUE(info.GetValue(owner).IsNull());
  info.SetValue(owner, "Tom");
  EXPECT_EQ(cat->info, "Tom");
  EXPECT_NE(info.Get<Mark::SecretType>(), nullptr);

  const FieldInfo& colour = FieldOf(TypeOf<Cat>(), "Colour");
  EXPECT_EQ(colour.GetValue(owner), Any(Colour::Green));
  EXPECT_THROW(colour.SetValue(owner, 1), InvalidCastError);
  EXPECT_EQ(FieldOf(TypeOf<Animal>(), "kLegs").GetValue(nullptr), Any(4));
  EXPECT_THROW(FieldOf(TypeOf<Animal>(), "kLegs").SetValue(nullptr, 5), InvalidOperationError);

  Any young = FieldOf(TypeOf<Animal>(), "Young").GetValue(owner);
  const ListOps* list = young.GetType()->List();
  list->add(young.Address(), Any(New<Cat>()));
  EXPECT_EQ(cat->Young->Count(), 1);
  EXPECT_EQ(list->get(young.Address(), 0).GetType(), &TypeOf<Cat>());

  const PropertyInfo& lives = TypeOf<Cat>().OwnProperties()[0];
  lives.SetValue(owner, 3);
  EXPECT_EQ(lives.GetValue(owner), Any(3));
  Any arguments[] = {2};
  EXPECT_EQ(TypeOf<Cat>().OwnMethods()[0].Invoke(owner, arguments), Any("mm"));
  Any made[] = {5, "Kit"};
  EXPECT_EQ(TypeOf<Cat>().Constructors()[0].Invoke(made).As<Ref<Cat>>()->GetLives(), 5);
  const auto owl = TypeOf<Owl>().Create().As<Ref<Owl>>();
  EXPECT_EQ(owl->shared_from_this(), owl);
}

struct Tenant : Object {
  static inline int alive = 0;
  static inline bool refuses = false;
  Tenant() {
    if (refuses) throw Exception("refused");
    ++alive;
  }
  ~Tenant() override { --alive; }
  const Type& RuntimeType() const override { return TypeOf<Object>(); }
};

struct Fur {
  int32_t Length = 3;
  int32_t Thickness() const { return thickness_; }
  void SetThickness(int32_t thickness) { thickness_ = thickness; }
  int32_t Sum(int32_t more) { return Length + thickness_ + more; }

 private:
  int32_t thickness_ = 5;
};

struct Bear : Animal, Fur {
  const class Type& RuntimeType() const override { return TypeOf<Bear>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("Test.Bear", Base<Animal>);
    d.Field("Length", &Bear::Length);
    d.Property("Thickness", &Bear::Thickness, &Bear::SetThickness);
    d.Method("Sum", &Bear::Sum);
  }
};

TEST(TypeTest, MembersOfASecondBaseAreFoundWhereTheyLie) {
  Bear bear;
  const Type& type = TypeOf<Bear>();
  EXPECT_EQ(type.OwnFields()[0].GetValue(&bear), Any(3));
  type.OwnFields()[0].SetValue(&bear, 4);
  EXPECT_EQ(type.OwnProperties()[0].GetValue(&bear), Any(5));
  type.OwnProperties()[0].SetValue(&bear, 6);
  const Any more = 10;
  EXPECT_EQ(type.OwnMethods()[0].Invoke(&bear, {&more, 1}), Any(20));
}

TEST(AnyTest, ACreatedObjectEndsOnceWithItsLastHolder) {
  Ref<Object> object = CreateObject<Tenant>();
  const WeakRef<Object> watcher = object;
  EXPECT_EQ(Tenant::alive, 1);
  object.reset();
  EXPECT_EQ(Tenant::alive, 0);
  EXPECT_TRUE(watcher.expired());

  Tenant::refuses = true;
  EXPECT_THROW(CreateObject<Tenant>(), Exception);
  Tenant::refuses = false;
  EXPECT_EQ(Tenant::alive, 0);
}

TEST(AnyTest, KeepsTheExactKind) {
  EXPECT_NE(Any(int32_t{5}), Any(int64_t{5}));
  EXPECT_NE(Any(5), Any(5.0));
  EXPECT_EQ(Any(Point{1, 2}), Any(Point{1, 2}));
  EXPECT_EQ(Any(Text("a")), Any("a"));
  EXPECT_TRUE(Any(Text()).IsNull());
  EXPECT_EQ(Any(-1).As<int32_t>(), -1);
  EXPECT_EQ(Any(-1.5f).As<float>(), -1.5f);
  EXPECT_THROW(Any(5).As<int64_t>(), InvalidCastError);
  EXPECT_THROW(Any().As<int32_t>(), InvalidCastError);
  EXPECT_EQ(Any().As<Ref<Cat>>(), nullptr);
  auto cat = New<Cat>();
  EXPECT_EQ(Any(cat).As<Ref<Animal>>(), cat);
  EXPECT_FALSE(Any(New<Animal>()).Is<Ref<Cat>>());
}

}  // namespace
}  // namespace QuarnCore
