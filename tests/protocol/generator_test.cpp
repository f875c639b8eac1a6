/*
 * Runs small schemas through the generator and checks either pieces of the C++ text it makes or
 * the exact complaint it raises. MadeOf does the work for the tests: it writes the schema to a
 * temporary file, reads and checks it, and returns header and source as one string, or the error.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "emit.h"

namespace ProtocolTool {

namespace {

// The header and source that are made of the lines, or the complaint without the file's name.
std::string MadeOf(const std::string& lines) {
  // The process id keeps test processes that run side by side from writing the same file.
  const std::string file = testing::TempDir() + "schema_" + std::to_string(getpid());
  std::ofstream(file) << "namespace Tabrine.Core.Protocol.Client\n" << lines << "\n";
  Schema schema;
  std::string made;
  try {
    schema.Read(file, "sample");
    schema.Check();
    made = MakeHeader(schema, schema.Themes()[0]) + MakeSource(schema, schema.Themes()[0]);
  } catch (const SchemaError& error) {
    // The message has to start with the file's path; skipping that many characters leaves text
    // such as ":2: A: ...".
    made = error.what() + file.size();
  }
  std::filesystem::remove(file);
  return made;
}

TEST(Generator, BuildsStartingValues) {
  const std::string made = MadeOf("A 1 { days Array<S32> = new(5); name UTF = \"x\"; level S32 = -2 }");
  for (const char* part : {"days(New<Array<int32_t>>(5))", "name = \"x\";", "level = -2;"}) {
    EXPECT_NE(made.find(part), std::string::npos) << part;
  }
}

TEST(Generator, NamesTheLineOfAStartingValueThatItCanNotBuild) {
  for (const std::string field : {"List<S32> = emtpy", "List<S32> = new(5)", "Array<S32> = new(x)", "UTF = x",
                                  "U8 = 256", "S32 = 1.5", "Bool = 1", "DateTime = 0", "A = empty"}) {
    // The complaint repeats the value as written: "U8 = 256" gives "256".
    EXPECT_EQ(MadeOf("A 1 { f " + field + " }\n  CODE = 1 \"a\""),
              ":2: A: f can't start as " + field.substr(field.find("= ") + 2));
  }
}

TEST(Generator, NamesTheLineOfAFieldThatCanNotTravelOrThatTheClassHasAlready) {
  EXPECT_EQ(MadeOf("A\nB 2 { a Map<S32, List<A>> }"), ":3: B: a can't travel, as A has no id");
  EXPECT_EQ(MadeOf("A\nB { a A }\nC 3 : B"), ":4: C: a can't travel, as A has no id");
  EXPECT_EQ(MadeOf("A 1 : Request { id S32 }\nB 2 : A { id S32 }"), ":3: B: has a field id already");
  EXPECT_EQ(MadeOf("A 1 { id S32; id UTF }"), ":2: A: has a field id already");
  EXPECT_EQ(MadeOf("A 1 : Response { s2c_code S32 }"), ":2: A: has a field s2c_code already");
  EXPECT_NE(MadeOf("A\nB { a A }\nC 3 { a A unwritten }").find("struct C"), std::string::npos);
}

TEST(Generator, OnlyWhatDescendsFromAMessageBaseIsOfTheGamesLogic) {
  EXPECT_EQ(MadeOf("A 1\nB 2 : A").find("ILogicProtocol"), std::string::npos);
  EXPECT_NE(MadeOf("A 1 : Notify [unmarked]\nB 2 : A").find("ILogicProtocol"), std::string::npos);
}

}  // namespace

}  // namespace ProtocolTool
