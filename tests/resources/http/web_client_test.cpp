/*
 * Pins down what the web client sends and how it takes replies, mostly against a scripted server
 * that returns exact bytes and records each request. Answer() fixes the reply for a path, and
 * Outcome() folds a download into one string, either the body or the error, so that replies can be
 * checked from a table. The last test uses another server for ranges and certificates, which
 * canned bytes cannot show.
 */
#include "resources/http/web_client.h"

#include <gtest/gtest.h>

#include <future>

#include "files/default_resource_loader.h"
#include "files/temp_directory.h"
#include "io/io_util.h"
#include "resources/http/http_source.h"
#include "servers/http_server.h"
#include "support/resources/web_server.h"

namespace QuarnCore::Http {
namespace {

using Support::HttpServer;
using Reply = HttpServer::Reply;

std::string BodyText(const Ref<IO::ByteArray>& bytes) {
  return {bytes->begin(), bytes->end()};
}

struct WebClientTest : testing::Test {
  void Answer(const std::string& path, Reply reply) {
    server.Handle(path, [reply](const auto&) { return reply; });
  }
  // The body, or the message of the error.
  std::string Outcome(const std::string& bytes) {
    // Replaces the reply for the same path on each call, so cases can follow one another within
    // one test.
    Answer("/a", {bytes});
    try {
      return WebClient::DownloadString(server.Url("/a"));
    } catch (const Exception& error) {
      return "error: " + error.Message();
    }
  }

