/*
 * Runs web requests against a local HTTP server and local files, and checks what they send, what
 * they keep of an answer and how they end. A test registers an answer with Serve, builds a request
 * for the returned address and passes it to Await, or steps the engine itself where the time in
 * between matters. Failures show in the request's Error and Failed, not as exceptions.
 */
#include "engine/web/web_request.h"

#include <gtest/gtest.h>

#include <thread>

#include "core/errors.h"
#include "core/time/clock.h"
#include "servers/http_server.h"
#include "support/engine/test_engine.h"

namespace QuarnCore::Engine {
namespace {

using Reply = Support::HttpServer::Reply;

struct WebRequestTest : testing::Test {
  std::string Serve(const std::string& path, Reply reply) {
    // The handler keeps its own copy of the reply, since it answers long after this call has
    // returned.
    server.Handle(path, [reply](const auto&) { return reply; });
    return server.Url(path);
  }
  static Ref<WebRequest> Await(const Ref<WebRequest>& request) { return request->Send()->Wait(); }

  Support::HttpServer server;
  TestEngine engine;
};

// Gathers a body piece by piece and lets the test decide through goOn after each piece whether the
// request goes on.
struct Collector : BodyReceiver {
  void OnLength(int64_t bytes) override { length = bytes; }
  bool OnData(WebRequest& request, std::span<const uint8_t> piece) override {
    data.append(piece.begin(), piece.end());
    // The piece is stored first, so even a refused one is in data. A request that is already done
    // stops here without asking goOn.
    return !request.IsDone() && goOn(request);
  }
  void OnComplete() override { complete = true; }

