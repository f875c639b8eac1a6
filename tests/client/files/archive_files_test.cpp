/*
 * Unpacks and copies archives built on the spot and compares the resulting folders as trees. What
 * follows MPQ/ in an entry's name is its path below the target folder; entries without that part
 * are left out.
 */
#include <gtest/gtest.h>

#include "client/files/file_utils.h"
#include "io/files/cfiles.h"
#include "resources/zip/zip_archive.h"
#include "support/client/shell_world.h"

namespace QuarnCore::Client {
namespace {

TEST(ArchiveFiles, ArchivesAreUnpackedOnceWholeAndInsideTheFolder) {
  Engine::TestEngine engine;
  const auto zipOf = [&](const Support::FileTree& entries) {
    IO::ZipWriter zip(engine.Folder + "/package.zip", 0);
    for (const auto& [name, content] : entries) zip.Add(name, content);
    zip.Finish();
    return engine.Folder + "/package.zip";
  };
  const std::string out = engine.Folder + "/out/";
  engine.Put("out/MPQ/old", "kept");
  // The existing old is kept, s/b is written, and the name that climbs out with ../ is refused as
  // the one failure.
  FileUtils::UnpackFiles(zipOf({{"a/MPQ/old", "new"}, {"a/MPQ/s/b", "b"}, {"a/c", "c"}, {"z/MPQ/../../evil", "!"}}),
                         out);
  EXPECT_FALSE(IO::CFiles::FileExists(engine.Folder + "/evil"));
  EXPECT_EQ(engine.TakeFailures().size(), 1u);

  zipOf({{"a/MPQ/damaged", "sound content"}});
  std::string bytes = Support::ReadTree(engine.Folder)["package.zip"];
  // The content is found as plain text in the archive. Changing one letter breaks its checksum, so
  // damaged is not written.
  bytes[bytes.find("sound")] = 'b';
  FileUtils::UnpackFiles(engine.Put("package.zip", bytes), out);
  EXPECT_EQ(Support::ReadTree(engine.Folder + "/out"), (Support::FileTree{{"MPQ/old", "kept"}, {"MPQ/s/b", "b"}}));

  FileUtils::CopyZipFiles(zipOf({{"a/MPQ/s/b", "b"}, {"a/c", "c"}}), {"s/b"}, engine.Folder + "/copy");
  int64_t copied = 0, total = 0;
  float progress = 0;
  EXPECT_TRUE(engine.StepUntil([&] { return FileUtils::GetProgress(copied, total, progress); }));
  EXPECT_EQ(Support::ReadTree(engine.Folder + "/copy"), (Support::FileTree{{"s/b", "b"}}));
  EXPECT_EQ(FileUtils::CountFiles(engine.Folder + "/package.zip"), 1);
}

}  // namespace
}  // namespace QuarnCore::Client