  HttpServer server;
};

TEST_F(WebClientTest, WritesItsHeadsByteForByte) {
  Answer("/a b", Reply::Ok("done"));
  // The path goes out escaped while the server matches it unescaped, and the part after # is never
  // sent.
  WebClient client(server.Url("/a b?b=1#part"));
  client.Request.UserAgent = "agent";
  client.Request.Params.Put("Range", "bytes=5-");
  EXPECT_TRUE(client.Exist());
  // Post() moves the query into the body: "b=1" leaves the request line and makes a Content-Length
  // of 3. The second argument becomes the Referer.
  EXPECT_EQ(WebClient::Post(server.Url("/a b?b=1"), "from"), "done");

  const std::string accept = "Accept: text/html, image/gif, image/jpeg, *; q=.2, */*; q=.2\r\n";
  const auto requests = server.Requests();
  EXPECT_EQ(requests.at(0).head, "GET /a%20b?b=1 HTTP/1.1\r\n" + accept +
                                     "Referer: \r\nAccept-Language: zh-CN\r\nAccept-Encoding: identity\r\n"
                                     "User-Agent: agent\r\nHost: 127.0.0.1\r\nConnection: keep-alive\r\n"
                                     "Cache-Control: no-cache\r\nRange: bytes=5-\r\n\r\n");
  // Header order differs between the two methods: Accept comes first for GET and last for POST.
  // The comparison is of exact bytes, so reordering headers breaks it.
  EXPECT_EQ(requests.at(1).head + requests.at(1).body,
            "POST /a%20b HTTP/1.1\r\nHost: 127.0.0.1\r\nReferer: from\r\nContent-Length: 3\r\n"
            "Content-Type: application/x-www-form-urlencoded\r\nUser-Agent: " +
                HttpRequest().UserAgent + "\r\nConnection: keep-alive\r\nCache-Control: no-cache\r\n" + accept +
                "\r\nb=1");
}

TEST_F(WebClientTest, ReadsWholeRepliesAndRefusesCutOrEndlessOnes) {
  const std::string ok = "HTTP/1.1 200 OK\r\n", chunked = ok + "transfer-encoding: Chunked\r\n\r\n";
  std::string many;
  while (many.size() < 300'000) many += "X-Filler: " + std::string(1000, 'x') + "\r\n";
  // Each pair holds the raw reply and its outcome. Bytes beyond the stated length are ignored, a
  // reply with neither length nor chunks counts as empty, and a 404 still yields its page. Chunk
  // sizes are hexadecimal, so "A" announces ten bytes. Ending where a chunk size is due gives the
  // chunk-ext message, while ending inside a chunk gives the EOF one. The bad redirect is reported
  // without its query.
  const std::pair<std::string, std::string> cases[] = {
      {ok + "content-length: 3\r\n\r\nabcdef", "abc"},
      {ok + "\r\nneither length nor chunks", ""},
      {"HTTP/1.1 404 Gone\r\nContent-Length: 4\r\n\r\npage", "page"},
      {chunked + "2\r\nab\r\nA\r\n0123456789\r\n0\r\n\r\n", "ab0123456789"},
      {chunked + "1a;x=y\r\n", "error: Maybe exists 'chunk-ext' field."},
      {chunked + "-1\r\n", "error: Maybe exists 'chunk-ext' field."},
      {chunked + "2\r\nab\r\n", "error: Maybe exists 'chunk-ext' field."},
      {chunked + "5\r\nab", "error: EOF of stream"},
      {"", "error: EOF of stream"},
      {ok + "Content-Le", "error: EOF of stream"},
      {ok + "Content-Length: 9000000000000\r\n\r\nab", "error: EOF of stream"},
      {ok + "Content-Length: -2\r\n\r\n", "error: The length of the reply is negative"},
      {ok + "Location\r\n\r\n", "error: A header of the reply has no value"},
      {ok + "Location: /relative?token=1\r\n\r\n", "error: Invalid URI : /relative"},
      {ok + "Location: ftp://127.0.0.1/\r\n\r\n", "error: url must start with HTTP or HTTPS."},
      {ok + std::string(100'000, 'x'), "error: A line of the reply is too long"},
      {ok + many, "error: The head of the reply is too large"},
  };
  // Only the start of a reply is shown on failure, since two of them run to 100,000 characters or
  // more.
  for (const auto& [reply, expected] : cases) EXPECT_EQ(Outcome(reply), expected) << reply.substr(0, 80);
}

TEST_F(WebClientTest, FollowsTenRedirectsWithTheSameRequest) {
  server.Handle("/hop/", [&](const HttpServer::Request& request) {
    // "/hop/" has five characters, so the rest is the number of redirects left: "/hop/10" leads
    // through ten of them to "/hop/0", which echoes the body.
    const int left = std::stoi(request.path.substr(5));
    if (left == 0) return Reply::Ok(request.body);
    // The status is 200, so it is the Location header alone that makes the client move on.
    return Reply::Status(200, "", "Location: " + server.Url("/hop/" + std::to_string(left - 1)) + "\r\n");
  });
  WebClient client(server.Url("/hop/10"));
  client.Request.Method = HttpRequest::METHOD_POST;
  client.Request.Content = New<IO::ByteArray>(std::string("form"));
  ASSERT_TRUE(client.Connect());
  EXPECT_EQ(BodyText(client.Response()->ReadContentToEnd()), "form");
  // The query has become the body by the first hop, and it must survive both redirects.
  EXPECT_EQ(WebClient::Post(server.Url("/hop/2?name=a&token=b")), "name=a&token=b");
  // One redirect more than the limit is an error, not a reply.
  EXPECT_THROW(WebClient::Get(server.Url("/hop/11")), IOError);
}

TEST_F(WebClientTest, LetsNoLineBreakOutAndPrintsNoQuery) {
  EXPECT_THROW(Uri(server.Url("/a\r\nHost: other")), FormatError);
  WebClient client(server.Url("/a"));
  // A line break in a header value would start a header of its own, so connecting fails before
  // anything reaches the server.
  client.Request.Params.Put("X", "1\r\nHost: other");
  EXPECT_FALSE(client.Connect());
  EXPECT_TRUE(server.Requests().empty());

  // The reply points back to its own address, so following it never reaches a page and Exist() has
  // to give up.
  Answer("/a", Reply::Status(302, "", "Location: " + server.Url("/a?token=secret") + "\r\n"));
  testing::internal::CaptureStdout();
  testing::internal::CaptureStderr();
  EXPECT_FALSE(WebClient::Exist(server.Url("/a?token=secret")));
  const std::string printed = testing::internal::GetCapturedStdout() + testing::internal::GetCapturedStderr();
  // Finding the bare address proves that something was printed; without that, the absence of the
  // query would prove nothing.
  EXPECT_NE(printed.find("ip : " + server.Url("/a")), std::string::npos);
  EXPECT_EQ(printed.find("secret"), std::string::npos);
}

TEST_F(WebClientTest, GivesUpOnASilentServer) {
  // The head stops after its status line, without the blank line that ends it, so the client is
  // left waiting in the middle of a reply.
  Answer("/a", {.bytes = "HTTP/1.1 200 OK\r\n", .stall = true});
  WebClient client(server.Url("/a"));
  client.TimeoutMS = 20;
  EXPECT_FALSE(client.Connect());
  EXPECT_FALSE(client.Response());
  EXPECT_NE(MessageOf(client.Error()).find("timed out"), std::string::npos);
}

TEST_F(WebClientTest, CallsAFailingHandlerAgainWithoutABody) {
  Answer("/a", Reply::Ok("text"));
  // The handler shares ownership of the promises, so they last even if the test moves on before
  // its final call has returned. A promise can be set only once, hence one for the call with a
  // body and one for the call without.
  const auto told = std::make_shared<std::array<std::promise<Text>, 2>>();
  WebClient::PostAsync(server.Url("/a"), [told](const Text& body) {
    told->at(body ? 0 : 1).set_value(body);
    if (body) throw IOError("broken handler");
  });
  EXPECT_EQ(told->at(0).get_future().get(), "text");
  EXPECT_EQ(told->at(1).get_future().get(), std::nullopt);
}

TEST_F(WebClientTest, ServesTheDefaultLoaderButNoErrorPages) {
  Answer("/a", Reply::Ok("text"));
  // This is no HTTP reply at all, whereas "/missing" simply has no handler set here.
  Answer("/no answer", {"220 this is another service\r\n\r\n"});
  InstallHttpSource();
  IO::DefaultResourceLoader loader;
  Ref<IO::ByteArray> data;
  IO::OpenStream stream;
  ASSERT_TRUE(loader.ExistData(server.Url("/a")) && loader.TryOpenStream(server.Url("/a"), stream));
  EXPECT_EQ(IO::IOUtil::ReadAllText(*stream), "text");
  EXPECT_EQ(BodyText(loader.LoadDataAsync(server.Url("/a")).Result()), "text");
  for (const std::string& none : {server.Url("/missing"), server.Url("/no answer")}) {
    // With || under EXPECT_FALSE, all three ways of asking have to fail for each address.
    EXPECT_FALSE(loader.ExistData(none) || loader.TryLoadData(none, data) || loader.TryOpenStream(none, stream));
  }
}

TEST(WebClientWithARealServerTest, TakesRangesAndChecksCertificates) {
  const TempDirectory dir;
  dir.Put("www/file", "0123456789");
  const Support::WebServer server(dir.path + "www", dir.path);
  WebClient ranged(server.Url("/file"));
  ranged.Request.Params.Put("Range", "bytes=4-");
  // Exist() turns down the partial reply, yet its body stays readable: from offset 4, six of the
  // ten digits.
  EXPECT_FALSE(ranged.Exist());
  EXPECT_EQ(BodyText(ranged.Response()->ReadContentToEnd()), "456789");

  ::setenv("SSL_CERT_FILE", dir.Put("nobody.pem", "").c_str(), 1);
  // The certificate file is empty, so no issuer is known and the server's chain cannot be
  // verified.
  EXPECT_THROW(WebClient::Get(server.SecureUrl("/file")), IOError) << "an unknown chain";
  WebClient trusting(server.SecureUrl("/client"));
  // The client presents the server's own certificate, and "/client" answers with the subject it
  // was shown, hence "CN=localhost".
  trusting.Request.Certificates = {{server.CertificateFile(), server.KeyFile()}};
  // The callback has the last word: it accepts the connection although PolicyError reports a
  // problem.
  trusting.Request.OnRemoteCertificateValidation = [](const ServerCertificate& seen) {
    return seen.Subject == "/CN=localhost" && !seen.PolicyError.empty();
  };
  ASSERT_TRUE(trusting.Exist());
  EXPECT_EQ(BodyText(trusting.Response()->ReadContentToEnd()), "CN=localhost");

  ::setenv("SSL_CERT_FILE", server.CertificateFile().c_str(), 1);
  // The same address now succeeds without a callback, so the variable has to be consulted again
  // for later connections, not just once per process.
  EXPECT_EQ(WebClient::DownloadString(server.SecureUrl("/file")), "0123456789");
  // The chain is known by now, but the certificate is for localhost and not for this address.
  EXPECT_THROW(WebClient::Get(server.SecureUrl("/file", "127.0.0.1")), IOError) << "another host's certificate";
  WebClient doubting(server.SecureUrl("/file"));
  // The callback can also refuse what would otherwise pass.
  doubting.Request.OnRemoteCertificateValidation = [](const ServerCertificate&) { return false; };
  EXPECT_FALSE(doubting.Connect());
  ::unsetenv("SSL_CERT_FILE");
}

}  // namespace
}  // namespace QuarnCore::Http
