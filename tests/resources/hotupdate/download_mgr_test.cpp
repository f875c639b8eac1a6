/*
 * Drives DownloadMgr against a test server: how a partial file is resumed, when a download gives
 * up, which requests run first and what a handler may do while it is called. The fixture turns
 * completions and errors into entries of world.Outcomes, so a test starts a download, steps the
 * world until an outcome arrives and then compares the cache folder. Resume appends the ranges
 * that the server was asked for, which shows the retries and their starting bytes in one string.
 */
#include "resources/hotupdate/downloads/download_mgr.h"

#include "core/text/md5.h"
#include "engine/platform/device.h"
#include "resources/hotupdate/update_world.h"

namespace AssetMgr::HotUpdate {
namespace {

struct DownloadMgrTest : UpdateWorld {
  void SetUp() override {
    UpdateWorld::SetUp();
    scheduler = DownloadMgr::instance();
    scheduler->oneCompleteAction.Subscribe(
        [this](auto& request, auto&) { world.Outcomes.push_back(request->subPath); });
    scheduler->oneErrorAction.Subscribe([this](auto&, auto& error) { world.Outcomes.push_back(error); });
  }
  // The server gives these answers in turn, and then the right ones.
  std::string Resume(const std::string& partial, std::vector<Reply> answers, int64_t size = 10) {
    IO::CFiles::Delete(AssetConfig::localRootPath());
    PutInCache({{"file.kumtemp", partial}});
    ranges.clear();
    server.Handle("/file", [this, answers](const auto& request) {
      ranges += request.Header("Range").substr(6);
      // A header "bytes=4-" adds "4-", so the dashes count the requests so far and the first one
      // has turn 0.
      const size_t turn = std::count(ranges.begin(), ranges.end(), '-') - 1;
      return turn < answers.size() ? answers[turn] : Reply::Ranged(request, kContent);
    });
    scheduler->DownLoad(New<DownloadLoaderData>(AssetData("file", size, "781E5E245D69B566979B86E28D23F2C7", 0), true));
    const std::string outcome = world.AwaitOutcome();
    server.Requests();  // its lock orders the handler's writes before our reads
    return outcome + " after " + ranges;
  }

