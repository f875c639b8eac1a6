/*
 * Checks the text helpers that build reports: line layout, exception chains, joined lists and
 * maps, and the include and exclude filters. The results are compared as exact strings, so blanks,
 * line ends and separators are part of what is fixed here.
 */
#include "core/text/printer.h"

#include <gtest/gtest.h>

#include <sstream>
#include <stdexcept>

#include "core/collections/array_list.h"
#include "core/collections/hash_map.h"
#include "core/errors.h"
#include "core/text/join.h"
#include "core/text/string_filters.h"
#include "core/values.h"

namespace QuarnCore {
namespace {

// With 16, four blanks and the 12 characters of [Object Pool fill 16 columns. With 4, the longer
// name is printed whole rather than cut. A separator of length 0 still ends its line.
TEST(Printer, LineShapes) {
  std::ostringstream output;
  Printer::PrintTitle(output, "Object Pool", "Alloc Infomation", "", 16);
  Printer::PrintLine(output, "a long name", 5, "> ", 4, " ms");
  Printer::PrintLineSeparator(output, 3);
  Printer::PrintLineSeparator(output, 0);
  EXPECT_EQ(output.str(), "    [Object Pool : Alloc Infomation]\n> a long name = 5 ms\n---\n\n");
}

// The chain is built from the inside out and printed from the outside in. A std::runtime_error
// carries no cause of its own, so the walk stops there. Type names appear with dots between the
// namespaces.
TEST(Printer, StackTraceFollowsTheCauses) {
  auto inner = std::make_exception_ptr(std::runtime_error("cause"));
  IOError outer("no file", std::make_exception_ptr(ArgumentError("bad", inner)));
  auto name = [](const std::exception& err, std::ostream& output) { output << err.what() << ';'; };
  EXPECT_EQ(Printer::FullStackTrace(outer, name), "no file;bad;cause;");

  std::string trace = Printer::FullStackTrace(outer);
  EXPECT_TRUE(trace.starts_with("Exception : QuarnCore.IOError : no file\n")) << trace;
  EXPECT_TRUE(trace.ends_with("\nInnerException : std.runtime_error : cause\n")) << trace;
}

// Null items give empty text but keep their separator. With a prefix and suffix, a list puts the
// separator inside the closing mark, as in [1,][2], while a map puts it outside.
TEST(Join, ListsAndMaps) {
  using CUtils::ListToString;
  ArrayList<Text> list{Text("x"), Text(), Text("y")};
  EXPECT_EQ(ListToString(list, ","), "x,,y");
  EXPECT_EQ(ListToString(ArrayList<int>{1, 2}, ",", "[", "]"), "[1,][2]");
  EXPECT_EQ(ListToString(
                list, [](const Text& text) { return text.value_or("none"); }, "-"),
            "x-none-y");
  EXPECT_EQ(CUtils::ArrayToString(Ref<ArrayList<int>>(), ","), "");

  HashMap<std::string, int> map;
  map.Put("b", 1);
  map.Put("a", 2);
  EXPECT_EQ(CUtils::MapToString(map, "=", ";", "<", ">"), "<b=1>;<a=2>");
}

// Semicolons split the rules, and empty ones are skipped. A minus rule refuses what it matches,
// even if a plus rule matches too: datax fails although data is found. A rule without a sign works
// as a plus. Without plus rules, whatever is not refused passes.
TEST(StringFilters, Accept) {
  struct Case {
    const char* pattern;
    const char* text;
    bool accepted;
  };
  for (const Case& c :
       {Case{"+\\.png$;+\\.jpg$;-\\.bmp$", "a.png", true}, Case{"+\\.png$;+\\.jpg$;-\\.bmp$", "a.bmp", false},
        Case{"+\\.png$;+\\.jpg$;-\\.bmp$", "a.txt", false}, Case{"-\\.svn", "a/.svn/b", false},
        Case{"-\\.svn", "a.txt", true}, Case{"data;;-x", "datax", false}, Case{"data;;-x", "other", false},
        Case{"data;;-x", "data1", true}, Case{"", "any", true}, Case{"+\\.PNG$", "a.png", false},
        Case{"^中.$", "中文", true}}) {
    EXPECT_EQ(StringFilters(c.pattern).Accept(c.text), c.accepted) << c.pattern << " " << c.text;
  }
  // A broken expression is reported by the constructor, before a text is tested.
  EXPECT_THROW(StringFilters("+ok;-(open"), ArgumentError);
  EXPECT_TRUE(StringFilters::Usage().starts_with("格式：\r\n"));
  EXPECT_TRUE(StringFilters::Usage().ends_with("所有.bmp文件)"));
}

}  // namespace
}  // namespace QuarnCore
