/*
 * Tests the registry of types: resolving names, limiting what names from outside may reach,
 * listing subtypes, ordering modules, creating objects and containers, and calling static methods
 * by text. Most tests use a small family of shapes, which is gathered in kModule and registered
 * before each test of the fixture. Types are compared by address throughout, for there is one
 * record for each type. The registry belongs to the process, so what one test registers is still
 * there in the next.
 */
#include "reflection/access/reflection_util.h"

#include <gtest/gtest.h>

#include <array>
#include <thread>
#include <vector>

#include "core/collections/array.h"
#include "core/collections/hash_map.h"
#include "core/numbers/decimal.h"
#include "core/time/date_time.h"
#include "reflection/access/dynamic_type_factory.h"
#include "reflection/samples.h"

namespace QuarnCore::Reflection {
namespace {

enum class Rank { Low = 1, High = 2 };
// An enum can not hold a static Describe, so a free function stands for it; the pointer is not
// used, it only lets the compiler find the function by the type of its argument.
template <class D>
void Describe(D& d, Rank*) {
  d.Enum("Registry.Rank");
  d.Value("Low", Rank::Low);
  d.Value("High", Rank::High);
}

struct IShape {
  template <class D>
  static void Describe(D& d) {
    d.Interface("Registry.IShape");
  }
};

// Square has no mark of its own and still passes as data, so the mark reaches derived classes.
// Nothing here says that the class is abstract; the pure Corners alone keeps it from being
// created.
struct Shape : Object {
  virtual int32_t Corners() const = 0;
  template <class D>
  static void Describe(D& d) {
    d.Class("Registry.Shape", Base<Object>, Mark::Data, Implements<IShape>);
  }
};

struct Square : Shape {
  Square() = default;
  explicit Square(int32_t side) : side(side) {
    // Lets a test see how an error inside a constructor reaches the caller of CreateInstance.
    if (side < 0) throw ArgumentError("a negative side");
  }
  int32_t side = 1;
  int32_t Corners() const override { return 4; }
  const Type& RuntimeType() const override { return TypeOf<Square>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("Registry.Square", Base<Shape>);
    d.Field("side", &Square::side);
    // Without this line only the default constructor could be reached through the description.
    d.Constructor(Signature<Square, int32_t>);
  }
};

struct Circle : Shape {
  int32_t Corners() const override { return 0; }
  const Type& RuntimeType() const override { return TypeOf<Circle>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("Registry.Circle", Base<Shape>);
  }
};

// Not marked as data, so no file may ask for it.
struct Service : Object {
  Ref<ArrayList<Ref<Shape>>> shapes;
  const Type& RuntimeType() const override { return TypeOf<Service>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("Registry.Service", Base<Object>);
    d.Field("shapes", &Service::shapes);
  }
};

// The order counts: Square stands before its base Shape, and the tests expect unsorted lists in
// just this order. The comma and the version are part of the module's name.
const Module kModule{
    "Registry, Version=1",
    {&TypeOf<IShape>, &TypeOf<Square>, &TypeOf<Shape>, &TypeOf<Circle>, &TypeOf<Rank>, &TypeOf<Service>}};

class ReflectionUtilTest : public testing::Test {
 protected:
  void SetUp() override { ReflectionUtil::RegistAssembly(kModule); }

