/*
 * Feeds the decoding queue with pushes cut into pieces and collects what its callback sees in one
 * string. Received bytes are first queued as streams and then decoded in one go; the callback gets
 * either a package or an error and adds one entry for it.
 */
#include <gtest/gtest.h>

#include "core/collections/array.h"
#include "net/messages.h"
#include "net/messages/message_pool.h"
#include "net/messages/protocol_decoding.h"

namespace QuarnCore::Sandrel {
namespace {

struct ProtocolDecodingTest : testing::Test {
  using Package = Loan<SandrelClient::MessagePool::RecvMessage>;
  using Bytes = std::vector<uint8_t>;

  // Pushes of these texts, one behind the other.
  Bytes Pushes(std::initializer_list<std::string> texts) {
    Bytes bytes;
    for (const std::string& text : texts) {
      const auto news = New<Game::News>();
      news->text = text;
      const auto package = pool.AllocSend();
      package->InitWithMessage(MessageType::MSG_NOTIFY, 0, news);
      bytes.insert(bytes.end(), package->Bytes().begin(), package->Bytes().end());
    }
    return bytes;
  }
  void Receive(std::span<const uint8_t> bytes, size_t chunk) {
    for (size_t at = 0; at < bytes.size(); at += chunk) {
      // The last piece may be shorter than the others, hence the minimum.
      decoder.Enqueue(New<IO::MemoryStream>(New<IO::ByteArray>(bytes.subspan(at, std::min(chunk, bytes.size() - at)))));
    }
    decoder.DecodeQueue();
  }

  const Ref<IO::MessageFactoryGenerator> codec = Game::Codec();
  SandrelClient::MessagePool pool{*codec};
  std::string seen;
  // Declared behind the pool and the string, so that it is destroyed before what its callbacks
  // use.
  ProtocolDecodingQueue<Package> decoder{100, [this] { return pool.AllocRecv(); },
                                         [this](Package& package, const std::exception_ptr& error) {
                                           const Text text =
                                               error ? MessageOf(error) : As<Game::News>(package->ReadBody())->text;
                                           // The queue hands this exception back to the same
                                           // callback as an error, which then adds "refused;" in
                                           // place of the text.
                                           if (text == "bad") throw Exception("refused");
                                           seen += *text + ";";
                                         }};
};

TEST_F(ProtocolDecodingTest, GoesOnAfterAFailingCallbackHoweverTheBytesAreCut) {
  const Bytes bytes = Pushes({"a", "bad", "b"});
  // Runs from single bytes up to everything in one piece, so heads and bodies are cut at every
  // possible place.
  for (size_t chunk = 1; chunk <= bytes.size(); ++chunk) {
    Receive(bytes, chunk);
    EXPECT_EQ(std::exchange(seen, ""), "a;refused;b;") << chunk;
  }
  // The head and two bytes of the body: Dispose has to report the package that never became whole.
  Receive(std::span(bytes).first(6), 6);
  decoder.Dispose();
  EXPECT_EQ(seen, "EOF of stream;");
}

TEST_F(ProtocolDecodingTest, RefusesEverythingBehindAnOversizedHead) {
  // The limit itself is already too much: 100 is refused where 100 is the limit. The valid push
  // behind it adds nothing, nor does Dispose.
  Receive(Bytes{4, 100, 0, 0}, 4);
  Receive(Pushes({"a"}), 99);
  decoder.Dispose();
  EXPECT_EQ(seen, "PkgLength:100 out of limit:100 ;");
}

}  // namespace

}  // namespace QuarnCore::Sandrel
