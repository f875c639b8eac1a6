/*
 * Runs FileManager against a real folder tree and checks what it lists, reads, moves, copies and
 * deletes. The fixture writes four small files below its world's folder before each test. At makes
 * full paths from short names, and Names and All turn listings back into one string, so a
 * comparison covers order as well as content.
 */
#include "client/files/file_manager.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <future>

#include "engine/platform/device.h"
#include "support/client/screen_world.h"

namespace QuarnCore::Client::Tools {
namespace {

class FileTools : public testing::Test {
 protected:
  FileTools() { Support::WriteTree(At(""), {{"s/a.TXT", "a"}, {"s/b.lua", "b"}, {"s/c", "c"}, {"s/Sub/d.txt", "d"}}); }

  std::string At(const std::string& path) const { return world.Folder + "/t/" + path; }
  std::string Names(const Texts& paths) const {
    std::string names;
    for (const std::string& path : paths) names += path.substr(At("").size()) + " ";
    return names;
  }
  std::string All(const std::string& folder) const { return Names(FileManager::GetAllFiles(At(folder)).value()); }

  Support::ScreenWorld world;
};

TEST_F(FileTools, ListingsFilterByExtensionAndFolder) {
  // The last dot after the last separator of either kind counts, and a leading dot begins a name,
  // not an extension.
  const std::pair<const char*, Text> extensions[] = {{"d/f.txt", "txt"}, {"d\\f.txt", "txt"}, {"d/a.b.c", "c"},
                                                     {"f.txt", {}},      {"d.x/f", {}},       {"d/.hidden", {}}};
  for (const auto& [path, extension] : extensions) EXPECT_EQ(FileManager::GetExtension(path), extension) << path;

  Texts list{"TxT"};
  EXPECT_EQ(Names(*FileManager::GetAllFiles(At("s"), "txt")), "s/a.TXT s/Sub/d.txt ");
  EXPECT_EQ(Names(*FileManager::GetAllFilesExcept(At("s"), "txt", {"sub"})), "s/a.TXT s/b.lua s/c ");
  EXPECT_EQ(Names(FileManager::GetAllFilesExceptList(At("s"), list)), "s/b.lua s/c ");
  // The call above has lowered the caller's own list in place.
  EXPECT_EQ(list, Texts{"txt"});
  EXPECT_EQ(Names(FileManager::GetSubFiles(At("s"), "lua")), "s/b.lua ");
  EXPECT_FALSE(FileManager::GetAllFilesIncludeList(At("no"), list));
  EXPECT_THROW(FileManager::GetAllFilesExceptList(At("no"), list), IOError);
}

TEST_F(FileTools, WritesMakeTheirFolderAndReadsHonourTheMark) {
  FileManager::SaveFileByCode(At("s/c/f"), "一\r\n", CUtils::UTF8_BOM);  // "c" was a file
  FileManager::SaveLine(At("s/c/f"), "two");
  EXPECT_EQ(FileManager::ReadAllLines(At("s/c/f")), (Texts{"一", "two"}));
  // 3 bytes of mark, 3 for the character and 2 for its line end make 8; SaveLine adds "two" and
  // one byte more.
  EXPECT_EQ(FileManager::GetFileSize(At("s/c/f")), 12);
  // FF FE marks little-endian UTF-16, so FD 56 is read as U+56FD.
  EXPECT_EQ(FileManager::ReadFileText(world.Put("wide", "\xFF\xFE\xFD\x56")), "国");
  EXPECT_EQ(FileManager::ReadFileText(At("no")), "");
  EXPECT_FALSE(FileManager::ReadFileBytesAsync(At("no")).Result());

  // The callback shares the promise, as a promise cannot be copied. Nothing steps the world while
  // get waits, so the callback must not need a frame.
  const auto read = New<std::promise<std::string>>();
  auto text = read->get_future();
  FileManager::ReadFileTextAsync(
      At("s/b.lua"), [read](const std::string& all) { read->set_value(all); }, true);
  EXPECT_EQ(text.get(), "b");
}

TEST_F(FileTools, OnAndroidEveryPathExistsYetFilesAreSaved) {
  Engine::Device::Settings().Platform = Engine::PlatformKind::Android;
  EXPECT_TRUE(FileManager::IsFileExists(At("no")));
  FileManager::SaveFile(At("s/new"), "x");
  EXPECT_EQ(All("s"), "s/a.TXT s/b.lua s/c s/new s/Sub/d.txt ");
}

TEST_F(FileTools, AMoveOntoItselfKeepsTheFile) {
  // Both paths name one file; clearing the target first would lose it.
  FileManager::MoveFile(At("s/c"), At("s/Sub/../c"));
  FileManager::MoveFile(At("s/c"), At("s/b.lua"));
  EXPECT_EQ(FileManager::ReadFileText(At("s/b.lua")), "c");
  world.Put("t/full/x", "");
  EXPECT_THROW(FileManager::MoveFolder(At("s/Sub"), At("full")), IOError);
  FileManager::MoveFolder(At("s/Sub"), At("far/away"));
  EXPECT_EQ(All("far"), "far/away/d.txt ");
}

TEST_F(FileTools, ACopyNeverDeletesItsSourceOrEntersItsTarget) {
  const std::string before = All("s");
  EXPECT_THROW(FileManager::CopyDir(At("s"), At("s/."), true), ArgumentError);
  // Clearing the target s would take the source s/Sub with it.
  EXPECT_THROW(FileManager::CopyDir(At("s/Sub"), At("s"), true), ArgumentError);
  EXPECT_THROW(FileManager::CopyFile(At("s/c"), At("s/c/old")), ArgumentError);
  EXPECT_EQ(All("s"), before);

  std::vector<float> progress;
  FileManager::CopyDir(At("s"), At("s/Sub/in"), true, [&](auto&, float done) { progress.push_back(done); });
  EXPECT_EQ(All("s/Sub/in"), "s/Sub/in/a.TXT s/Sub/in/b.lua s/Sub/in/c s/Sub/in/Sub/d.txt ");
  // Progress is counted per folder: s has three files of its own and gives 0, 1/3 and 2/3, then
  // Sub begins again at 0 with its one file.
  EXPECT_EQ(progress, (std::vector<float>{0, 1 / 3.f, 2 / 3.f, 0}));
  FileManager::CopyDir(At("s"), At("flat"), false, {"Sub"}, {}, nullptr);
  EXPECT_EQ(All("flat"), "flat/a.TXT flat/b.lua flat/c ");
}

TEST_F(FileTools, DeletesRemoveLinksAndNeverEnterThem) {
  const std::string before = All("s");
  for (const char* name : {"t/x/keep", "t/x/in/drop", "t/y/drop"}) world.Put(name, "");
  // The links point at s, so a delete that followed one would show as a loss in s below.
  for (const char* link : {"x/link", "y/link", "link"}) std::filesystem::create_directory_symlink(At("s"), At(link));
  FileManager::DelDirExceptFile(At("x"), "keep");
  FileManager::DelDir(At("y"));
  // With the slash at its end the path resolves to the folder behind the link, yet just the link
  // may go.
  FileManager::DelDir(At("link/"));
  EXPECT_EQ(All(""), before + "x/keep ");
  EXPECT_EQ(Names(*FileManager::GetSubFolders(At(""))), "s x ");
  EXPECT_EQ(FileManager::GetSubFolders(At("x")), Texts{});
  EXPECT_EQ(world.TakeFailures(), Texts{"排除keep"});
  EXPECT_THROW(FileManager::RemoveEmptyDirectory(""), ArgumentError);
}

}  // namespace
}  // namespace QuarnCore::Client::Tools
