/*
 * Tests how code modules are loaded from files, registered and searched for types, and how files
 * are refused that are no module of this build. The good module lies in MODULES_FOLDER; the bad
 * ones are made in the temporary folder from changed bytes of it, and the messages are read from
 * the captured console. The registry is shared by the whole process, and the first test expects
 * Samples.Mage to be unknown at its start, so it has to run before a test that registers that
 * module.
 */
#include "reflection/access/assembly_loader.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "reflection/access/reflection_util.h"
#include "reflection/samples.h"

namespace QuarnCore::Reflection {
namespace {

using Samples::Unit;

const std::string kMages = MODULES_FOLDER "/mages.dll";

// Each name ends in a semicolon, so an empty list gives an empty text.
std::string NamesOf(const ArrayList<const Module*>& modules) {
  std::string names;
  for (const Module* module : modules) names += module->Name + ";";
  return names;
}

// Binary mode keeps the bytes as they are. A file that can not be opened gives an empty text.
std::string BytesOf(const std::string& file) {
  std::ifstream input(file, std::ios::binary);
  return {std::istreambuf_iterator<char>(input), {}};
}

// What the action writes to the console.
template <class F>
std::string Printed(F&& action) {
  // Standard output comes first in the result, so the order between the two streams is lost. The
  // test library allows one capture of a stream at a time, so calls must not nest.
  testing::internal::CaptureStdout();
  testing::internal::CaptureStderr();
  action();
  return testing::internal::GetCapturedStdout() + testing::internal::GetCapturedStderr();
}

TEST(AssemblyLoaderTest, ClassesOfAModuleWorkAsTheProgramsOwn) {
  // Loaded, but not registered.
  EXPECT_EQ(NamesOf(ReflectionUtil::LoadDlls(MODULES_FOLDER, 0)), "Mages, Version=1;");
  EXPECT_EQ(ReflectionUtil::GetType("Samples.Mage"), nullptr);
  EXPECT_EQ(ReflectionUtil::LoadInterfaceFromDLL<Unit>(kMages)->Level(), 7);
  EXPECT_EQ(ReflectionUtil::LoadInterfaceFromAssemblyName<Unit>("Mages, Version=1")->Level(), 7);
  EXPECT_EQ(ReflectionUtil::LoadInterfaceFromAssemblyName<Samples::Pit>("Mages, Version=1"), nullptr);
  EXPECT_EQ(ReflectionUtil::LoadInterfaceFromAssemblyName<Unit>("Mages"), nullptr);

  AssemblyLoader loader;
  EXPECT_EQ(NamesOf(loader.AddDlls(MODULES_FOLDER)), "Mages, Version=1;");
  // This loader took the file with the folder, so adding it again gives null.
  EXPECT_EQ(loader.AddDll(kMages), nullptr);
  EXPECT_EQ(loader.LoadedAssembies()[0], ReflectionUtil::ExistAssembly("Mages, Version=1"));
  const Type* type = ReflectionUtil::GetType("Samples.Mage");
  ASSERT_NE(type, nullptr);
  EXPECT_EQ(loader.FindType("Samples.Mage"), type);
  EXPECT_EQ(loader.FindType("samples.mage"), nullptr);
  EXPECT_EQ(type->BaseType(), &TypeOf<Samples::Hero>());
  const auto mage = ReflectionUtil::CreateInterface<Samples::Hero>("Samples.Mage");
  EXPECT_EQ(mage->Level(), 7);
  EXPECT_EQ(Any(mage).GetType(), type);
}

TEST(AssemblyLoaderTest, RefusesWhatIsNoModuleOfThisBuild) {
  // The process id keeps test programs that run side by side out of each other's folder.
  const std::string folder = testing::TempDir() + "modules-" + std::to_string(::getpid());
  std::filesystem::create_directory(folder);
  std::ofstream(folder + "/a.dll") << "no library";
  std::string bytes = BytesOf(kMages);
  const std::string_view kind = "code module of build:";
  // Flips the lowest bit of the byte after each marker, as '4' would become '5'; the length and
  // all offsets stay, so the file is still a library. Without the step the search would find the
  // same marker forever.
  for (size_t at = 0; (at = bytes.find(kind, at)) != bytes.npos; ++at) bytes[at + kind.size()] ^= 1;
  std::ofstream(folder + "/b.DLL", std::ios::binary) << bytes;

  const std::string refused = "Load Assembly Error : b.DLL : The module belongs to another build of this program\n";
  EXPECT_EQ(Printed([&] { EXPECT_EQ(ReflectionUtil::LoadDlls(folder, 0).Count(), 0); }), "");
  EXPECT_EQ(Printed([&] { EXPECT_EQ(ReflectionUtil::LoadDlls(folder, 1).Count(), 0); }),
            " - Ignore Assembly : a.dll\n - " + refused);
  // The filter keeps a.dll from being tried, so its line is missing from the output.
  const auto named = [](const std::string& file) { return file.ends_with("b.DLL"); };
  EXPECT_EQ(Printed([&] { EXPECT_EQ(ReflectionUtil::LoadDlls(folder, named, 1).Count(), 0); }), " - " + refused);
  EXPECT_EQ(Printed([&] { EXPECT_EQ(ReflectionUtil::LoadInterfaceFromDLL<Unit>(folder + "/b.DLL"), nullptr); }),
            " - " + refused);
  EXPECT_EQ(ReflectionUtil::LoadDlls(folder + "/none", 1).Count(), 0);
  std::filesystem::remove_all(folder);
}

TEST(AssemblyLoaderTest, RefusesAModuleWithoutTypes) {
  EXPECT_EQ(Printed([&] { EXPECT_EQ(ReflectionUtil::LoadTypeFromDLL<Unit>(MODULES_FOLDER "/empty.dll"), nullptr); }),
            " - Load Assembly Error : empty.dll : QuarnModule gives no module\n");
}

TEST(AssemblyLoaderTest, ASecondFileOfANameStandsForTheLoadedModuleUnlessItHasOtherClasses) {
  const Type* const mage = ReflectionUtil::LoadTypeFromDLL<Unit>(kMages);
  ASSERT_NE(mage, nullptr);
  const std::string file = testing::TempDir() + "mages-" + std::to_string(::getpid());
  const std::string copy = file + "-copy.dll", other = file + "-other.dll";
  std::string bytes = BytesOf(kMages);
  std::ofstream(copy, std::ios::binary) << bytes;
  const std::string name = "Samples.Mage";
  // Both names have 12 characters, so nothing in the library moves. The new name does not match,
  // so the search needs no step to get on.
  for (size_t at = 0; (at = bytes.find(name, at)) != bytes.npos;) bytes.replace(at, name.size(), "Samples.Sage");
  std::ofstream(other, std::ios::binary) << bytes;

  AssemblyLoader loader;
  // Same name and same classes: the copy is answered with the module that is already there.
  EXPECT_EQ(loader.AddDll(copy), ReflectionUtil::ExistAssembly("Mages, Version=1"));
  EXPECT_EQ(loader.FindType(name), mage);
  // Same module name, but Samples.Sage in place of Samples.Mage: this one is refused.
  const std::string printed = Printed([&] { EXPECT_EQ(loader.AddDll(other), nullptr); });
  EXPECT_NE(printed.find("Load Dll Error : Another module has the name Mages, Version=1 : " + other), printed.npos);
  std::filesystem::remove(copy);
  std::filesystem::remove(other);
}

}  // namespace
}  // namespace QuarnCore::Reflection
