#include "reflection/text/reports.h"

#include <gtest/gtest.h>

#include "core/collections/array_list.h"
#include "reflection/desc_attributes.h"

namespace QuarnCore {
namespace {

struct Login : Object {
  int32_t port = 80;
  std::string password = "hidden";
  std::string AccountX = "me";
  Text note;
  Ref<ArrayList<int32_t>> list = New<ArrayList<int32_t>>();

  const Type& RuntimeType() const override { return TypeOf<Login>(); }
  template <class D>
  static void Describe(D& d) {
    d.Class("Test.Outer+Inner+Login", Base<Object>);
    d.Field("port", &Login::port, Reflection::DescAttribute("the port"));
    d.Field("password", &Login::password, Mark::Secret);
    d.Field("AccountX", &Login::AccountX);
    d.Field("note", &Login::note);
    d.Field("list", &Login::list);
  }
};

TEST(Reports, FieldsOfAnObject) {
  EXPECT_EQ(CUtils::GetObjectFieldsInfo(New<Login>()),
            "AccountXme                      \n"
            "list    QuarnCore.ArrayList<int>\n"
            "password***                     \n"
            "port    80                      the port");
  EXPECT_EQ(CUtils::GetObjectFieldsInfo(Any()), "");
}

TEST(Reports, VisibleNames) {
  EXPECT_EQ(Printer::ToVisibleName(TypeOf<Login>()), "Inner.Login");
  EXPECT_EQ(Printer::ToVisibleName(TypeOf<ArrayList<int32_t>>()), "ArrayList<int>");
}

}  // namespace
}  // namespace QuarnCore
