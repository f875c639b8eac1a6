/*
 * Runs MPQUpdater from end to end against a local HTTP server and compares the save folder with
 * the files that were published. Publish fills the served map and returns the expected folder,
 * MakeUpdater binds an updater to it, and Finish starts a run, waits for its end and then calls
 * Update to deliver the events. The server answers on its own threads, so the served map is shared
 * under a lock. Other tests here parse version lists and unpack archives without a server.
 */
#include <gtest/gtest.h>
#include <map>
#include <thread>

#include "core/collections/array.h"
#include "core/text/md5.h"
#include "core/text/text_bytes.h"
#include "files/temp_directory.h"
#include "io/files/cfiles.h"
#include "io/io_util.h"
#include "resources/archives/driver/unzip.h"
#include "resources/archives/driver/zip_util.h"
#include "resources/archives/mpq_file_system.h"
#include "resources/archives/updater/mpq_updater.h"
#include "resources/driver/hollen_driver.h"
#include "resources/expectations.h"
#include "servers/http_server.h"
#include "support/core/log_recorder.h"
#include "support/engine/test_engine.h"
#include "support/resources/archive_bytes.h"

namespace QuarnCore::MPQ::Updater {
namespace {

using Files = std::map<std::string, std::string>;
using Lines = std::vector<std::string>;
using Reply = Support::HttpServer::Reply;

// Every line that the run logs is a point where a test may step in.
struct SteppingLogs : Log::LoggerFactory {
  struct Stepping : Log::Logger {
    explicit Stepping(SteppingLogs& logs) : Logger("test"), logs(logs) {}
    // Runs on the thread that logs, so the updater stands still at this line until the step
    // returns.
    void Print(Log::LoggerLevel, const TextArg&, const std::string& text, const std::exception*) override {
      if (logs.step) logs.step(text);
    }
    SteppingLogs& logs;
  };
  Ref<Log::Logger> CreateLogger(const TextArg& owner) override {
    return owner.ToString() == "MPQUpdater" ? Ref<Log::Logger>(New<Stepping>(*this)) : Dummy();
  }
  std::function<void(const std::string& line)> step;
};

struct ToldEvents : MPQUpdaterListener {
  void onEvent(MPQUpdater&, const MPQUpdaterEvent& e) override {
    // The message is recorded before the reaction, which may start a new run or drop the updater.
    messages.push_back(*e.Message);
    if (react) react(e);
  }
  Lines messages;
  std::function<void(const MPQUpdaterEvent& e)> react;
};

struct MPQUpdaterTest : testing::Test {
  MPQUpdaterTest() {
    Log::LoggerFactory::SetFactory(logs);
    server.Handle("/cdn/", [this](const Support::HttpServer::Request& request) {
      const std::lock_guard guard(lock);
      // "/cdn/" has five characters, and the rest of the path is the key. A request for
      // "/cdn//list" therefore looks up "/list", with its slash.
      const auto file = served.find(request.path.substr(5));
      // The body holds the two words that frame a version list, so the status is what marks the
      // reply as a failure.
      if (file == served.end()) return Reply::Status(404, "BEGIN END");
      Reply reply = Reply::Ranged(request, file->second);
      // The last three bytes are dropped: "notes 111111111" has 15, so 12 arrive.
      if (file->first == cut) reply.bytes.resize(reply.bytes.size() - 3);
      return reply;
    });
  }

  // Two archives and a plain file, whose sizes are the same in all versions. Gives what the save folder is to hold.
  Files Publish(char version, size_t length = 9) {
    const std::string mark(length, version);
    Files result = {{"ui/a.mpq", Support::ArchiveBytes({{"/a", mark}})},
                    {"b.mpq", Support::ArchiveBytes({{"/b", mark}})},
                    {"notes.txt", "notes " + mark}};
    Files all = result;
    // The server offers each archive plain and deflated, and the list names both. The result
    // leaves out the ".z" files, because a finished run has unpacked and removed them.
    for (const std::string key : {"ui/a.mpq", "b.mpq"}) all[key + ".z"] = Support::Deflated(result[key]);
    std::string list = "BEGIN\n";
    for (const auto& [key, content] : all) {
      list += CMD5::CalculateMD5(std::vector<uint8_t>(content.begin(), content.end())) + " : " +
              std::to_string(content.size()) + " : " + key + "\r\n";
    }
    // The list doesn't name itself, but the save folder keeps a copy, so it belongs to the
    // expected files.
    result["list"] = all["list"] = list + "END";
    const std::lock_guard guard(lock);
    served = all;
    return result;
  }
  void Serve(const std::string& key, const std::string& content) {
    const std::lock_guard guard(lock);
    served[key] = content;
  }
  void CutShort(const std::string& key) {
    const std::lock_guard guard(lock);
    cut = key;
  }