  static std::string Names(const TypeList& types) {
    std::string names;
    for (const Type* type : types) names += std::string(type->Name()) + " ";
    return names;
  }
};

TEST_F(ReflectionUtilTest, ResolvesNames) {
  // Plain names match in any case but need their namespace. A composed name must have all its
  // brackets, a known element and the right number of arguments: ArrayList`1 with two arguments
  // gives null, and so does Square`1, for Square is not generic.
  const std::pair<const char*, const Type*> cases[] = {
      {"Registry.Square", &TypeOf<Square>()},
      {"registry.SQUARE", &TypeOf<Square>()},
      {"Registry.Square, Registry, Version=1", &TypeOf<Square>()},
      {"Square", nullptr},
      {"", nullptr},
      {"System.Int32", &TypeOf<int32_t>()},
      {"System.Int32[]", &TypeOf<Array<int32_t>>()},
      {"System.Int32[,", nullptr},
      {"[]", nullptr},
      {"]", nullptr},
      {"Registry.Nothing[]", nullptr},
      {"QuarnCore.ArrayList`1[[Registry.Shape]]", &TypeOf<ArrayList<Ref<Shape>>>()},
      {"QuarnCore.ArrayList`1[[Registry.Shape, Registry, Version=1], [System.Int32]]", nullptr},
      {"QuarnCore.ArrayList`1[[registry.shape, Registry, Version=1]]", &TypeOf<ArrayList<Ref<Shape>>>()},
      {"QuarnCore.ArrayList`1[]]", nullptr},
      {"Registry.Square`1[[System.Int32]]", nullptr},
  };
  for (auto [name, type] : cases) EXPECT_EQ(ReflectionUtil::GetType(name), type) << name;

  // Composed names come back as they are, however deep; a hostile depth is refused.
  const char* const composed[] = {"QuarnCore.HashMap`2[[Registry.Rank],[QuarnCore.ArrayList`1[[System.Single[,]]]]]",
                                  "Registry.Square[,,]", "System.Int32[][]", "QuarnCore.HashMap`2"};
  for (std::string name : composed) {
    ASSERT_NE(ReflectionUtil::GetType(name), nullptr) << name;
    EXPECT_EQ(ReflectionUtil::GetType(name)->FullName(), name);
  }
  // Grows to 12 + 2 * 10000 = 20012 characters, one array level for each pair of brackets. The
  // answer has to be null and not an exhausted stack.
  std::string deep = "System.Int32";
  for (int i = 0; i < 10000; ++i) deep += "[]";
  EXPECT_EQ(ReflectionUtil::GetType(deep), nullptr);
}

TEST_F(ReflectionUtilTest, NamesFromOutsideGiveOnlyDataThatFits) {
  const Type& shape = TypeOf<Shape>();
  // The second argument is the type that the caller expects; null lets each data type through.
  EXPECT_EQ(ReflectionUtil::GetDataType("Registry.Square", &shape), &TypeOf<Square>());
  EXPECT_EQ(ReflectionUtil::GetDataType("Registry.Square", nullptr), &TypeOf<Square>());
  EXPECT_EQ(ReflectionUtil::GetDataType("Registry.Square", &TypeOf<Circle>()), nullptr);
  EXPECT_EQ(ReflectionUtil::GetDataType("Registry.Service", nullptr), nullptr);
  // An array is judged by its element, so the brackets do not make a service into data.
  EXPECT_EQ(ReflectionUtil::GetDataType("Registry.Service[]", nullptr), nullptr);
  EXPECT_EQ(ReflectionUtil::GetDataType("Registry.Rank", nullptr), &TypeOf<Rank>());
  EXPECT_NE(ReflectionUtil::GetType("Registry.Service"), nullptr);
}

TEST_F(ReflectionUtilTest, ListsInRegistryOrder) {
  const Type& shape = TypeOf<Shape>();
  // The type itself belongs to its subtypes. The flag chooses between the order of the registry
  // and that of the names.
  EXPECT_EQ(Names(ReflectionUtil::GetSubTypes(shape, false)), "Square Shape Circle ");
  EXPECT_EQ(Names(ReflectionUtil::GetSubTypes(shape, true)), "Circle Shape Square ");
  // Leaves out Shape, which can not be created. An interface may be the base too, and a class
  // without subclasses gives just itself.
  EXPECT_EQ(Names(ReflectionUtil::GetNoneVirtualSubTypes(shape, false)), "Square Circle ");
  EXPECT_EQ(Names(ReflectionUtil::GetNoneVirtualSubTypes(TypeOf<IShape>(), kModule, true)), "Circle Square ");
  EXPECT_EQ(Names(ReflectionUtil::GetNoneVirtualSubTypes(TypeOf<Circle>(), false)), "Circle ");
  EXPECT_EQ(ReflectionUtil::FindTypeFromAssembly(kModule, TypeOf<IShape>()), &TypeOf<IShape>());

  int32_t count = ReflectionUtil::GetAllTypes().Count();
  ReflectionUtil::RegistAssembly(kModule);
  EXPECT_EQ(ReflectionUtil::GetAllTypes().Count(), count);
}

TEST(Modules, ComeAfterThoseThatTheyNeedAndFillTheirHooksOnce) {
  // The modules and the text are static, because the registry and the hook still refer to them
  // after the test.
  static const Module lower{"Lower", {}};
  static std::string hooks;
  // The hook asks the registry for its own module, so the text shows whether the module was known
  // before its hook ran.
  static const Module upper{"Upper", {}, {[]() -> const Module& { return lower; }}, [] {
                              hooks += ReflectionUtil::ExistAssembly("Upper") ? "filled" : "too early";
                            }};
  ReflectionUtil::RegistAssembly(upper);
  ReflectionUtil::RegistAssembly(upper);
  // One word after two registrations shows that the hook ran once.
  EXPECT_EQ(hooks, "filled");
  const auto modules = ReflectionUtil::CurrentAssembies();
  // Lower was not registered by hand; it came in as a need of Upper and stands directly before it.
  EXPECT_EQ(modules.IndexOf(&upper), modules.IndexOf(&lower) + 1);
  EXPECT_EQ(modules[modules.Count() - 1], &upper);
}

// Only the library's own Exception becomes a text. Another error passes through and fails the
// test, and the last line stands for an action that did not throw.
std::string MessageOf(const std::function<void()>& action) {
  try {
    action();
  } catch (const Exception& error) {
    return error.Message();
  }
  return "no error";
}

TEST_F(ReflectionUtilTest, Creates) {
  Any side[] = {3};
  EXPECT_EQ(ReflectionUtil::CreateInterface<Shape>("registry.square")->Corners(), 4);
  EXPECT_EQ(ReflectionUtil::CreateInterface<Square>(TypeOf<Square>(), side)->side, 3);
  EXPECT_THROW(ReflectionUtil::CreateInterface<Circle>("Registry.Square"), InvalidCastError);

  Any negative[] = {-1};
  // The value 3 would fit, but an int64_t is not converted to the int32_t that the constructor and
  // the array length take.
  Any wide[] = {int64_t{3}};
  EXPECT_EQ(MessageOf([&] { ReflectionUtil::CreateInstance("Registry.None"); }), "Can not find type : Registry.None");
  // The constructor's own message stays in front, and the name of the type is added behind it.
  EXPECT_EQ(MessageOf([&] { ReflectionUtil::CreateInstance("Registry.Square", negative); }),
            "a negative side : Registry.Square");
  for (const Type* type : {&TypeOf<Square>(), &TypeOf<Array<int32_t>>()}) {
    EXPECT_TRUE(MessageOf([&] { ReflectionUtil::CreateInstance(*type, wide); }).ends_with(" : " + type->FullName()));
  }
  EXPECT_TRUE(MessageOf([&] { ReflectionUtil::CreateInstance(TypeOf<Shape>()); }).ends_with(" : Registry.Shape"));

  EXPECT_EQ(ReflectionUtil::CreateInstance(TypeOf<Array<int32_t>>(), side).As<Ref<Array<int32_t>>>()->Length(), 3);
  Any lengths[] = {2, 3};
  Any grid = ReflectionUtil::CreateInstance(ReflectionUtil::GetArrayType(TypeOf<double>(), 2), lengths);
  const ListOps& cells = *grid.GetType()->List();
  // The count covers all 2 * 3 = 6 cells, while length with index 1 gives the second dimension.
  // The cells are numbered through, so index 5 is the last one, and a new grid holds zeros.
  EXPECT_EQ(cells.count(grid.Address()), 6);
  EXPECT_EQ(cells.length(grid.Address(), 1), 3);
  EXPECT_EQ(cells.get(grid.Address(), 5), Any(0.0));
}

TEST_F(ReflectionUtilTest, ThreadsShareOneRecordOfEachType) {
  const std::string names[] = {"QuarnCore.HashMap`2[[System.Int64],[Registry.Circle]]", "Registry.Circle[]",
                               "QuarnCore.ArrayList`1[[Registry.Circle[]]]"};
  // One row for each of four threads. A thread writes only to its own row, so the results need no
  // lock.
  std::array<std::array<const Type*, 3>, 4> found;
  std::vector<std::thread> threads;
  for (auto& mine : found) {
    threads.emplace_back([&] {
      for (size_t i = 0; i < 3; ++i) mine[i] = ReflectionUtil::GetType(names[i]);
      // Brings the type infos into the same race; no result is kept, it only has to pass without a
      // failure.
      DynamicTypeFactory::Instance().GetTypeInfo(TypeOf<Square>())->GetField("side")->DynamicType();
    });
  }
  for (std::thread& thread : threads) thread.join();
  // Equal addresses show that threads which ask for a new composed type at the same time still get
  // one record.
  for (const auto& mine : found) EXPECT_EQ(mine, found[0]);
  EXPECT_NE(found[0][2], nullptr);
}

TEST_F(ReflectionUtilTest, CallsStaticMethodsByText) {
  // The sample classes belong to another module than kModule, so the fixture has not registered
  // them.
  ReflectionUtil::RegistAssembly(Samples::SampleTypes());
  Any three[] = {3};
  EXPECT_EQ(ReflectionUtil::CallStaticMethod<int32_t>("Samples.Unit;Twice", three), 6);
  EXPECT_TRUE(ReflectionUtil::CallStaticMethod("Samples.None;Twice", three).IsNull());
  // A text without a method gives an empty value like an unknown class, whereas a method that gets
  // arguments it can not use throws.
  EXPECT_TRUE(ReflectionUtil::CallStaticMethod("Samples.Unit", three).IsNull());
  EXPECT_THROW(ReflectionUtil::CallStaticMethod("Samples.Unit;Sum", three), InvalidCastError);  // it needs a unit

  // The class and the method are divided by a semicolon, and a list of parameter types may follow.
  // If it does, it must fit exactly: Twice takes one System.Int32, so empty parentheses and
  // System.Int64 find nothing, and neither does a list that is not closed.
  const std::pair<const char*, bool> cases[] = {
      {"Samples.Unit;Twice", true},
      {"Samples.Unit;Twice(System.Int32)", true},
      {"Samples.Hero;Age()", true},
      {"Samples.Unit;Twice()", false},
      {"Samples.Unit;Twice(System.Int64)", false},
      {"Samples.Unit;Twice(System.Int32", false},
      {"Samples.Unit;Twice(", false},
      {"Samples.Unit;", false},
      {";Twice", false},
      {"Samples.None;Twice", false},
  };
  for (auto [text, found] : cases) EXPECT_EQ(ReflectionUtil::GetStaticMethod(text) != nullptr, found) << text;

  EXPECT_EQ(ReflectionUtil::ExistAssembly("Registry, Version=1"), &kModule);
  // The name needs its version and its exact case here.
  EXPECT_EQ(ReflectionUtil::ExistAssembly("registry"), nullptr);
}

TEST_F(ReflectionUtilTest, ContainersTakeOnlyTheirElements) {
  Any texts = ReflectionUtil::CreateGenericArrayList(TypeOf<std::string>());
  const ListOps& list = *texts.GetType()->List();
  // The operations take untyped values and check them against the element type at run time; a
  // refused value is not added, so the count below stays at 1.
  list.add(texts.Address(), "a");
  EXPECT_THROW(list.add(texts.Address(), 1), InvalidCastError);
  EXPECT_EQ(list.count(texts.Address()), 1);

  // A list that a described field names is that field's own type.
  auto shapes = ReflectionUtil::CreateGenericArrayList(TypeOf<Shape>()).As<Ref<ArrayList<Ref<Shape>>>>();
  EXPECT_EQ(shapes->Count(), 0);

  const Type* arguments[] = {&TypeOf<Shape>()};
  // The bare definition has no element type yet. With one argument it leads to the same record as
  // the program's own type, without any it throws.
  const Type& definition = *ReflectionUtil::GetType("QuarnCore.ArrayList`1");
  EXPECT_EQ(ReflectionUtil::CreateGenericInstance(definition, arguments).GetType(), &TypeOf<ArrayList<Ref<Shape>>>());
  EXPECT_THROW(ReflectionUtil::CreateGenericInstance(definition, {}), ArgumentError);

  // So is one that only the program's code mentions, although its name was asked for first.
  Any circles = ReflectionUtil::CreateGenericHashMap(TypeOf<Rank>(), TypeOf<Circle>());
  EXPECT_EQ((circles.As<Ref<HashMap<Rank, Ref<Circle>>>>()->Count()), 0);

  // No class has such a map, yet it can be made.
  Any ranks = ReflectionUtil::CreateGenericHashMap(TypeOf<Rank>(), TypeOf<Shape>());
  const MapOps& map = *ranks.GetType()->Map();
  map.add(ranks.Address(), Rank::High, New<Square>());
  EXPECT_EQ(map.get(ranks.Address(), Rank::High).As<Ref<Shape>>()->Corners(), 4);
  // A missing key gives an empty value and does not throw.
  EXPECT_TRUE(map.get(ranks.Address(), Rank::Low).IsNull());
  EXPECT_THROW(map.add(ranks.Address(), Rank::High, nullptr), DuplicateKeyError);
  // 2 is the number behind Rank::High, but a plain number is not taken for a key of the enum type.
  EXPECT_THROW(map.put(ranks.Address(), 2, New<Square>()), InvalidCastError);
  EXPECT_THROW(map.put(ranks.Address(), Rank::Low, New<Service>()), InvalidCastError);
  // None of the three refused calls has left an entry behind.
  EXPECT_EQ(map.count(ranks.Address()), 1);
}

TEST_F(ReflectionUtilTest, ANameWithItsModuleIsExact) {
  // The version may be left out here, but the case of the class has to fit. That differs from an
  // argument in brackets, where registry.shape with its module is still found.
  EXPECT_EQ(ReflectionUtil::GetType("Registry.Square,Registry"), &TypeOf<Square>());
  EXPECT_EQ(ReflectionUtil::GetType("registry.square,Registry"), nullptr);
  EXPECT_EQ(ReflectionUtil::GetType("Registry.Square,Other"), nullptr);
}

TEST_F(ReflectionUtilTest, AFloodOfContainerNamesDoesNotStopLaterData) {
  const auto flood = [] {
    for (int i = 0; i < 6000; ++i) {
      std::string name = "System.Int32";
      // The low 13 bits of i choose the brackets of 13 levels. 2^13 = 8192 is more than 6000, so
      // no two names are equal; i = 1 gives one [] and then twelve times [,].
      for (int bit = 0; bit < 13; ++bit) name += i >> bit & 1 ? "[]" : "[,]";
      ReflectionUtil::GetDataType(name, nullptr);
    }
    const Type* later = ReflectionUtil::GetDataType("System.UInt16[,,][]", nullptr);
    // Rank 1 belongs to the last pair of brackets. _Exit leaves at once without running
    // destructors or exit handlers, and the code 0 tells the parent that the later name was found.
    std::_Exit(later && later->Rank() == 1 ? 0 : 1);
  };
  EXPECT_EXIT(flood(), testing::ExitedWithCode(0), "");  // records stay, so in a process of its own
}

TEST_F(ReflectionUtilTest, ValuesHaveTheirOwnText) {
  struct Named : Object {
    std::string ToString() const { return "my own"; }
    const Type& RuntimeType() const override { return TypeOf<Named>(); }
    // A local class can not have member templates, so this Describe names the builder type instead
    // of taking it as a parameter.
    static void Describe(TypeBuilder& d) { d.Class("Registry.Named", Base<Object>); }
  };
  const auto rank = static_cast<Rank>(TypeOf<Rank>().EnumValues()[0].Value);
  EXPECT_EQ(FormatText("{0}", rank), TypeOf<Rank>().EnumValues()[0].Name);
  // A character prints as itself and not as its number. An object with its own ToString uses that,
  // and Square, which has none, gives the full name of its type.
  EXPECT_EQ(FormatText("{0} {1} {2} {3}", Any(u'x'), Any(Decimal(int64_t{12})), Any(New<Named>()), Any(New<Square>())),
            "x 12 my own Registry.Square");
}

}  // namespace
}  // namespace QuarnCore::Reflection
