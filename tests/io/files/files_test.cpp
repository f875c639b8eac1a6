/*
 * Works on real files and folders as well as on the utilities around them. It covers containers
 * with a head and version, files and folders that are replaced as a whole, gzip data, bounded
 * copies and the statistics of sent and received objects. The file tests get a fresh folder each,
 * and counting its entries shows whether a replacement left helpers behind. Statistics are shared
 * by the process, so tests that use common types compare differences instead of totals.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <sstream>
#include <thread>

#include "core/streams/forward_stream.h"
#include "io/files/cfiles.h"
#include "io/files/file_head_struct.h"
#include "io/files/folder_replacement.h"
#include "io/helpers.h"
#include "io/io_util.h"
#include "io/samples.h"
#include "reflection/access/reflection_util.h"

namespace QuarnCore::IO {
namespace {

using namespace Samples;

struct SignalFile : ExternalizableFileHeadStruct<Signal> {
  const IExternalizableFactory* Codec() const override {
    // Created at the first call and kept until the program ends, so the returned pointer stays
    // valid for each file object.
    static const Registry registry;
    return &registry;
  }
  std::string Head() const override { return "SGNL"; }
};

class Files : public testing::Test {
 protected:
  // The process id keeps test programs that run at the same time out of each other's folder.
  Files() : folder(testing::TempDir() + "io_files_" + std::to_string(::getpid())) {
    std::filesystem::create_directories(folder);
  }
  ~Files() override { std::filesystem::remove_all(folder); }
  std::string Path(const char* name) const { return folder + "/" + name; }
  // Counts only what lies directly in the folder, so the content of a subfolder doesn't matter.
  size_t Entries() const { return std::distance(std::filesystem::directory_iterator(folder), {}); }

  const std::string folder;
};

TEST_F(Files, ContainersKeepHeadVersionAndContent) {
  SignalFile file;
  file.Version = 1;
  file.SetChunk(New<Signal>());
  file.GetChunk()->first = 9;
  const auto bytes = SignalFile::Save(file);
  // The first four bytes are the head SGNL, the next four the version 1 with its lowest byte
  // first, and the chunk starts after them.
  EXPECT_EQ(Hex({bytes->begin(), 12}), "53 47 4E 4C 01 00 00 00 00 AA 00 00");
  SignalFile::Save(file, Path("a.sgnl"));
  EXPECT_EQ(SignalFile::Load<SignalFile>(bytes).GetChunk()->first, 9);
  EXPECT_EQ(SignalFile::Load<SignalFile>(Path("a.sgnl")).GetChunk()->first, 9);
  (*bytes)[3] = 'X';
  EXPECT_EQ(FailureOf([&] { SignalFile::Load<SignalFile>(bytes); }), "Read SGNL HEAD Error : SGNX");
}

TEST_F(Files, AFailedSaveLeavesTheOldFile) {
  const std::string path = Path("kept");
  ReplaceFile(path, [](Stream& output) { output.Write(std::vector<uint8_t>(3, 'a')); });
  // The writer's own exception has to come out unchanged, after 100,000 bytes were already
  // written. The old content and the single entry show that the unfinished file is gone too.
  EXPECT_EQ(FailureOf([&] {
              ReplaceFile(path, [](Stream& output) {
                output.Write(std::vector<uint8_t>(100'000, 'b'));
                throw IOError("full");
              });
            }),
            "full");
  FileStream file(path, FileStream::Access::Read);
  EXPECT_EQ(IOUtil::ReadAllText(file), "aaa");
  EXPECT_EQ(Entries(), 1u);
  EXPECT_NE(FailureOf<IOError>([&] { FileStream(Path("none"), FileStream::Access::Read); }), "");
  FileStream closed(path, FileStream::Access::Write);
  closed.Dispose();
  // Even a write of no bytes is refused once the stream is disposed.
  EXPECT_THROW(closed.Write({}), IOError);
}

TEST_F(Files, AFileThatIsBeingWrittenAsideIsNotLeft) {
  ReplaceFile(Path("a"), [&](Stream&) {
    // Runs while the new file is still being written. Its helper must not be mistaken for a
    // leftover, or a clean-up could delete a file in use.
    for (const std::string& aside : CFiles::ListAllFiles(Path("."))) EXPECT_FALSE(IsLeftByReplaceFile(aside)) << aside;
  });
  EXPECT_TRUE(IsLeftByReplaceFile("d/a.1-99.new"));
  // Each name misses one part of the pattern, which is a dot, two numbers joined by a hyphen, and
  // the ending .new.
  for (const char* other : {"a.new", "a.1.new", "a-1.new", "a.1-.new", "a.1-99"}) {
    EXPECT_FALSE(IsLeftByReplaceFile(other)) << other;
  }
}

// The memory stream gets the same calls as the file and serves as the expected result.
TEST_F(Files, StreamsMixReadingWritingAndMoving) {
  FileStream file(Path("mixed"), FileStream::Access::Create);
  OutputStream output(&file, nullptr);
  InputStream input(&file, nullptr);
  MemoryStream twin;
  OutputStream twin_output(&twin, nullptr);
  for (int32_t i = 0; i < 10'000; ++i) {
    output.PutS32(i);
    twin_output.PutS32(i);
  }
  // The file has 40,000 bytes by now. The first place appends, the next two overwrite across
  // number boundaries, and the last changes bytes up to 40,002 without making the file longer.
  for (const int64_t place : {40'000, 2, 17'001, 39'999}) {
    output.SetPosition(place);
    twin_output.SetPosition(place);
    output.PutS32(-1);
    twin_output.PutS32(-1);
    EXPECT_EQ(file.Length(), twin.Length());
    EXPECT_EQ(file.Position(), place + 4);
    // Near the end fewer than four bytes are left after the write, so there is no whole number to
    // read.
    if (place < 30'000) {
      // Both input streams start where the preceding write ended, since reader and writer share
      // the position of the stream below them.
      EXPECT_EQ(input.GetS32(), InputStream(&twin, nullptr).GetS32());
    }
  }
  file.SetPosition(0);
  EXPECT_EQ(*IOUtil::ReadToEnd(file), *twin.ToArray());
}

TEST(IOUtil, GzipRoundTripsAndRefusesDamage) {
  for (const int32_t size : {0, 1, 100, 100'000}) {
    auto data = New<ByteArray>(size);
    for (int32_t i = 0; i < size; ++i) (*data)[i] = static_cast<uint8_t>(i * i >> 3);
    const auto packed = IOUtil::Zip(data);
    EXPECT_EQ(*IOUtil::Unzip(packed), *data);
    auto damaged = New<ByteArray>(*packed);
    (*damaged)[packed->Length() / 2] ^= 0x55;
    // Empty data is left out, as a changed byte in it need not be noticed.
    EXPECT_TRUE(size == 0 || !IOUtil::Unzip(damaged));
    // A gzip member ends with 8 bytes of checksum and size, so cutting 9 also takes the last byte
    // of the packed data.
    auto cut = New<ByteArray>(packed->Length() - 9);
    std::copy_n(packed->begin(), cut->Length(), cut->begin());
    EXPECT_EQ(IOUtil::Unzip(cut), nullptr);
    auto padded = New<ByteArray>(packed->Length() + 5);
    std::copy_n(packed->begin(), packed->Length(), padded->begin());
    // Bytes behind a complete member don't spoil the result.
    EXPECT_EQ(*IOUtil::Unzip(padded), *data);
  }
  const auto bomb = IOUtil::Zip(New<ByteArray>(1'000'000));
  // The limit is one byte below the real size, and the result is none rather than a shortened
  // array.
  EXPECT_EQ(IOUtil::Unzip(bomb, 999'999), nullptr);
  // No input at all counts as empty data, unlike bytes that aren't gzip.
  EXPECT_EQ(IOUtil::Unzip(New<ByteArray>())->Length(), 0);
  EXPECT_EQ(IOUtil::Unzip(New<ByteArray>(ByteArray{1, 2, 3})), nullptr);
}

TEST(IOUtil, BoundedCopiesEndOneWayOrTheOther) {
  struct Case {
    int64_t total;
    int32_t stop_at;  // the call that says no
    const char* failure;
    bool result;
    int64_t copied;
  };
  // The source has 6 bytes and chunks are 2 long. A total of 0 succeeds although the callback
  // would say no. Three times yes still copies just one chunk, so the callback is asked more than
  // once per chunk. A total of 9 copies the 6 bytes there are and then throws.
  for (const Case& test : {Case{0, 0, "", true, 0}, Case{5, 99, "", true, 5}, Case{5, 0, "", false, 0},
                           Case{5, 3, "", false, 2}, Case{9, 99, "EOF of stream", false, 6}}) {
    MemoryStream source(New<ByteArray>(6));
    MemoryStream target;
    int32_t calls = 0;
    bool result = false;
    const auto failure = FailureOf<EOFException>([&] {
      result = IOUtil::ReadTo(
          source, target, test.total, [&](int32_t) { return calls++ < test.stop_at; }, 2);
    });
    EXPECT_EQ(failure, test.failure);
    EXPECT_EQ(result, test.result);
    EXPECT_EQ(target.Length(), test.copied);
  }
}

TEST(IOUtil, HeadsAndSizesOfFiles) {
  Wires wires;
  IOUtil::SaveFileHeadASCII(wires.output, "VOXW");
  IOUtil::SaveFileHead(wires.output, "剑");
  EXPECT_TRUE(IOUtil::TryPickFileHeadASCII(wires.Rewound(), "VOXW"));
  // Picking only looks ahead: the position goes back after a match and also when the stream is too
  // short, as with the eight letters asked for next.
  EXPECT_EQ(wires.buffer.Position(), 0);
  EXPECT_NE(FailureOf<EOFException>([&] { IOUtil::TryPickFileHeadASCII(wires.input, "VOXWVOXW"); }), "");
  EXPECT_EQ(wires.buffer.Position(), 0);
  struct OneWay : ForwardStream {
    int32_t Read(std::span<uint8_t> data) override { return static_cast<int32_t>(data.size()); }
  } one_way;
  InputStream stuck(&one_way, nullptr);
  // A stream that only runs forward can't go back, so picking is refused on it.
  EXPECT_THROW(IOUtil::TryPickFileHeadASCII(stuck, "VOXW"), NotImplementedError);
  const auto body = IOUtil::BeginValidateBodySize(wires.input, 12);
  EXPECT_EQ(IOUtil::GetFileHeadASCII(wires.input, 4), "VOXW");
  EXPECT_TRUE(IOUtil::TryLoadFileHead(wires.input, "剑"));
  // Four bytes for the first head and two for the second were read, while 12 were announced. The
  // comparison happens when the guard is disposed.
  EXPECT_EQ(FailureOf([&] { body.Dispose(); }), "Validate BodySize Error : expect:12 != readed:6");
}

TEST(IOUtil, ObjectsAndResources) {
  const Registry registry;
  const auto bytes = IOUtil::ObjectToBin(registry, New<Signal>());
  EXPECT_TRUE(IOUtil::BinToObject<Signal>(registry, bytes));
  EXPECT_EQ(IOUtil::BinToObjectAny(registry, New<ByteArray>()), nullptr);

  std::vector<const TypeCodec*> types;
  IOUtil::GetAllSubTypes(registry, TypeOf<Record>(), types);
  // The base type itself is not among its subtypes.
  ASSERT_EQ(types.size(), 1u);
  EXPECT_EQ(&types[0]->MessageType, &TypeOf<Hero>());

  static const uint8_t data[] = {1, 2};
  Reflection::ReflectionUtil::RegistAssembly(kModule);
  IOUtil::AddResource(kModule, "Samples.text.a.txt", data);
  // The resource is stored under a dotted name. Looking it up through a type puts the type's
  // namespace in front and treats the slash as a dot.
  EXPECT_EQ(*IOUtil::LoadFromAssembly(TypeOf<Hero>(), "text/a.txt"), (ByteArray{1, 2}));
  EXPECT_EQ(IOUtil::LoadFromAssembly(kModule, "b.txt"), nullptr);
}

TEST(Statistics, CountEveryObjectInsideTheOthers) {
  const Registry registry;
  Wires wires(&registry);
  auto hero = New<Hero>();
  hero->ally = New<Record>();
  // Written before statistics are switched on, so the buffer ends up with four objects of which
  // only three are counted.
  wires.output.PutObj(hero);
  wires.output.Statistics = wires.input.Statistics = true;
  const auto before = StatisticsMessageInfo::Of(TypeOf<Record>());
  const auto hero_before = StatisticsMessageInfo::Of(TypeOf<Hero>());
  for (int i = 0; i < 3; ++i) wires.output.PutObj(hero);
  wires.Rewound().GetObjAny();
  auto after = StatisticsMessageInfo::Of(TypeOf<Record>());
  const auto hero_after = StatisticsMessageInfo::Of(TypeOf<Hero>());
  EXPECT_EQ(after.sendCount - before.sendCount, 3);
  // The inner record is counted by itself with its 6 bytes, although it travels only as a part of
  // the hero.
  EXPECT_EQ(after.sendBytes - before.sendBytes, 3 * 6);
  EXPECT_EQ(after.recvCount - before.recvCount, 1);
  // Three of the four equal objects in the buffer were counted, and the 4 bytes of each one's head
  // are not part of the sum.
  EXPECT_EQ(hero_after.sendBytes - hero_before.sendBytes, wires.buffer.Length() * 3 / 4 - 3 * 4);

  after.sendCount = 3;
  after.sendBytes = 10;
  after.recvCount = 0;
  EXPECT_EQ(after.SendAvg(), 3);
  // With nothing received the average is 0, not a division by zero.
  EXPECT_EQ(after.RecvAvg(), 0);
  EXPECT_EQ(after.GetStatus().substr(0, 50), "SEND=3          RECV=0          SENDB=10b         ");
  std::ostringstream report;
  PrintStatisticsStatus(report, StatisticsSortField::rNAME, "> ", 10, 5);
  // This order sorts names backwards, so Record comes before Hero.
  EXPECT_LT(report.str().find("Samples.Record"), report.str().find("Samples.Hero"));
}

TEST(Statistics, KeepManyTypesApart) {
  std::vector<const Type*> types;
  for (const Type* type : {&TypeOf<int32_t>(), &TypeOf<int64_t>(), &TypeOf<bool>(), &TypeOf<double>()}) {
    // Each step makes an array type of the one before it, which gives 4 * 50 = 200 different
    // types.
    for (int depth = 0; depth < 50; ++depth) types.push_back(type = &Reflection::ReflectionUtil::GetArrayType(*type));
  }
  StatisticsTally tally(true);
  for (int64_t round = 0; round < 2; ++round) {
    // Each type gets its own index as its number of bytes. After two rounds the type at index 7
    // must have 2 sends and 14 bytes, so entries that were mixed up would show.
    for (size_t i = 0; i < types.size(); ++i) tally.Add(*types[i], static_cast<int64_t>(i), 1);
  }
  for (size_t i = 0; i < types.size(); ++i) {
    EXPECT_EQ(StatisticsMessageInfo::Of(*types[i]).sendCount, 2);
    EXPECT_EQ(StatisticsMessageInfo::Of(*types[i]).sendBytes, static_cast<int64_t>(2 * i));
  }
}

TEST(Statistics, AddUpOverTheStreamsOfAllThreads) {
  const Registry registry;
  const int32_t before = StatisticsMessageInfo::Of(TypeOf<Signal>()).sendCount;
  std::vector<std::thread> threads;
  for (int i = 0; i < 3; ++i) {
    threads.emplace_back([&registry] {
      MemoryOutputStream output(&registry);
      output.Statistics = true;
      for (int k = 0; k < 500; ++k) output.PutObj(New<Signal>());
    });
  }
  int32_t seen = before;
  // Reads the sum while the threads are still writing. It may lag but must not go back, and it has
  // to reach all 3 * 500 objects.
  while (seen < before + 1500) {
    const int32_t now = StatisticsMessageInfo::Of(TypeOf<Signal>()).sendCount;
    ASSERT_GE(now, seen);
    seen = now;
    std::this_thread::yield();
  }
  for (auto& thread : threads) thread.join();
  // The threads and their streams are gone by now, so their counts must have been kept, and kept
  // only once.
  EXPECT_EQ(StatisticsMessageInfo::Of(TypeOf<Signal>()).sendCount, before + 1500);
}

TEST(GzipMembers, ASecondMemberThatIsCutIsNoWholeData) {
  const auto member = IOUtil::Zip(New<ByteArray>(100));
  // Puts the given bytes behind one complete member and returns how much was unfolded.
  const auto unzip = [&](std::span<const uint8_t> behind) {
    MemoryStream source, target;
    source.Write({member->begin(), member->end()});
    source.Write(behind);
    source.SetPosition(0);
    IOUtil::Unzip(source, target, 1000);
    return target.Length();
  };
  EXPECT_EQ(unzip({member->begin(), member->end()}), 200);
  EXPECT_EQ(unzip(std::vector<uint8_t>(40)), 100);  // filling
  // A gzip header has 10 bytes, so the first two cuts end inside it and the last just behind it.
  // Unlike filling, these bytes begin as a member and must not be ignored.
  for (const size_t cut : {2, 5, 11}) EXPECT_THROW(unzip({member->begin(), cut}), EOFException) << cut;
}

TEST_F(Files, FoldersAreReplacedTogetherOrNotAtAll) {
  CFiles::WriteAllText(Path("first/mark"), "old");
  CFiles::WriteAllText(Path("first/gone"), "old");
  const auto replace = [&](const std::function<void()>& disturb) {
    FolderReplacement folders;
    for (const char* name : {"first", "second"}) {
      // Replace returns the folder to write into. The real one stays as it is until Finish.
      CFiles::WriteAllText(folders.Replace(Path(name), Path("first/mark")) + "/mark", "new");
    }
    disturb();
    folders.Finish();
  };
  const auto read = [&](const char* name) { return Hex(*CFiles::ReadAllBytes(Path(name))); };
  const std::string old = read("first/mark");
  // A file with the name of the second folder makes Finish fail, and the first folder must then be
  // unchanged as well.
  EXPECT_NE(FailureOf([&] { replace([&] { CFiles::WriteAllText(Path("second"), "in the way"); }); }), "");
  EXPECT_EQ(read("first/mark"), old);
  EXPECT_TRUE(CFiles::FileExists(Path("first/gone")));
  // Just the first folder and the file in the way remain, without any helper folder.
  EXPECT_EQ(Entries(), 2u);

  CFiles::Delete(Path("second"));
  replace([] {});
  EXPECT_NE(read("first/mark"), old);
  EXPECT_EQ(read("second/mark"), read("first/mark"));
  EXPECT_FALSE(CFiles::FileExists(Path("first/gone")));
  EXPECT_EQ(Entries(), 2u);
}

// Root could delete them, so a test that runs as root becomes nobody.
TEST_F(Files, AReplacementLeavesOldFoldersThatCantBeDeleted) {
  constexpr uid_t kNobody = 65534;
  // The folder has to change hands while the process is still root. Only the effective user
  // changes, so the real one allows the way back at the end.
  if (::getuid() == 0 && (::chown(folder.c_str(), kNobody, kNobody) != 0 || ::seteuid(kNobody) != 0)) {
    GTEST_SKIP() << "This sandbox has no other user";
  }
  const std::string now = Path("a"), left = Path("a.4999999.replaced");
  CFiles::WriteAllText(now + "/mark", "old");
  for (const auto& each : {now, left}) {
    CFiles::WriteAllText(each + "/locked/file", "old");
    // Without the right to write or enter, the file inside can't be removed, and so neither can
    // the folder around it.
    std::filesystem::permissions(each + "/locked", std::filesystem::perms::owner_read);
  }
  // The second turn starts with what the first couldn't delete and must not be stopped by it.
  for (int turn = 0; turn < 2; ++turn) {
    EXPECT_EQ(FailureOf([&] {
                FolderReplacement folders;
                CFiles::WriteAllText(folders.Replace(now, now + "/mark") + "/mark", "new");
                folders.Finish();
              }),
              "");
    EXPECT_FALSE(CFiles::DirectoryExists(now + "/locked"));
    CFiles::Move(now, now + ".4999998.replaced");  // as a run that was killed
    // Finish is never called here: Replace alone has to bring back the folder that was moved
    // aside.
    FolderReplacement().Replace(now, now + "/mark");
    EXPECT_TRUE(CFiles::FileExists(now + "/mark"));
  }
  // Returns to the real user, which changes nothing if the test didn't start as root.
  EXPECT_EQ(::seteuid(::getuid()), 0);
  std::error_code ignored;
  for (const auto& each : CFiles::ListDirectories(folder)) {
    // Opens the locked folders so that the fixture can delete them. Folders without one only give
    // an error that is ignored.
    std::filesystem::permissions(each + "/locked", std::filesystem::perms::owner_all, ignored);
  }
}

TEST_F(Files, AReplacementClearsUpAfterOneThatWasKilled) {
  CFiles::WriteAllText(Path("a.4999999.replaced/mark"), "old");  // no process has so high a number
  CFiles::WriteAllText(Path("a.4999999.replacement/half"), "new");
  CFiles::WriteAllText(Path("a.2026.old/own"), "not ours");
  // The old folder gets its name back and the half-written one is deleted. The third has a similar
  // name but not the pattern, so it must survive.
  FolderReplacement().Replace(Path("a"), Path("a/mark"));
  EXPECT_TRUE(CFiles::FileExists(Path("a/mark")));
  EXPECT_TRUE(CFiles::FileExists(Path("a.2026.old/own")));
  EXPECT_EQ(Entries(), 2u);
}

}  // namespace
}  // namespace QuarnCore::IO
