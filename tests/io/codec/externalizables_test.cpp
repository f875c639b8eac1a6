/*
 * Round-trips a class whose fields are stored as pairs of name and tagged value, and checks
 * containers that wrap a collection. Fields that weren't written keep the reader's defaults, while
 * a stored none is an error.
 */
#include "io/codec/externalizables.h"

#include <gtest/gtest.h>

#include "../helpers.h"
#include "../samples.h"

namespace QuarnCore::IO {
namespace {

struct Bookmark : AutoExternalizable {
  int32_t page = 1;
  // A default other than none lets a test tell a skipped field from one that was read as none.
  Text title = "untitled";
  Samples::Point place;

  const Type& RuntimeType() const override { return TypeOf<Bookmark>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("Samples.Bookmark", Base<AutoExternalizable>);
    d.Field("page", &Bookmark::page);
    d.Field("title", &Bookmark::title);
    d.Field("place", &Bookmark::place);
  }
};

TEST(AutoExternalizable, LeavesOutWhatIsNoneOrHasNoTaggedForm) {
  Wires wires;
  Bookmark written, read;
  written.page = 7;
  written.title = std::nullopt;
  written.place = {1, 2};
  written.WriteExternal(wires.output);
  read.ReadExternal(wires.Rewound());
  EXPECT_TRUE(wires.IsReadWhole());
  EXPECT_EQ(read.page, 7);
  EXPECT_EQ(read.title, "untitled");
  EXPECT_EQ(read.place, Samples::Point());
}

TEST(AutoExternalizable, AValueThatIsNoneFailsTheRead) {
  Wires wires;
  wires.output.PutUTF("title");
  // The normal writer leaves such a field out, so the pair of name and none is put together by
  // hand.
  wires.output.PutData(Any());
  EXPECT_EQ(FailureOf([&] { Bookmark().ReadExternal(wires.Rewound()); }),
            "Can not read field 'title' in 'Samples.Bookmark'");
}

template <class Container>
struct Unstored : Container {
  using Container::Container;
  // These overrides only make the container concrete; nothing in the test stores it.
  void WriteExternal(IOutputStream&) const override {}
  void ReadExternal(IInputStream&) override {}
  const Type& RuntimeType() const override { return TypeOf<IExternalizable>(); }
};

TEST(SerializableContainers, ShareWhatTheyWrapAndKnowAPairByItsKey) {
  const auto items = New<ArrayList<int32_t>>();
  Unstored<SerializableList<int32_t>> list(items);
  list.Add(4);
  items->Add(5);
  Array<int32_t> copy(3);
  list.CopyTo(copy, 1);
  EXPECT_EQ(copy[2], 5);
  // Two elements from index 2 would need four places, and the array has three. From index 1 they
  // just fit.
  EXPECT_THROW(list.CopyTo(copy, 2), ArgumentError);

  Unstored<SerializableDictionary<int32_t, int32_t>> map;
  map.Add({1, 10});
  EXPECT_TRUE(map.ContainsValue(10));
  // Only the key counts: {1, 99} is found and removed although the stored value is 10.
  EXPECT_TRUE(map.Contains({1, 99}));
  EXPECT_TRUE(map.Remove({1, 99}));
  EXPECT_EQ(map.Count(), 0);
}

}  // namespace
}  // namespace QuarnCore::IO
