/*
 * Binds a small zoo of C++ classes to Lua and runs short scripts against it, comparing their
 * results or error texts with expected strings. BindZoo declares the classes, and the fixture
 * makes a fresh machine with them for each test. Run turns whatever a chunk returns, or the error
 * it raises, into one line of text. Errors raised inside callbacks take another path: the
 * machine's Error handler collects them in errors while the calling code goes on. Animal::alive
 * counts living animals, which lets the last tests check ownership.
 */
#include "lua/binder.h"

#include <gtest/gtest.h>

#include "core/collections/array.h"
#include "core/collections/array_list.h"
#include "core/collections/hash_map.h"
#include "lua/script_error.h"

using namespace QuarnCore;

namespace {

struct Point {
  Point(float x, float y) : x(x), y(y) {}
  float x, y;
  bool operator==(const Point&) const = default;
};

enum class Mood : uint8_t { Calm, Angry = 7 };

// Feed passes shared_from_this to the callback, so an Animal must be owned by a shared pointer
// when it is fed.
struct Animal : std::enable_shared_from_this<Animal> {
  explicit Animal(std::string name) : Name(std::move(name)) { ++alive; }
  virtual ~Animal() { --alive; }

  virtual std::string Speak(int32_t times) const { return Name + " x" + std::to_string(times); }
  std::string Speak(const std::string& word) const { return Name + ": " + word; }
  void SetAge(int32_t age) {
    // The check comes before the assignment, so a refused age leaves the old one. OnAged is raised
    // after it, so a handler that reads Age sees the new value.
    if (age < 0) throw ArgumentOutOfRangeError("age below 0");
    age_ = age;
    OnAged(age);
  }
  int32_t Age() const { return age_; }
  // In scripts the reference parameter becomes a second result: key 1 gives true and "one",
  // another key gives false and nil.
  bool TryFind(int64_t key, Text& found) {
    found = key == 1 ? Text("one") : std::nullopt;
    return key == 1;
  }

  std::string Name;
  Mood mood = Mood::Calm;
  Any data;
  Point place{0, 0};
  std::function<int32_t(Ref<Animal>, int32_t)> onFeed;
  Event<int32_t> OnAged;

  static inline int alive = 0;
  // Text can be null, so a script may set it to nil. Dog and Animal share this one variable.
  static inline Text motto = "none";

 private:
  int32_t age_ = 0;
};

struct Dog : Animal {
  using Animal::Animal;
  // In C++ this override hides Speak with a word for a Dog. Scripts still reach that form, because
  // both are bound on Zoo.Animal.
  std::string Speak(int32_t) const override { return Name + " barks"; }
  // Tells a missing list (-1) from an empty one (0), so the tests can see which of the two a
  // script passed.
  int32_t Fetch(Ref<ArrayList<int32_t>> items) const { return items ? items->Count() : -1; }
};

// Hidden is never bound, and the return type says just Animal. Scripts can still call Fetch on the
// result, so the binder must look at the real object and find Dog, its nearest bound base.
Ref<Animal> MakeHidden() {
  struct Hidden : Dog {
    using Dog::Dog;
  };
  return New<Hidden>("hidden");
}

// Can't be copied, so scripts see the cage's own.
struct Lock {
  std::unique_ptr<int32_t> number = std::make_unique<int32_t>(5);
  int32_t Number() const { return *number; }
};
struct Cage {
  Lock lock;
};

// Bound through its own description instead of by hand, so names, fields and the method Twice come
// from Describe. The dots in the name become nested tables in Lua.
struct Item : Object {
  int32_t id = 5;
  Text title;
  Ref<ArrayList<std::string>> tags;
  double weight = 1.5;

  int32_t Twice(int32_t n) { return n * 2; }