  std::function<bool(WebRequest&)> goOn = [](WebRequest&) { return true; };
  int64_t length = 0;
  std::string data;
  bool complete = false;
};

TEST_F(WebRequestTest, PostsFormsAndBytesWithHeaders) {
  const std::string url = Serve("/login", Reply::Ok("welcome"));
  const auto form = WebRequest::PostForm(url, {{"a b", "1&2"}, {"名", ""}});
  form->SetHeader("Sign", "old");
  // Header names ignore case, so this replaces the value instead of adding a second header.
  form->SetHeader("sign", "new");
  // A line break in the value would start another header line, so it is refused when set.
  EXPECT_THROW(form->SetHeader("A", "b\r\nC: d"), ArgumentError);
  EXPECT_EQ(Await(form)->BodyText(), "welcome");
  // The explicit length keeps the zero byte and what follows it in the body.
  Await(WebRequest::Post(url, std::string("a\0b", 3), "application/json"));

  const auto seen = server.Requests();
  ASSERT_EQ(seen.size(), 2u);
  // Names and values are escaped apart, so the "&" inside the value becomes %26 and can't be taken
  // for a separator. An empty value still leaves its "=".
  EXPECT_EQ(seen[0].method + seen[0].body + seen[0].Header("Sign"), "POSTa%20b=1%262&%E5%90%8D=new");
  // 16 characters of content type and 3 bytes of body make 19.
  EXPECT_EQ(seen[1].Header("Content-Type") + seen[1].body, std::string("application/jsona\0b", 19));
}

TEST_F(WebRequestTest, AFailingStatusIsAnErrorWhoseAnswerStaysReadable) {
  const auto request =
      Await(WebRequest::Get(Serve("/a", Reply::Status(416, "too far", "Content-Range: bytes */5\r\n"))));
  EXPECT_EQ(request->Error(), "HTTP 416");
  EXPECT_EQ(request->Status(), 416);
  EXPECT_EQ(request->ResponseHeader("content-range"), "bytes */5");
  EXPECT_EQ(request->BodyText(), "too far");
}

TEST_F(WebRequestTest, ACutBodyAndASilentServerAreErrors) {
  // The answer promises nine bytes and ends after three.
  EXPECT_TRUE(Await(WebRequest::Get(Serve("/cut", {"HTTP/1.1 200 OK\r\nContent-Length: 9\r\n\r\nabc"})))->Failed());
  const auto slow = WebRequest::Get(Serve("/slow", {"HTTP/1.1 200 OK\r\nContent-Length: 4\r\n\r\na", true}));
  ManualClock clock;
  slow->TimeoutSeconds = 1;
  slow->Send();
  // Waits for the first byte to arrive; one of the four promised gives the progress of 0.25.
  ASSERT_TRUE(engine.StepUntil([&] { return slow->Progress() > 0; }));
  for (int look = 0; look < 4; ++look) {
    EXPECT_EQ(slow->Progress(), 0.25f);
    // Moves the manual clock far past the limit of one second, so the test needs no sleep.
    clock.AdvanceMS(60'000);
    engine.Step();
  }
  EXPECT_EQ(slow->Error(), "Timeout was reached");
}

TEST_F(WebRequestTest, ReadsFilesButNeverByRedirect) {
  const std::string path = engine.Put("a b.txt", "local");
  // A plain path, a file address with a raw blank and one with the blank escaped all reach the
  // same file.
  for (const std::string& url : {path, "file://" + path, "file://" + engine.Folder + "/a%20b.txt"}) {
    EXPECT_EQ(Await(WebRequest::Get(url))->BodyText(), "local");
  }
  EXPECT_TRUE(Await(WebRequest::Get(path + ".none"))->Failed());
  EXPECT_TRUE(Await(WebRequest::Get("jar:file://" + path))->Error().ends_with("not available"));

  const auto via = [&](const std::string& to) {
    return Await(WebRequest::Get(Serve("/moved", Reply::Status(302, "gone", "Old: 1\r\nLocation: " + to + "\r\n"))));
  };
  const auto followed = via(Serve("/new", Reply::Ok("here")));
  // Only the last answer counts: its status, its body, and none of the headers of the redirect.
  EXPECT_TRUE(followed->BodyText() == "here" && followed->Status() == 200 && !followed->ResponseHeader("Old"));
  // The same kind of address works when asked for directly, but an answer from a server can't lead
  // to it.
  const auto refused = via("file://" + engine.Put("secret", "secret"));
  EXPECT_TRUE(refused->Failed());
  EXPECT_EQ(refused->BodyText(), "");
}

TEST_F(WebRequestTest, AReceiverTakesTheBodyAndMayEndTheRequest) {
  const std::string body(3'000'000, 'x');
  const std::string url = Serve("/big", Reply::Ok(body));
  const auto fetch = [&](std::function<bool(WebRequest&)> goOn, const std::string& error) {
    const auto collector = New<Collector>();
    collector->goOn = std::move(goOn);
    const auto request = WebRequest::Get(url);
    request->Receiver = collector;
    EXPECT_EQ(Await(request)->Error(), error);
    // With a receiver set, the request keeps no copy of the body.
    EXPECT_EQ(request->Bytes()->Length(), 0);
    EXPECT_EQ(collector->length, 3'000'000);
    // The receiver is told of completion only when the request ends without an error.
    EXPECT_EQ(collector->complete, error.empty());
    return collector->data;
  };
  EXPECT_TRUE(fetch([](WebRequest& request) { return request.Status() == 200; }, "") == body);
  fetch([](WebRequest&) { return false; }, "Request aborted");
  // Disposing the request ends it even though the receiver then asks to go on.
  fetch([](WebRequest& request) { return request.Dispose(), true; }, "Request aborted");
  // What a receiver throws becomes the request's error and is recorded as a failure of the engine,
  // once.
  fetch([](WebRequest&) -> bool { throw IOError("disk full"); }, "disk full");
  EXPECT_EQ(engine.TakeFailures().size(), 1u);
}

TEST_F(WebRequestTest, OtherThreadsOnlyReadTheFlagWhichTheEnginesEndSetsToo) {
  const std::string path = engine.Put("a", "text");
  Ref<WebRequest> request;
  // The request is sent from another thread but can't be done yet, because the engine hasn't
  // stepped since. Joining makes the assignment visible here before the next step.
  std::thread([&] { EXPECT_FALSE((request = WebRequest::Get(path)->Send())->IsDone()); }).join();
  engine.Step();
  std::thread([&] { EXPECT_TRUE(request->IsDone() && request->BodyText() == "text"); }).join();

  request = WebRequest::Get(path)->Send();
  engine.Restart();
  // A restart doesn't leave the pending request open: it ends with an error, so a thread waiting
  // for the flag gets free.
  EXPECT_EQ(request->Error(), "Request aborted");
}

}  // namespace
}  // namespace QuarnCore::Engine
