/*
 * Views an object graph as a tree of named nodes that can be read, searched by path and written
 * back into the live objects. The balancing tests then compare two graphs and fill each from the
 * other, and the last test lists members by their declared type. All of them use one small
 * described type that can hold itself directly, in an array and in a map.
 */
#include <gtest/gtest.h>

#include "core/collections/array.h"
#include "data/modeling/uml_utils.h"
#include "reflection/access/reflection_util.h"
#include "reflection/text/check_code_struct.h"

namespace QuarnCore::Reflection::Modeling {
namespace {

struct Twig : Object {
  int32_t size = 0;
  Ref<Twig> next;
  Ref<Array<Ref<Twig>>> row;
  Ref<ArrayList<int32_t>> numbers;
  Ref<HashMap<std::string, Ref<Twig>>> named;
  QUARN_DESCRIBED(Twig);
};
QUARN_DESCRIBE(Twig) {
  d.Class("Tests.Twig", Base<Object>, Mark::Data);
  QUARN_FIELD(size, DescAttribute("how large"));
  QUARN_FIELD(next);
  QUARN_FIELD(row);
  QUARN_FIELD(numbers);
  QUARN_FIELD(named);
}

// Puts a null between two twigs in row and one under "none" in named, so tests can see how nulls
// are treated.
Ref<Twig> GrownTwig(int32_t numbers) {
  auto twig = New<Twig>();
  twig->row = New<Array<Ref<Twig>>>(Array<Ref<Twig>>{New<Twig>(), nullptr, New<Twig>()});
  twig->numbers = New<ArrayList<int32_t>>(Array<int32_t>(numbers));
  twig->named = New<HashMap<std::string, Ref<Twig>>>();
  twig->named->Put("some", New<Twig>());
  twig->named->Put("none", nullptr);
  return twig;
}

std::string ChildNames(const UmlNode& node) {
  std::string names;
  for (const auto& child : node.ChildNodes()) names += child->Name + " ";
  return names;
}

// Children are sorted as text, so 10 and 11 come before 2. Null items of an array or map get no
// node and the others keep their index, giving "0 2", but a null field such as next is still
// listed.
TEST(UmlDocument, NamesEveryValueAndWritesBack) {
  const auto twig = GrownTwig(12);
  const UmlDocument document(twig);
  EXPECT_EQ(ChildNames(*document.DocumentElement), "named next numbers row size ");
  EXPECT_EQ(ChildNames(*document.GetPath("row")), "0 2 ");
  EXPECT_EQ(ChildNames(*document.GetPath("named")), "some ");
  EXPECT_TRUE(ChildNames(*document.GetPath("numbers")).starts_with("0 1 10 11 2 "));
  EXPECT_FALSE(document.GetPath(""));
  EXPECT_EQ(document.GetPath("row.2.size")->GetUMLPath(";"), "row;2;size;");
  EXPECT_EQ(document.GetPath("size")->FieldDesc()->Desc, "how large");

  document.GetPath("numbers.10")->SetValue(7);
  // The new object replaces the old one under "some", and the next path lookup reaches into it.
  document.GetPath("named.some")->SetValue(GrownTwig(1));
  document.GetPath("named.some.size")->SetValue(8);
  EXPECT_EQ((*twig->numbers)[10], 7);
  EXPECT_EQ(twig->named->Get("some")->size, 8);
  // The node already has a place in the document and can't be added a second time.
  EXPECT_THROW(document.DocumentElement->AppendChild(document.GetPath("row.0")), InvalidOperationError);
}

TEST(UmlDocument, StopsAtAnObjectThatIsOnItsPath) {
  const auto first = New<Twig>(), second = New<Twig>();
  first->next = second;
  second->next = first;
  // The path next.next leads back to first, so its node is shown without children.
  EXPECT_EQ(ChildNames(*UmlDocument(first).GetPath("next.next")), "");
  EXPECT_FALSE(UmlUtils::StructEquationBalancer(first, second));
  // Undoes the loop, in which each object holds a reference to the other.
  first->next = nullptr;
}

TEST(UmlUtils, BalancingGivesEachWhatOnlyTheOtherHas) {
  const auto left = GrownTwig(2), right = GrownTwig(4);
  left->next = New<Twig>();
  left->next->size = 5;
  right->row = New<Array<Ref<Twig>>>(Array<Ref<Twig>>{New<Twig>()});
  (*right->row)[0]->next = New<Twig>();
  const auto alike = [&] {
    return UmlUtils::StructEquals(UmlUtils::ListElements(UmlDocument(left)),
                                  UmlUtils::ListElements(UmlDocument(right)));
  };
  EXPECT_FALSE(alike());
  EXPECT_TRUE(UmlUtils::StructEquationBalancer(left, right));
  EXPECT_TRUE(alike());
  // The missing object was copied, not shared, so later changes on one side don't reach the other.
  EXPECT_NE(right->next, left->next);
  EXPECT_EQ(right->next->size, 5);
  // Both sides are alike by now, so there is nothing left to fill in and the result is false.
  EXPECT_FALSE(UmlUtils::StructEquationBalancer(left, right));
}

TEST(CheckCodeStruct, ListsTheMembersThatHoldADeclaredType) {
  // Created with new and never deleted, so the module outlives its registration.
  static const Module& module = *new Module{"Tests.Twigs", {&TypeOf<Twig>}};
  ReflectionUtil::RegistAssembly(module);
  // The declared type must match exactly: row, numbers and named hold these types just as elements
  // and aren't listed.
  EXPECT_EQ(CheckCode::CheckCodeStruct(TypeOf<Twig>(), {&TypeOf<Twig>(), &TypeOf<int32_t>()}).GenInfo(),
            "Tests.Twig\n\tsize : Int32\nTests.Twig\n\tnext : Twig\n");
  EXPECT_EQ(CheckCode::CheckCodeStruct(TypeOf<Twig>(), {&TypeOf<float>()}).GenInfo(), "");
}

}  // namespace
}  // namespace QuarnCore::Reflection::Modeling
