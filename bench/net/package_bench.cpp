#include <benchmark/benchmark.h>

#include "io/messages.h"
#include "net/package.h"
#include "stream_work.h"

namespace QuarnCore::Sandrel {
namespace {

using IO::Bench::Small;

struct Package : ISendMessage {
  explicit Package(const IO::IExternalizableFactory& codec) : ISendMessage(codec) {}
};

// What the statistics of game traffic cost a small request, from the message to the package that is sent.
void Encode(benchmark::State& state) {
  IO::MessageFactoryGenerator registry;
  const IO::CodecRow rows[] = {IO::CodecOf<Small>(1)};
  registry.RegistCodeGenFields("Bench", rows);
  Package package(registry);
  auto message = New<Small>();
  message->token = "a41f-00c2";
  MeasureStatistics(state, package.BufferStream(), [&] {
    package.InitWithMessage(MessageType::MSG_REQUEST_C2S, 7, message);
    benchmark::DoNotOptimize(package.BufferStream().Buffer()->GetBuffer());
    package.Disposing();
  });
}
BENCHMARK(Encode)->Name("package/request/statistics");

}  // namespace
}  // namespace QuarnCore::Sandrel