  const Type& RuntimeType() const override { return TypeOf<Item>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("Game.Items.Item", Base<Object>);
    d.Field("id", &Item::id);
    d.Field("title", &Item::title);
    d.Field("tags", &Item::tags);
    d.Field("weight", &Item::weight);
    d.Method("Twice", &Item::Twice);
  }
};

void BindZoo(Lua::Binder& binder) {
  // No __eq is bound. Scripts compare two points by value all the same, which uses operator== of
  // the C++ type.
  binder.Struct<Point>("Zoo.Point")
      .Constructor([] {
        return Point{0, 0};
      })
      .Constructor([](float x, float y) {
        return Point{x, y};
      })
      .Field("x", &Point::x)
      .Field("y", &Point::y)
      .Method("__add", [](const Point& a, const Point& b) {
        return Point{a.x + b.x, a.y + b.y};
      });
  // The derived class comes first on purpose.
  binder.Class<Dog, Animal>("Zoo.Dog").Constructor<std::string>().Method("Fetch", &Dog::Fetch);
  // The casts pick one overload of Speak each, and two methods under one name make the call choose
  // by its arguments. Self returns a reference, which must come back to the script as the object
  // it already holds. Count takes the raw arguments, so it also counts nils. Population has no
  // setter and LEGS is a constant, so assigning to either is an error.
  binder.Class<Animal>("Zoo.Animal")
      .Constructor<std::string>()
      .Method("Speak", static_cast<std::string (Animal::*)(int32_t) const>(&Animal::Speak))
      .Method("Speak", static_cast<std::string (Animal::*)(const std::string&) const>(&Animal::Speak))
      .Method("TryFind", &Animal::TryFind)
      .Method("Self", [](Animal& self) -> Animal& { return self; })
      .Method("Feed", [](Animal& self, int32_t food) { return self.onFeed(self.shared_from_this(), food); })
      .Property("Age", &Animal::Age, &Animal::SetAge)
      .Field("Name", &Animal::Name)
      .Field("mood", &Animal::mood)
      .Field("data", &Animal::data)
      .Field("place", &Animal::place)
      .Field("onFeed", &Animal::onFeed)
      .Event("OnAged", &Animal::OnAged)
      .Static("Hidden", &MakeHidden)
      .Static("Count", [](Lua::Arguments& arguments) { arguments.Return(arguments.Count()); })
      .StaticField("motto", &Animal::motto)
      .StaticProperty("Population", [] { return Animal::alive; })
      .Constant("LEGS", 4);
  // Lock can't be copied, so reading lock from a cage must refer into that cage and keep it alive.
  binder.Class<Lock>("Zoo.Lock").Property("Number", &Lock::Number);
  binder.Class<Cage>("Zoo.Cage").ReadOnly("lock", &Cage::lock).Static("Make", [] { return Cage(); });
  binder.Described<Item>();
}

class BinderTest : public testing::Test {
 protected:
  // The handler writes to errors, which is declared before machine. It therefore exists when the
  // machine starts and outlives it, so errors reported during closing still have a place to go.
  BinderTest() : machine({.Error = [this](const std::string& text) { errors.push_back(text); }}) {
    machine.Bind(&BindZoo);
  }

  // The text of what a chunk returns, or of its error.
  std::string Run(const std::string& code) {
    try {
      // Clears what an earlier Run left, so an old result can't be taken for the new one.
      machine.SetGlobal("result", Any());
      // The chunk becomes the body of an inner function. table.pack keeps the number of its
      // results in n, so nils at the end are shown too, and tostring makes them fit for
      // table.concat. The wrapper adds no line break before the code, so line numbers in errors
      // are those of the code itself. The "=" makes Lua show the chunk's name as plain "test".
      machine
          .Load(
              "result = table.concat((function(...) local t = table.pack(...) for i = 1, t.n do t[i] = "
              "tostring(t[i]) end return t end)((function() " +
                  code + " end)()), ' ')",
              "=test")
          ->Call({});
      return machine.GetGlobal("result").As<std::string>();
    } catch (const Lua::ScriptError& error) {
      return error.Message();
    }
  }