  void MakeUpdater() {
    updater = New<MPQUpdater>();
    // No handler answers below "/dead/", so downloads succeed only if the updater goes on to the
    // second root.
    updater->Init(ListUrl(), {server.Url("/dead/"), server.Url("/cdn/")}, "list", save, dir.path + "bundle", true,
                  told);
  }
  Lines Finish() {
    updater->Start();
    while (updater->IsRunning()) std::this_thread::sleep_for(std::chrono::microseconds(200));
    // The listener hears of events inside this call, on the test's thread. Without it the messages
    // would stay empty even after the run has ended.
    updater->Update();
    // Taking the messages out leaves an empty list, so a second Finish returns the events of its
    // own run.
    return std::exchange(told->messages, {});
  }
  Lines Update() {
    MakeUpdater();
    return Finish();
  }

  Http::Uri ListUrl() const { return server.Url("/cdn/list"); }
  int64_t NeedDownload() const {
    return MPQUpdater::CheckNeedUpdate(ListUrl(), "list", save, dir.path + "bundle").NeedDownload();
  }
  // Keys are relative to the save folder; the + 1 skips the slash after it.
  Files Saved() const {
    Files files;
    for (const std::string& file : IO::CFiles::ListAllFiles(save)) {
      const auto bytes = IO::CFiles::ReadAllBytes(file);
      files[file.substr(save.size() + 1)].assign(bytes->begin(), bytes->end());
    }
    return files;
  }

