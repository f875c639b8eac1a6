/*
 * Tries the file helpers on a temporary directory: listing with filters, copying, deleting and
 * opening streams. Expected lists are compared in order, with paths made relative to the
 * directory.
 */
#include "io/files/cfiles.h"

#include <gtest/gtest.h>

#include "core/text/encoding.h"
#include "files/temp_directory.h"
#include "io/memory_streams.h"

namespace QuarnCore::IO {
namespace {

CFiles::FileList Below(const std::string& root, CFiles::FileList files) {
  // Passing false leaves out the leading slash that the default form keeps.
  for (std::string& file : files) file = CFiles::GetSuffixPath(root, file, false);
  return files;
}

TEST(CFilesTest, ListsFilesBeforeSubdirectoriesAndFiltersThem) {
  const TempDirectory dir;
  for (const char* name : {"z.txt", "a/b.lua", "data.xlsx/s.lua", "data.xlsx/s.bak", "data.xlsx/deep/t.lua"}) {
    dir.Put(name, "x");
  }
  using List = CFiles::FileList;
  EXPECT_EQ(Below(dir.path, CFiles::ListAllFiles(dir.path)),
            (List{"z.txt", "a/b.lua", "data.xlsx/s.bak", "data.xlsx/s.lua", "data.xlsx/deep/t.lua"}));
  EXPECT_EQ(Below(dir.path, CFiles::ListAllFiles(dir.path, false)), List{"z.txt"});
  // Only one file passes: s.bak is ruled out by the last rule, and deep/t.lua isn't taken although
  // it lies further down in data.xlsx.
  EXPECT_EQ(Below(dir.path, CFiles::ListAllFiles(dir.path, FileFilters("+.xls$/;+.xlsx$/;;-bak$"))),
            List{"data.xlsx/s.lua"});
  EXPECT_EQ(CFiles::ListAllFiles(dir.path, [](const std::string& file) { return file.ends_with(".lua"); }).size(), 3u);
  EXPECT_EQ(CFiles::ListAllFiles(dir.path, FileFilters("")).size(), 5u);
  // A missing directory gives an empty list here, whereas DirectoryCopy throws for one.
  EXPECT_TRUE(CFiles::ListAllFiles(dir.path + "missing").empty());
  EXPECT_EQ(CFiles::GetSuffixPath(dir.path, dir.path + "a/b.lua"), "/a/b.lua");
  // Both angle brackets stay, and each of the other special characters becomes its own hyphen.
  EXPECT_EQ(CFiles::ReplaceSpecialChars("a/b:c<\\*?\"|>"), "a-b-c<----->");
}

TEST(CFilesTest, CopiesATreeEvenIntoItself) {
  const TempDirectory dir;
  dir.Put("one.txt", "1");
  dir.Put("a/two.txt", "2");
  dir.Put("a/skip.bak", "3");
  Concurrent::AtomicInteger progress(0);
  const auto wanted = [](const std::string& file) { return file.ends_with(".txt"); };
  // The target lies inside the source, so the copy must not pick up the files it has just created.
  // Progress ends at 3 although only two files pass the filter.
  CFiles::DirectoryCopy(dir.path, dir.path + "a/deep/copy", true, wanted, &progress);
  EXPECT_EQ(progress.Value(), 3);
  EXPECT_EQ(Below(dir.path + "a/deep/copy", CFiles::ListAllFiles(dir.path + "a/deep/copy")),
            (CFiles::FileList{"one.txt", "a/two.txt"}));
  EXPECT_THROW(CFiles::DirectoryCopy(dir.path, dir.path + "a/deep/copy"), IOError) << "nothing is replaced";
  EXPECT_THROW(CFiles::DirectoryCopy(dir.path + "missing", dir.path + "b"), IOError);

  EXPECT_THROW(CFiles::FileCopy(dir.path + "one.txt", dir.path + "a/two.txt", false), IOError);
  CFiles::FileCopy(dir.path + "one.txt", dir.path + "a/two.txt", true);
  EXPECT_EQ(CUtils::ReadAllText(dir.path + "a/two.txt"), "1");
  EXPECT_TRUE(CFiles::Delete(dir.path + "a"));
  // The result tells whether there was something to delete, so a second call gives false without
  // throwing.
  EXPECT_FALSE(CFiles::Delete(dir.path + "a"));
}

TEST(CFilesTest, AnOutputStreamLeavesNothingOfTheOldFile) {
  const TempDirectory dir;
  const std::string file = dir.Put("record.bin", "a much longer content");
  const auto output = CFiles::OpenOutputStream(file);
  output->PutS32(7);
  output->Dispose();
  // The old content had 21 characters; a length of 4 shows that the file was cut and not just
  // overwritten at its start.
  EXPECT_EQ(CFiles::FileLength(file), 4);
  EXPECT_EQ(CFiles::OpenInputStream(file)->GetS32(), 7);
}

}  // namespace
}  // namespace QuarnCore::IO
