/*
 * Mounts small archives from a temporary folder on an MPQFileSystem and checks lookup, damaged
 * files, streams, disposal and the engine's resource loader. ArchiveBytes makes an archive image
 * from keys, contents and times, dir.Put stores it and gives its path, and Init or LoadMPQ takes
 * it in. Each test has its own folder and file system, so no entries carry over between them.
 */
#include <gtest/gtest.h>
#include <future>

#include "core/collections/array.h"
#include "files/resource.h"
#include "files/temp_directory.h"
#include "io/io_util.h"
#include "resources/archives/mpq_file_system.h"
#include "resources/driver/hollen_driver.h"
#include "resources/expectations.h"
#include "support/engine/test_engine.h"
#include "support/resources/archive_bytes.h"

namespace QuarnCore::MPQ {
namespace {

using Support::ArchiveBytes;

Text TextOf(const Ref<IO::ByteArray>& bytes) {
  return bytes ? Text(std::string(bytes->begin(), bytes->end())) : Text();
}

struct MPQFileSystemTest : testing::Test {
  TempDirectory dir;
  Ref<MPQFileSystem> fs = New<MPQFileSystem>();
};

TEST_F(MPQFileSystemTest, TheNewestListedEntryServesAndOfEqualOnesTheFirst) {
  // The third value is a time in seconds. For "/ui/new" 86400 beats 5, so b.MPQ serves it with the
  // date 2 January 1970, while the tie on "/ui/same" goes to a.mpq.
  dir.Put("a.mpq", ArchiveBytes({{"/ui/same", "first", 5}, {"/ui/new", "old", 5}, {"/gone", "x"}, {"bare", ""}}));
  dir.Put("b.MPQ", ArchiveBytes({{"/ui/same", "second", 5}, {"/ui/new", "new", 86400}}));
  // The list limits what this folder serves: "/gone" is in a.mpq but not listed, so it stays
  // hidden. Blanks around a key are trimmed, and both kinds of line end count.
  dir.Put(".dir", " /ui/same \r\n/ui/new\nbare\n");
  dir.Put("below/c.mpq", ArchiveBytes({{"/ui/deep/c", "has no key list"}}));
  EXPECT_FALSE(fs->Init(dir.path + "none"));
  ASSERT_TRUE(fs->Init(dir.path));

  const std::pair<const char*, Text> cases[] = {{"/ui/same", "first"}, {"/ui/new", "new"},
                                                {"/gone", {}},         {"bare", ""},
                                                {"/UI/new", {}},       {"/ui/deep/c", "has no key list"}};
  for (const auto& [key, content] : cases) EXPECT_EQ(TextOf(fs->GetData(key)), content) << key;
  EXPECT_EQ(fs->FindEntry("/ui/new")->Date(), DateTime(1970, 1, 2));

  const MPQDirectoryInfo* ui = fs->GetDirectory("/ui/");
  ASSERT_TRUE(ui);
  EXPECT_EQ(ui->GetFiles().size(), 2u);
  EXPECT_EQ(ui->GetFile("new")->Entry->ToString(), "/ui/new(3)");
  EXPECT_EQ(ui->GetDirectory("deep")->GetFile("c")->FullPath(), "/ui/deep/c");
  EXPECT_EQ(fs->GetDirectory("lost/ui"), ui);
  EXPECT_EQ(fs->GetDirectory("")->GetFile("bare")->FullPath(), "/bare");
  EXPECT_FALSE(fs->GetDirectory("/ui/none/deep"));

  // Both lines trim to the same key, and a repeated key makes Init throw.
  dir.Put(".dir", "/ui/new\n /ui/new");
  EXPECT_THROW(fs->Init(dir.path), DuplicateKeyError);
}

TEST_F(MPQFileSystemTest, RefusesEveryCutFileAndNumbersThatPointOutsideIt) {
  const std::string whole = ArchiveBytes({{"/k", "content"}});
  for (size_t length = 0; length < whole.size(); ++length) {
    EXPECT_THROW(fs->LoadMPQ(dir.Put("cut.mpq", whole.substr(0, length))), IOError) << length;
  }
  // The three heads, and the highest bytes of the count, the start and the size.
  for (const size_t at : {size_t{0}, size_t{16}, whole.find("MFTK"), size_t{23}, size_t{54}, size_t{58}}) {
    // In the top byte of a little-endian number 0x7F gives a huge positive value, and 0xFF sets
    // the sign bit as well.
    for (const char value : {'\x7F', '\xFF'}) {
      std::string damaged = whole;
      damaged[at] = value;
      EXPECT_THROW(fs->LoadMPQ(dir.Put("bad.mpq", damaged)), IOError) << at;
    }
  }
  EXPECT_TRUE(fs->ListEntrys().empty());
  EXPECT_TRUE(fs->LoadMPQ(dir.Put("deep.mpq", ArchiveBytes({{std::string(65535, '/'), "at any depth"}}))));
}

TEST_F(MPQFileSystemTest, AStreamStaysInsideItsEntryAndReadsFailOnceTheArchiveIsClosed) {
  fs->LoadMPQ(dir.Put("a.mpq", ArchiveBytes({{"/a", "aaa"}, {"/b", "012345"}, {"/c", "ccc"}})));
  const auto stream = fs->OpenStream("/b");
  // The entry has 6 bytes, so -4 from the end is position 2. After the read the stream stands at
  // 6, and one step further a read must fail instead of running on into the bytes of "/c".
  EXPECT_EQ(stream->Seek(-4, IO::SeekOrigin::End), 2);
  EXPECT_EQ(IO::IOUtil::ReadAllText(*stream), "2345");
  stream->Seek(1, IO::SeekOrigin::Current);
  EXPECT_THROW(IO::IOUtil::ReadAllText(*stream), IOError);
  EXPECT_EQ(TextOf(fs->GetDataAsync("/c").Result()), "ccc");

  const auto told = New<std::promise<std::string>>();
  // The callback throws when it gets the data and is then called again with that exception, so the
  // promise receives "aaa" as an error message.
  fs->GetDataAsync("/a", [told](const Ref<IO::ByteArray>& data, const std::exception_ptr& error) {
    if (data) throw Exception(*TextOf(data));
    told->set_value(MessageOf(error));
  });
  EXPECT_EQ(told->get_future().get(), "aaa");

  // The entry is held across Dispose: a lookup by key then finds nothing, while a read through the
  // held entry ends in an error.
  const Ref<MPQFileEntry> entry = fs->FindEntry("/a");
  fs->Dispose();
  EXPECT_FALSE(fs->GetData("/a"));
  EXPECT_HOLDS(MessageOf(fs->GetEntryDataAsync(entry).Error()), "MPQStream read error : ");
}

TEST_F(MPQFileSystemTest, ServesTheEngineDriverBeforeThePlainFiles) {
  using Hollen3D::Impl::HollenDriver;
  Engine::TestEngine engine;
  // The path of the plain file is also a key in the archive, so the content tells which source was
  // asked first.
  const std::string both = dir.Put("both", "plain");
  fs->LoadMPQ(dir.Put("a.mpq", ArchiveBytes({{both, "archived"}, {"/ui/a", "1"}, {"/ui/b", "2"}})));
  HollenDriver::HollenInstance();
  HollenDriver::AddFileSystem(fs);
  EXPECT_EQ(TextOf(IO::Resource::LoadData(both)), "archived");
  EXPECT_EQ(TextOf(IO::Resource::LoadDataAsync("mpq:///ui/b").Result()), "2");
  EXPECT_EQ(IO::IOUtil::ReadAllText(*IO::Resource::LoadDataAsStream("mpq:///ui/a")), "1");
  EXPECT_EQ(*IO::Resource::ListFiles("mpq:///ui"), (Array<std::string>{"a", "b"}));
  EXPECT_FALSE(IO::Resource::LoadData("mpq:///ui/c"));
  HollenDriver::Uninstall();
}

}  // namespace

}  // namespace QuarnCore::MPQ