  LogRecorder quiet;
  const Ref<SteppingLogs> logs = New<SteppingLogs>();
  TempDirectory dir;
  const std::string save = dir.path + "save";
  std::mutex lock;
  Files served;
  std::string cut;
  // Declared after the lock, the served files and the cut key, which its handler uses, so that it
  // is destroyed before them.
  Support::HttpServer server;
  const Ref<ToldEvents> told = New<ToldEvents>();
  Ref<MPQUpdater> updater;
};

TEST(VersionListTest, ReadsBothForms) {
  // The text form needs both BEGIN and END. A line with fewer than three parts is skipped,
  // backslashes in a key become slashes, and what follows the third colon is user text, kept
  // untrimmed with its "\r". The XML form needs Entries; it skips an entry with an empty key, no
  // digest or a size of 1.5, and reads attribute names without regard to case. An empty user
  // attribute is empty text, not "none".
  const std::pair<const char*, const char*> cases[] = {
      {"BEGIN\n abc : 12 : dir\\a.bin\r\ntwo:parts\nm:-1:b: u:v\r\nEND", "dir/a.bin abc 12 none;b m -1  u:v\r;"},
      {"BEGIN\nm:1:k", "refused"},
      {"<r><x><Entries/></x></r>", "refused"},
      {R"(<r><Entries><Entry key="" md5="m" size="1"/><Entry key="k" size="1"/><Entry key="k" md5="m" size="1.5"/>
          <Entry key="a\b" md5="m" SIZE="2" user=""/>
          <Entry key="p" md5="m" size="3"><SubEntries><SubEntry key="s" md5="n" size="4"/></SubEntries></Entry>
          </Entries></r>)",
       "a/b m 2 ;p>s;"}};
  for (const auto& [text, expected] : cases) {
    std::string seen;
    const bool known = MPQUpdater::TryForEachVersionTextEntrys(
        text,
        [&](auto& key, auto& md5, int64_t size, const Text& user) {
          seen += key + " " + md5 + " " + std::to_string(size) + " " + user.value_or("none") + ";";
        },
        [&](auto& parent, auto& key, auto&, int64_t, auto&) { seen += parent + ">" + key + ";"; });
    EXPECT_EQ(known ? seen : "refused", expected);
  }
  // In the text form a size that is no number fails the whole list, unlike the fractional size in
  // XML, which costs just that entry.
  EXPECT_THROW(MPQUpdater::TryForEachVersionTextEntrys("BEGIN\nm:x:k\nEND", [](auto&&...) {}), FormatError);
}

TEST_F(MPQUpdaterTest, FetchesWhatTheCheckAnnouncedAndThenNothing) {
  const Files wanted = Publish('1');
  dir.Put("save/stale", "not listed");
  EXPECT_TRUE(MPQUpdater::CheckNeedUpdate(ListUrl(), "list", save));
  const int64_t announced = NeedDownload();

  EXPECT_EQ(Update(), (Lines{"VALIDATING", "DOWNLOADING", "VALIDATING", "UNZIP", "COMPLETE"}));
  EXPECT_EQ(Saved(), wanted);
  // The check and the run must count alike, since a host shows the announced size before it
  // starts.
  EXPECT_EQ(updater->TotalDownloadBytes(), announced);
  EXPECT_EQ(updater->CurrentDownloadBytes(), announced);
  // Both archives are equally long, as their keys and contents have equal lengths, so twice the
  // size of one is the unpacked total.
  EXPECT_EQ(updater->CurrentUnzipBytes(), 2 * static_cast<int64_t>(wanted.at("b.mpq").size()));
  MPQFileSystem fs;
  fs.Init(*updater);
  EXPECT_EQ(IO::IOUtil::ReadAllText(*fs.OpenStream("/a")), "111111111");

  EXPECT_FALSE(MPQUpdater::CheckNeedUpdate(ListUrl(), "list", save));
  EXPECT_EQ(NeedDownload(), 0);
  dir.Put("save/b.mpq.z", served["b.mpq.z"]);  // as a kill right after the unpacking leaves it
  // The same updater runs again. The archive is already in place, so the leftover is removed with
  // neither a download nor an unpacking.
  EXPECT_EQ(Finish(), (Lines{"VALIDATING", "VALIDATING", "VALIDATING", "COMPLETE"}));
  EXPECT_EQ(Saved(), wanted);
}

TEST_F(MPQUpdaterTest, LeavesOutWhatTheBundleServesAndWhatTheHostRefuses) {
  // Three cases meet here: the bundle's b.mpq matches and is not fetched, its ui/a.mpq has the
  // wrong length and is fetched, and notes.txt is refused by the subscriber and so removed
  // although its content is right.
  Files wanted = Publish('1');
  dir.Put("bundle/b.mpq", wanted["b.mpq"]);
  dir.Put("bundle/ui/a.mpq", "of another length");
  dir.Put("save/notes.txt", wanted["notes.txt"]);
  MakeUpdater();
  updater->OnCheckVaild.Subscribe([](const RemoteFileInfo& file) { return file.key != "notes.txt"; });
  EXPECT_EQ(Finish().back(), "COMPLETE");
  // Archives in the save folder come before those of the bundle, even though b.mpq sorts first in
  // the version list.
  EXPECT_EQ(updater->GetAllFiles(), (Lines{save + "/ui/a.mpq", dir.path + "bundle/b.mpq"}));
  EXPECT_EQ(Saved().size(), 2u);
}

TEST_F(MPQUpdaterTest, AfterADisposalAtAnyPointANewUpdaterEndsWithTheSameArchives) {
  for (int point = 0;; ++point) {
    SCOPED_TRACE(point);
    IO::CFiles::Delete(save);
    // A complete version 1 with its list lies in the folder. Sizes don't change between versions,
    // so the run has to go by digests.
    for (const auto& [key, content] : Publish('1')) dir.Put("save/" + key, content);
    const Files wanted = Publish('2');

    std::thread host;
    int lines = 0;
    logs->step = [&](const std::string&) {
      if (lines++ != point) return;
      // Dispose runs on another thread while the step holds the run, and the step returns once the
      // disposal shows. The run thus leaves this very line with the disposal already under way.
      host = std::thread([this] { updater->Dispose(); });
      while (!updater->IsDisposing()) std::this_thread::yield();
    };
    const Lines events = Update();
    // The step refers to locals of this round, so it is cleared before the next run logs anything.
    logs->step = nullptr;
    if (!host.joinable()) {
      // No disposal happened, so the run was shorter than the point. The bound fails the test if
      // logging becomes so sparse that few points are tried.
      EXPECT_GT(point, 25);
      return;
    }
    host.join();
    // Error messages have the form "STAGE : reason", so a disposal must not be reported as an
    // error.
    EXPECT_EQ(LinesWith(events, " : "), 0u);

    EXPECT_EQ(Update().back(), "COMPLETE");
    EXPECT_EQ(Saved(), wanted);
  }
}

TEST_F(MPQUpdaterTest, ADisposalInTheMiddleOfACopyLosesNothingEither) {
  // notes.txt is 2,500,006 bytes long, and the archives of repeated characters deflate to very
  // little. The long download is therefore the plain file, and the long unpacking is that of an
  // archive.
  const Files wanted = Publish('1', 2'500'000);
  for (const auto file : {&MPQUpdater::CurrentDownloadFile, &MPQUpdater::CurrentUnzipFile}) {
    const bool download = file == &MPQUpdater::CurrentDownloadFile;
    const auto begun = [&] {
      return download ? IO::CFiles::FileLength(save + "/notes.txt") > 0 : updater->CurrentUnzipBytes() > 0;
    };
    IO::CFiles::Delete(save);
    MakeUpdater();
    updater->Start();
    while (updater->IsRunning() && !begun()) std::this_thread::yield();
    updater->Dispose();
    EXPECT_FALSE((*updater.*file)());
    EXPECT_EQ(Update().back(), "COMPLETE");
    // Compared as a plain truth value, so that a failure doesn't print megabytes of content.
    EXPECT_TRUE(Saved() == wanted) << download;
  }
}

TEST_F(MPQUpdaterTest, TheListenerMayStartAgainAsSoonAsItHearsOfTheEndOrDropTheUpdater) {
  int failures = 0;
  told->react = [&](const MPQUpdaterEvent& e) {
    // Nothing is served, so each run fails at the list. The first start and 19 restarts from
    // inside the listener make 20 failures.
    if (e.EventType == MPQUpdaterEvent::TYPE_ERROR && ++failures < 20) updater->Start();
  };
  MakeUpdater();
  updater->Start();
  for (bool goes_on = true; goes_on;) {
    // Read before Update: if the run ends after this read, another round still delivers its last
    // event. The other way round, that event could be left waiting when the loop stops.
    goes_on = updater->IsRunning();
    const int before = failures;
    updater->Update();
    goes_on |= failures > before;  // the next one may have ended already
  }
  EXPECT_EQ(failures, 20);

  told->messages.clear();
  // This releases the updater from within its own Update. The remaining events must not follow, so
  // one message is left.
  told->react = [&](const MPQUpdaterEvent&) { updater = nullptr; };
  EXPECT_EQ(Finish(), Lines{"VALIDATING"});
}

TEST_F(MPQUpdaterTest, AChangedFileGoesHoweverTheTwoListsSpellItsKey) {
  // "/a" and "a" lead to the same file, and its size is 1 in both lists. The digests alone show
  // the change, and they can be compared only if both keys are brought to one form.
  dir.Put("save/list", "BEGIN\n" + CMD5::CalculateMD5("x") + ":1:/a\nEND");
  dir.Put("save/a", "x");
  Serve("list", "BEGIN\n" + CMD5::CalculateMD5("y") + ":1:a\nEND");
  Serve("a", "y");
  EXPECT_EQ(Update().back(), "COMPLETE");
  EXPECT_EQ(Saved()["a"], "y");
}

TEST_F(MPQUpdaterTest, ResumesACutDownloadUnlessItsContentHasChanged) {
  for (const char next : {'1', '2'}) {
    IO::CFiles::Delete(save);
    Publish('1');
    CutShort("notes.txt");
    EXPECT_HOLDS(Update().back(), "DOWNLOAD_ZIPS : " + save + "/notes.txt : ");
    // The status keeps the stage in which the run failed.
    EXPECT_EQ(updater->CurrentStatus(), MPQUpdater::Status::Downloading);

    CutShort("");
    const Files wanted = Publish(next);
    EXPECT_EQ(Update().back(), "COMPLETE");
    // With the same content the download goes on behind the 12 bytes already saved. With new
    // content those bytes are worthless, and the last request has no Range header.
    EXPECT_EQ(server.Requests().back().Header("Range"), next == '1' ? "bytes=12-" : "");
    EXPECT_EQ(Saved(), wanted);
  }
}

TEST_F(MPQUpdaterTest, AFileWithAWrongDigestGoesEvenWhenTheRunEndsEarly) {
  const Files wanted = Publish('1');
  // The forgery has the size of the true file, so a check of lengths would accept it.
  const std::string forged(Support::Deflated(wanted.at("b.mpq")).size(), '!');
  Serve("b.mpq.z", forged);
  // The cut file ends this run during the downloads, before the stage that reports wrong digests;
  // the forged file must be gone all the same.
  CutShort("notes.txt");
  EXPECT_HOLDS(Update().back(), "DOWNLOAD_ZIPS");
  EXPECT_FALSE(Saved().contains("b.mpq.z"));
  CutShort("");
  EXPECT_EQ(Update().back(), "DOWNLOAD_OVER : file md5 not validate : b.mpq.z");
  Publish('1');
  EXPECT_EQ(Update().back(), "COMPLETE");
  EXPECT_EQ(Saved(), wanted);
}

TEST_F(MPQUpdaterTest, AKillDuringTheDigestLeavesNoFileUnchecked) {
  // What lies in the save folder when the digest is being made is what a kill would leave.
  struct Photographer : MPQDriver {
    Photographer(MPQUpdater& updater, std::string photo) : MPQDriver(updater), photo(std::move(photo)) {}
    bool RunGetFileMD5(const std::string& file, std::string& md5) override {
      // The copy is taken before the digest is made, so it shows the folder at the moment when a
      // full-length file is still unchecked.
      if (file.ends_with("notes.txt")) IO::CFiles::DirectoryCopy(file.substr(0, file.rfind('/')), photo);
      return MPQDriver::RunGetFileMD5(file, md5);
    }
    const std::string photo;
  };
  struct Factory : MPQDriverFactory {
    explicit Factory(std::string photo) : photo(std::move(photo)) {}
    std::unique_ptr<MPQDriver> CreateDriver(MPQUpdater& updater) override {
      return std::make_unique<Photographer>(updater, photo);
    }
    const std::string photo;
  };
  const Files wanted = Publish('1');
  Serve("notes.txt", std::string(wanted.at("notes.txt").size(), '!'));
  {
    const InForce<Factory> factory(dir.path + "photo");
    EXPECT_HOLDS(Update().back(), "DOWNLOAD_OVER");
  }
  // The photo takes the place of the save folder, as if the process had died there. If the forged
  // file looked finished in it, the next run would keep it, because its length is right.
  IO::CFiles::Delete(save);
  IO::CFiles::Move(dir.path + "photo", save);
  Publish('1');
  EXPECT_EQ(Update().back(), "COMPLETE");
  EXPECT_EQ(Saved(), wanted);
}

TEST_F(MPQUpdaterTest, WaitsForTheDiskOnceAndNotForEachFile) {
  std::string list = "BEGIN\n";
  for (const std::string key : {"a", "b", "c", "d", "e"}) {
    Serve(key, key);
    list += CMD5::CalculateMD5(BytesOfText(key)) + ":1:" + key + "\n";
  }
  Serve("list", list + "END");
  // The counter is shared by the whole process, so the difference is what counts. One wait for
  // each file would make at least five.
  const int before = Support::WaitsForTheDisk;
  EXPECT_EQ(Update().back(), "COMPLETE");
  EXPECT_EQ(Support::WaitsForTheDisk - before, 1) << "for the list";
}

TEST_F(MPQUpdaterTest, SparesABundleRootInTheSaveRoot) {
  Files wanted = Publish('1');
  // The bundle lies inside the save folder and serves b.mpq from there. The removal of unlisted
  // files must pass it by, in the first run and in the second, which has nothing to fetch.
  wanted["bundle/b.mpq"] = wanted["b.mpq"];
  wanted.erase("b.mpq");
  dir.Put("save/bundle/b.mpq", wanted["bundle/b.mpq"]);
  updater = New<MPQUpdater>();
  updater->Init(ListUrl(), {server.Url("/cdn/")}, "list", save, save + "/bundle", true, told);
  for (int run = 0; run < 2; ++run) EXPECT_EQ(Finish().back(), "COMPLETE");
  EXPECT_EQ(Saved(), wanted);
}

TEST_F(MPQUpdaterTest, ABadListFailsTheCheckAndTheRunAndTouchesNothing) {
  dir.Put("save/kept", "x");
  // The static check and the full run must fail for the same reason, and the unlisted file must
  // survive, because without a valid list nothing may be removed.
  const auto fails_with = [&](const std::string& message) {
    EXPECT_THROW(NeedDownload(), Exception) << message;
    EXPECT_HOLDS(Update().back(), "CHECK_VERSION : " + message);
    EXPECT_EQ(Saved(), (Files{{"kept", "x"}}));
  };
  fails_with("HTTP/1.1 404");
  Serve("list", " <html/> ");
  fails_with("Begin End \n<html/>");
  // Once backslashes are read as slashes, the path enters one folder and leaves two, which ends
  // above the save folder.
  Serve("list", "BEGIN\nm:1:/a/..\\..\\outside\nEND");
  fails_with("Path leaves its root");

  Serve("list", "BEGIN\n" + CMD5::CalculateMD5("y") + ":1:/rooted\nEND");
  // The key keeps its slash in the request, "/cdn//rooted", but the file is saved directly below
  // the save folder.
  Serve("/rooted", "y");
  EXPECT_EQ(Update().back(), "COMPLETE");
  EXPECT_EQ(Saved()["rooted"], "y");
  // This bundle path resolves to the save folder itself, which Init refuses. The next call names
  // no download root.
  EXPECT_THROW(updater->Init({"http://a/"}, "list", save, save + "/../save/", true, told), ArgumentError);
  EXPECT_THROW(updater->Init({}, "list", save, dir.path, true, told), ArgumentError);
}

TEST_F(MPQUpdaterTest, AsksThePlatformThroughTheEngineDriverAndNeedsMoreRoomThanTheFile) {
  using Hollen3D::Impl::HollenDriver;
  struct Cramped : Hollen3D::Platform::IHollenPlatform {
    void Assert(const std::string&) override {}
    int64_t GetAvaliableSpace(const std::string&) override { return free; }
    int64_t GetTotalSpace(const std::string&) override { return free; }
    bool NativeDecompressFile(MPQUpdater&, RemoteFileInfo&, RemoteFileInfo&, Concurrent::AtomicLong&) override {
      return false;
    }
    bool NativeDecompressMemory(std::span<const uint8_t>, std::span<uint8_t>) override { return false; }
    bool NativeGetFileMD5(const std::string&, std::string&) override { return false; }
    int64_t free = 3;
  };
  Engine::TestEngine engine;
  const auto platform = New<Cramped>();
  HollenDriver::HollenInstance();
  HollenDriver::SetDirver(platform);
  // No list address is given, so the list is looked up below the download root as "/cdn//list".
  Serve("/list", "BEGIN\nm:3:a\nEND");
  Serve("a", "abc");
  updater = HollenDriver::CreateMPQUpdater({}, {server.Url("/cdn/")}, "list", save, dir.path + "bundle", true, told);
  EXPECT_EQ(updater->CurrentStatus(), MPQUpdater::Status::NA);
  // Three bytes free for a file of three are too few: the free space must exceed the need, so 4
  // passes below.
  EXPECT_EQ(Finish().back(), "Space not available! \n free=3 \n need=3");
  platform->free = 4;
  EXPECT_EQ(Finish().back(), "DOWNLOAD_OVER : file md5 not validate : a");  // this platform has no digests
  EXPECT_FALSE(Saved().contains("a"));
  HollenDriver::Uninstall();
}

TEST(UnzipTest, UnpacksEveryKindAndFailsWhenItHoldsTooLittle) {
  const TempDirectory dir;
  std::string content;
  // The loop ends with i near 134,000, where the product is about 1.06 billion and still fits an
  // int.
  for (int i = 0; content.size() < 1'200'000; ++i) content += std::to_string(i * 7919);
  dir.Put("files/1", content);
  dir.Put("files/2", "only the first counts");
  // Files in subfolders are not packed, so this gives an archive without entries.
  dir.Put("empty/below/ignored", "x");
  Zelkin::ZipUtil::Main({dir.path + "files", dir.path + "full.zip"});
  Zelkin::ZipUtil::Main({dir.path + "empty", dir.path + "empty.zip"});
  const std::string packed = Support::Deflated(content);
  dir.Put("full.z", packed);
  dir.Put("cut.z", packed.substr(0, packed.size() / 2));
  IO::CFiles::WriteAllBytes(dir.path + "full.mgz", *IO::IOUtil::Zip(IO::CFiles::ReadAllBytes(dir.path + "files/1")));

  MPQUpdater updater;
  // Unpacks into "out" and compares both the byte count and the text. The second argument shifts
  // the expected size: with 1 the data ends a byte too early, which must throw instead of
  // returning a short file.
  const auto unpack = [&](const std::string& name, int64_t more) {
    Concurrent::AtomicLong bytes(0);
    const RemoteFileInfo archive("", std::ssize(content) + more, "", dir.path + "out", {});
    return Zelkin::Unzip::Zelkin_RunUnzipMPQ(updater, {"", 0, "", dir.path + name, {}}, archive, bytes, name) &&
           bytes.Value() == archive.size && CUtils::ReadAllText(archive.file) == content;
  };
  for (const char* name : {"full.z", "full.mgz", "full.zip"}) {
    EXPECT_TRUE(unpack(name, 0)) << name;
    EXPECT_THROW(unpack(name, 1), EOFException) << name;
  }
  for (const char* name : {"cut.z", "empty.zip"}) EXPECT_THROW(unpack(name, 0), EOFException) << name;

  // Removes what the successful calls left, so that a file found below could only come from a
  // damaged archive.
  IO::CFiles::Delete(dir.path + "out");
  for (const std::string name : {"full.z", "full.mgz"}) {
    const auto damaged = IO::CFiles::ReadAllBytes(dir.path + name);
    (*damaged)[damaged->Length() - 1] ^= 1;  // in the checksum, or in the length that gzip keeps beside it
    IO::CFiles::WriteAllBytes(dir.path + "damaged" + name, *damaged);
    // With -1 the content is longer than expected, and that must not hide the damage at the end of
    // the data.
    for (const int more : {0, -1}) EXPECT_THROW(unpack("damaged" + name, more), IOError) << name;
    EXPECT_FALSE(IO::CFiles::FileExists(dir.path + "out"));
  }
  EXPECT_TRUE(Zelkin::ZipUtil::ForEachZipEntry(dir.path + "full.zip", [](const IO::ZipEntry& entry,
                                                                         IO::Stream& stream) {
    // For entry "1" this is false and the walk goes on to "2"; true is handed back as the result
    // of the walk.
    return entry.Name == "2" && IO::IOUtil::ReadAllText(stream) == "only the first counts" && stream.BytesLeft() == 0;
  }));

  const std::vector<uint8_t> source(packed.begin(), packed.end());
  // The target must be filled exactly: one spare byte makes the call throw.
  std::vector<uint8_t> room(content.size() + 1);
  EXPECT_THROW(Zelkin::Unzip::Zelkin_DecompressZ(source, room), EOFException);
  room.assign(content.size(), 0);
  EXPECT_TRUE(Zelkin::Unzip::Zelkin_DecompressZ(source, room) && std::string(room.begin(), room.end()) == content);
}

}  // namespace

}  // namespace QuarnCore::MPQ::Updater