  // Resume passes the length and the MD5 of this text, so a change here needs both changed there.
  static constexpr char kContent[] = "0123456789";
  Ref<DownloadMgr> scheduler;
  std::string ranges;
};

TEST_F(DownloadMgrTest, ResumesWhateverTheServerMakesOfARange) {
  // Content-Length promises six bytes but three arrive, so the partial grows from 4 to 7 bytes and
  // the next request starts at 7.
  const Reply cut = {"HTTP/1.1 206 Partial\r\nContent-Range: bytes 4-9/10\r\nContent-Length: 6\r\n\r\n456"};
  const Reply elsewhere = Reply::Status(206, "3456789", "Content-Range: bytes 3-9/10\r\n");
  // A 200 replaces the partial: "wrong start" has 11 bytes and is gone after one request. An
  // answer from byte 3, a 503 and a 201 add nothing, hence four requests from byte 4. A partial
  // that already has 10 bytes asks from 10 and then begins again at 0.
  const std::tuple<std::string, std::vector<Reply>, std::string> cases[] = {
      {"0123", {}, "4-"},
      {"0123", {cut}, "4-7-"},
      {"wrong start", {Reply::Ok(kContent)}, "11-"},
      {"0123", {elsewhere, Reply::Status(503, "busy"), Reply::Status(201, "what")}, "4-4-4-4-"},
      {"0123456789", {}, "10-0-"},
  };
  for (const auto& [partial, answers, asked] : cases) {
    EXPECT_EQ(Resume(partial, answers), "file after " + asked);
    EXPECT_EQ(Cache(), (FileTree{{"file", kContent}}));
  }
}

TEST_F(DownloadMgrTest, GivesUpAndKeepsOnlyWhatCanBeResumed) {
  // A fifth attempt would get the right content and end as "file", so this outcome shows that it
  // stops after four.
  EXPECT_EQ(Resume("0123", std::vector(4, Reply::Status(503))), "HTTP 503 after 4-4-4-4-");
  EXPECT_EQ(Resume("0123", std::vector(4, Reply::Status(404, "a page"))), "HTTP 404 after 4-4-4-4-");
  EXPECT_EQ(Cache(), (FileTree{{"file.kumtemp", "0123"}}));
  // "XXXX456789" has the right size, so the hash rejects it. The file is deleted, because resuming
  // it could never give the right content.
  EXPECT_EQ(Resume("XXXX", {}), "md5 not match after 4-");
  EXPECT_EQ(Cache(), FileTree{});
  EXPECT_EQ(Resume("0123", {}, 11), "size not match after 4-");
  EXPECT_EQ(Cache(), FileTree{});
  Engine::Device::Settings().Network = Engine::Reachability::None;
  EXPECT_EQ(Resume("", {Reply::Status(503)}), "net not reachable after 0-");
}

TEST_F(DownloadMgrTest, RunsThreeAtATimeByPriority) {
  for (const char* name : {"/high", "/five", "/also"}) server.Handle(name, [](auto&) { return Reply{"", true}; });
  world.Put("www/dir/low", "in memory");
  const auto request = [](const char* name, uint8_t prior) { return New<DownloadLoaderData>(name, "", 0, prior); };
  // The request with priority 0 comes first in the list, yet has to wait until one of the other
  // three frees its place.
  scheduler->DownLoad({request("dir/low", 0), request("five", 5), request("also", 5), request("high", 9)});
  scheduler->DownLoad(request("five", 1));
  EXPECT_EQ(world.TakeLog(Engine::LogKind::Warning), Lines{"加载重复：在waitingList中已存在 subPath=five"});
  ASSERT_TRUE(world.StepUntil([&] { return Asked().size() >= 3; }));
  EXPECT_EQ(LinesWith(Asked(), "low"), 0u);

  EXPECT_TRUE(scheduler->KillDownload("five"));
  EXPECT_EQ(world.AwaitOutcome(), "dir/low");
  EXPECT_EQ(Cache(), (FileTree{{"dir/low", "in memory"}}));
  EXPECT_EQ(world.TakeLog(Engine::LogKind::Warning), Lines{"不用对比md5值吗？subPath=dir/low"});
  scheduler->KillAllDownload();
  EXPECT_FALSE(scheduler->IsLoading() || scheduler->KillDownload("high"));
  // A killed download reports neither completion nor error.
  EXPECT_EQ(world.Outcomes, Lines{});
}

TEST_F(DownloadMgrTest, AFastLineDoesNotBringALargeFileInOneFrame) {
  std::string content(24 << 20, 'x');
  // The marks differ from their neighbours (0, then 3 at 4099, then 6 at 8198), so a block that is
  // lost or misplaced changes the MD5.
  for (size_t at = 0; at < content.size(); at += 4099) content[at] = static_cast<char>(at);
  server.Handle("/file", [&](auto&) { return Reply::Ok(content); });
  const std::string md5 =
      CMD5::CalculateMD5(std::span(reinterpret_cast<const uint8_t*>(content.data()), content.size()));
  float before = 0, largestStep = 0;
  // exchange returns the previous progress, so this keeps the largest jump between two reports; a
  // file that came in one frame would give 1.
  scheduler->oneProgressAction.Subscribe(
      [&](auto&, float progress) { largestStep = std::max(largestStep, progress - std::exchange(before, progress)); });
  scheduler->DownLoad(New<DownloadLoaderData>(AssetData("file", std::ssize(content), md5, 0), true));
  EXPECT_EQ(world.AwaitOutcome(), "file");
  EXPECT_LT(largestStep, 0.5f);
}

// The handler removes the request while the manager is still reporting on it, so the manager must
// not go on to complete it afterwards.
TEST_F(DownloadMgrTest, AHandlerMayKillTheDownloadThatItIsToldOf) {
  world.Put("www/file", kContent);
  scheduler->oneProgressAction.Subscribe([&](auto&, float) { scheduler->KillAllDownload(); });
  scheduler->DownLoad(New<DownloadLoaderData>("file", "", 0));
  ASSERT_TRUE(world.StepUntil([&] { return !scheduler->IsLoading(); }));
  EXPECT_EQ(world.Outcomes, Lines{});
  EXPECT_EQ(world.TakeFailures(), Lines{});
}

}  // namespace
}  // namespace AssetMgr::HotUpdate
