/*
 * Writes an archive, reads it back, then reads altered copies to see where damage is noticed: a
 * changed byte when the entry is read, a missing end when the archive is opened.
 */
#include "resources/zip/zip_archive.h"

#include <gtest/gtest.h>

#include "files/temp_directory.h"
#include "io/files/cfiles.h"
#include "io/io_util.h"

namespace QuarnCore::IO {
namespace {

TEST(ZipArchiveTest, KeepsNamesInTheChineseCodePageAndNoticesDamage) {
  const TempDirectory dir;
  // Level 0 stores contents uncompressed, which lets the test find and alter the text below.
  ZipWriter writer(dir.path + "a.zip", 0);
  writer.Add("ab/英雄.txt", "plain content");
  writer.AddFile("copy", dir.Put("source", "from a file"));
  writer.Finish();

  const ZipReader reader(dir.path + "a.zip");
  ASSERT_TRUE(reader.Find("ab/英雄.txt"));
  EXPECT_EQ(IOUtil::ReadAllText(*reader.Open(reader.Entries().at(1))), "from a file");

  const Ref<ByteArray> stored = CFiles::ReadAllBytes(dir.path + "a.zip");
  std::string bytes(stored->begin(), stored->end());
  // Each Chinese character takes two bytes here, where UTF-8 would take three.
  EXPECT_NE(bytes.find("ab/\xD3\xA2\xD0\xDB.txt"), std::string::npos);
  // The length stays the same, so the entry still opens and only its checksum disagrees.
  bytes[bytes.find("plain content")] = 'P';
  const ZipReader damaged(dir.Put("b.zip", bytes));
  EXPECT_THROW(IOUtil::ReadToEnd(*damaged.Open(damaged.Entries().at(0))), IOError);
  // A zip keeps its directory at the end, so the first 40 bytes lack it.
  EXPECT_THROW(ZipReader(dir.Put("cut.zip", bytes.substr(0, 40))), IOError);
}

}  // namespace
}  // namespace QuarnCore::IO