  std::vector<std::string> errors;
  Lua::Machine machine;
};

struct Case {
  const char* code;
  const char* result;
};

TEST_F(BinderTest, ShowsClasses) {
  // A table passed to Fetch becomes a list, and table.pack() with n = 0 counts as an empty one.
  // Reading place gives a copy, so setting x to 9 there leaves 1. In ('2px'):gsub the text '2' is
  // followed by a count, making three arguments, and the form with two drops the last. Lists count
  // from 0, which makes tags[1] 'y'. Assigning mine on Zoo.Dog stores it there and not on
  // Zoo.Animal.
  const Case cases[] = {
      {"return Zoo.Animal('Tom'):Speak(2)", "Tom x2"},
      {"return Zoo.Animal('Tom'):Speak('hi')", "Tom: hi"},
      {"return Zoo.Dog('Rex'):Speak(2), Zoo.Dog('Rex'):Speak('hi')", "Rex barks Rex: hi"},
      {"return Zoo.Dog('Rex'):Fetch({4, 5}), Zoo.Dog('Rex'):Fetch()", "2 -1"},
      {"return Zoo.Animal.Hidden():Fetch({}), Zoo.Dog('Rex'):Fetch(table.pack())", "0 0"},
      {"local a = Zoo.Animal('Tom') a.Age = 3 a.Name = 'Tim' return a.Age, a.Name, a.unknown", "3 Tim nil"},
      {"local a = Zoo.Animal('Tom') a.mood = 7 return a.mood", "7"},
      {"local a = Zoo.Animal('Tom') return a:TryFind(1), a:TryFind(2)", "true false nil"},
      {"local a = Zoo.Animal('Tom') return a:Self() == a, Zoo.Animal('Tom') == a", "true false"},
      {"local a = Zoo.Dog('Tom') a.data = a return a.data == a, rawequal(a.data, a)", "true true"},
      {"local a = Zoo.Dog('Tom') a.place = Zoo.Point(1, 2) a.place.x = 9 return a.place.x, a.place == Zoo.Point(1, 2)",
       "1.0 true"},
      {"return (Zoo.Point(1, 2) + Zoo.Point(3, 4)).y, Zoo.Point(1, 2) == Zoo.Dog('x')", "6.0 false"},
      // Only the longest form ignores values.
      {"return Zoo.Point().y, Zoo.Point('1', '2').y, Zoo.Point(1, ('2px'):gsub('px', '')).y", "0.0 2.0 2.0"},
      {"return Zoo.Animal.LEGS, Zoo.Dog.LEGS, Zoo.Dog.motto, Zoo.Animal.Count(nil, 1, nil)", "4 4 none 3"},
      {"local lock = Zoo.Cage.Make().lock collectgarbage() collectgarbage() return lock.Number", "5"},
      {"Zoo.Dog.motto = nil return Zoo.Animal.motto", "nil"},
      {"local a, f = Zoo.Animal('Tom'), function() end a.onFeed = f return a.onFeed == f, Zoo.Animal('Tim').onFeed",
       "true nil"},
      {"Zoo.Dog.mine = 5 return Zoo.Dog.mine, Zoo.Animal.mine", "5 nil"},
      {"local i = Game.Items.Item() i.title = 'a' i.tags = {'x', 'y'} i.weight = 2 "
       "return i.id, i.title, i.tags.Count, i.tags[1], i.weight, i:Twice(21)",
       "5 a 2 y 2.0 42"},
  };
  for (const Case& each : cases) EXPECT_EQ(Run(each.code), each.result) << each.code;
}

TEST_F(BinderTest, ReportsWrongUseWithFileAndLine) {
  // Argument numbers leave out the object before the colon, so the first value is #1. 1 << 40 is a
  // valid Lua integer but too large for int32_t. The table with gaps has the keys 1 to 5 and
  // powers of two up to 1 << 30, so # may answer with a far border, and the length alone does not
  // prove a list. Keys such as 0 or first are refused rather than dropped.
  const Case cases[] = {
      {"\nreturn Zoo.Animal('Tom'):Feed('much')", "test:2: bad argument #1 to 'Feed' (number expected, got text)"},
      {"return Zoo.Animal('Tom'):Feed(1.5)",
       "test:1: bad argument #1 to 'Feed' (number has no integer representation)"},
      {"return Zoo.Animal('Tom'):Feed(1 << 40)", "test:1: bad argument #1 to 'Feed' (number does not fit 32 bits)"},
      {"return Zoo.Animal('Tom').Feed(1)",
       "test:1: calling 'Feed' on a wrong object (Zoo.Animal expected, got number)"},
      {"return Zoo.Animal('Tom').Speak(1)",
       "test:1: calling 'Speak' on a wrong object (Zoo.Animal expected, got number)"},
      {"return Zoo.Dog.Fetch(Zoo.Point(1, 2))", "test:1: attempt to call a nil value (field 'Fetch')"},
      {"return Zoo.Dog('x').Fetch(Zoo.Animal('y'))",
       "test:1: calling 'Fetch' on a wrong object (Zoo.Dog expected, got Zoo.Animal)"},
      {"return Zoo.Animal('Tom').Feed(io.stdout)",
       "test:1: calling 'Feed' on a wrong object (Zoo.Animal expected, got userdata)"},
      {"return Zoo.Animal('Tom'):Speak({}, 1)", "test:1: no form of 'Speak' takes (table, number)"},
      {"local i = Game.Items.Item() i.tags = {'x'} return Zoo.Animal('Tom'):Speak(i.tags, 1)",
       "test:1: no form of 'Speak' takes (list, number)"},
      {"return Zoo.Point(1).y", "test:1: no form of 'Zoo.Point' takes (number)"},
      {"Zoo.Animal('Tom').Age = -1", "test:1: age below 0"},
      {"Zoo.Animal('Tom').Agee = 1", "test:1: 'Zoo.Animal' has no member 'Agee' that can be set"},
      {"Zoo.Dog.Population = 5", "test:1: 'Zoo.Dog' has no member 'Population' that can be set"},
      {"Zoo.Animal.LEGS = 5", "test:1: 'Zoo.Animal' has no member 'LEGS' that can be set"},
      {"return Zoo.Animal()", "test:1: bad argument #1 to 'Zoo.Animal' (text expected, got no value)"},
      {"local t = {} for i = 0, 30 do t[1 << i] = i end for i = 1, 5 do t[i] = i end return Zoo.Dog('x'):Fetch(t)",
       "test:1: bad argument #1 to 'Fetch' (the table has gaps)"},
      {"return Zoo.Dog('x'):Fetch({[0] = 1, 2})",
       "test:1: bad argument #1 to 'Fetch' (a list is written {a, b}, and its table counts from 1)"},
      {"return Zoo.Dog('x'):Fetch({first = 1})",
       "test:1: bad argument #1 to 'Fetch' (a list is written {a, b}, and its table counts from 1)"},
      {"return Zoo.Dog('x'):Fetch({'a'})",
       "test:1: bad argument #1 to 'Fetch' (in the table: number expected, got text)"},
      {"local i = Game.Items.Item() i.tags = {'x'} return i.tags[1]", "test:1: Index was out of range."},
  };
  for (const Case& each : cases) EXPECT_EQ(Run(each.code), each.result) << each.code;
}

TEST_F(BinderTest, CallsBack) {
  EXPECT_EQ(Run(R"(
      local a, log = Zoo.Animal('Tom'), {}
      local function note(age) log[#log + 1] = age end
      a:OnAged('+', note)
      a:OnAged('+', function(age) error('boom') end)
      a.Age = 1
      a:OnAged('-', note)
      a.Age = 2
      a.onFeed = function(who, food) return who == a and food * 2 end
      return #log, log[1], a:Feed(21))"),
            "1 1 42");
  auto first = New<Animal>("a"), second = New<Animal>("b");
  // Stores two script functions in separate std::function objects, so they can be compared from
  // C++. It captures first and second by reference, so both must live as long as scripts may call
  // it.
  machine.SetGlobal("both", Any(New<Lua::HostFunction>([&](Lua::Arguments& arguments) {
                      first->onFeed = arguments.Get<decltype(first->onFeed)>(0);
                      second->onFeed = arguments.Get<decltype(first->onFeed)>(1);
                    })));
  Run("local f = function() end both(f, f)");
  EXPECT_TRUE(Lua::SameCallback(first->onFeed, second->onFeed));
  Run("both(function() end, function() return 1 end)");
  EXPECT_FALSE(Lua::SameCallback(first->onFeed, second->onFeed));
  // The failing handler ran for age 1 and for age 2. Neither error stopped the script or the
  // assignment to Age.
  ASSERT_EQ(errors.size(), 2u);
  EXPECT_TRUE(errors[0].starts_with("test:5: boom\nstack traceback:\n")) << errors[0];
}

TEST_F(BinderTest, KeepsObjectsAliveAsLongAsScriptsDo) {
  machine.DoString("a = Zoo.Animal('Tom') a.onFeed = function() return 1 end");
  // From here C++ owns a share of the animal, which must keep it alive after the script has
  // dropped its own.
  Any animal = machine.GetGlobal("a");
  machine.DoString("a = nil collectgarbage()");
  // The counter is shared by all tests in the process, so an exact 1 requires that earlier tests
  // have let go of their animals.
  EXPECT_EQ(Animal::alive, 1);
  animal = Any();
  machine.DoString("collectgarbage()");
  EXPECT_EQ(Animal::alive, 0);
}

TEST_F(BinderTest, EndsRunawayRecursion) {
  // Each Feed enters C++, which calls the script again, until the stack is used up. The error goes
  // to the handler, the innermost callback returns 0 in place of a result, and that 0 is handed
  // back through every level.
  EXPECT_EQ(Run("local a = Zoo.Animal('x') a.onFeed = function(who, food) return who:Feed(food + 1) end "
                "return a:Feed(1)"),
            "0");
  ASSERT_FALSE(errors.empty());
  EXPECT_NE(errors[0].find("stack overflow"), std::string::npos) << errors[0];
}

TEST_F(BinderTest, StructuresComeOutAsExtraResults) {
  struct Spot {
    float x = 0;
  };
  // Binds into a machine that already has a Zoo table, so the new class must join the existing
  // ones.
  machine.Bind([](Lua::Binder& binder) {
    // The Lua::Out parameter is not passed by the script. It comes back as a second result after
    // true, so TryGet takes just the 3.
    binder.Struct<Spot>("Zoo.Spot").Field("x", &Spot::x).Static("TryGet", [](float x, Lua::Out<Spot>& spot) {
      spot.x = x;
      return true;
    });
  });
  EXPECT_EQ(Run("local ok, spot = Zoo.Spot.TryGet(3) return ok, spot.x"), "true 3.0");
}

TEST_F(BinderTest, ACallKeepsItsObjectAlive) {
  // Static because a member function of a local class can't use the ordinary local variables
  // around it.
  static int alive_inside;
  struct Moth : Animal {
    using Animal::Animal;
    // Counts after the script has run, while the call is still going on. That is the moment when
    // the object could already be gone.
    void Visit(const std::function<void()>& script) {
      script();
      alive_inside = alive;
    }
  };
  machine.Bind([](Lua::Binder& binder) {
    binder.Class<Moth>("Zoo.Moth").Constructor<std::string>().Method("Visit", &Moth::Visit);
  });
  const int before = Animal::alive;
  // The script runs the finalizer of m by hand in the middle of m's own method, which gives up the
  // script's share. The call must hold a share of its own, or Visit would go on in a destroyed
  // object.
  EXPECT_EQ(Run("local m = Zoo.Moth('m') m:Visit(function() debug.getmetatable(m).__gc(m) end)"), "");
  EXPECT_EQ(alive_inside, before + 1);
  // The finalizer has already run and the call has ended, so the moth is gone without a
  // collection.
  EXPECT_EQ(Animal::alive, before);
}

}  // namespace
