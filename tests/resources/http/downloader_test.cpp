/*
 * Exercises copying from a source in limited chunks, first through a bare downloader, then through
 * a stream that is read while it fills, and last over HTTP. A stream has to be started before it
 * is read, and an error in the copying is left on the stream for the reader to look up.
 */
#include <gtest/gtest.h>

#include "core/collections/array.h"
#include "io/io_util.h"
#include "resources/http/www_downloader_stream.h"
#include "servers/http_server.h"
#include "support/core/log_recorder.h"

namespace QuarnCore::Http {
namespace {

TEST(DownloaderTest, ALimitCutsTheChunks) {
  IO::MemoryStream source(New<IO::ByteArray>(2500));
  IO::Downloader downloader(source, 4096);
  downloader.BytesLimitPerSec = 1000;
  std::vector<size_t> chunks;
  downloader.BytesLoaded.Subscribe([&](std::span<const uint8_t> chunk) {
    chunks.push_back(chunk.size());
    downloader.BytesLimitPerSec = 0;  // spares the pauses
  });
  downloader.Run();
  // The limit is 0 after the first chunk, yet the second still has 1000 bytes: the size is settled
  // before copying begins, and 2500 leaves 500 for the last.
  EXPECT_EQ(chunks, (std::vector<size_t>{1000, 1000, 500}));
  EXPECT_TRUE(downloader.IsDone() && !downloader.Error());
}

TEST(DownloaderTest, ASlowReaderHoldsTheCopyingUpAndDisposalEndsIt) {
  IO::DownloaderStream stream(New<IO::MemoryStream>(New<IO::ByteArray>(1000)), 25, false, 10);
  uint8_t room[64];
  EXPECT_THROW(stream.Read(room), InvalidOperationError);
  stream.Start();
  for (int read = 10; read <= 500; read += 10) {
    ASSERT_EQ(stream.Read(room), 10);
    // Copying may run at most 30 bytes ahead of the reader. After 500 bytes read, no more than 530
    // of the 1000 are taken, so Dispose() below interrupts unfinished work.
    ASSERT_LE(stream.BytesReaded(), read + 30);
  }
  stream.Dispose();
  EXPECT_TRUE(stream.IsDone());
  EXPECT_EQ(stream.Read(room), 0);
}

TEST(DownloaderTest, ACutReplyEndsTheStreamAndLeavesItsError) {
  const LogRecorder quiet;
  Support::HttpServer server;
  server.Handle("/a",
                [](auto&) { return Support::HttpServer::Reply{"HTTP/1.1 200 OK\r\nContent-Length: 9\r\n\r\nabcde"}; });
  const auto stream = WWWDownloaderStream::CreateDownlader(server.Url("/a"), false, 1, 2);
  stream->Start();
  EXPECT_EQ(IO::IOUtil::ReadAllText(*stream), "abcde");
  // Five of the nine promised bytes arrive. Reading ends normally with them, so only Error()
  // reveals the cut.
  EXPECT_TRUE(stream->Error() && !stream->WWWError());
  stream->Dispose();
}

}  // namespace

}  // namespace QuarnCore::Http
