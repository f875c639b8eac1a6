/*
 * Times a small request on its way into a sendable package and back out of a received one. Traffic
 * supplies the registry and the message, and Encode and Decode each reuse a single package,
 * filling it and disposing of it in every round. The streams inside the packages are handed to
 * MeasureStatistics.
 */
#include <benchmark/benchmark.h>

#include "io/messages.h"
#include "net/messages/package.h"
#include "stream_work.h"

namespace QuarnCore::Sandrel {
namespace {

using IO::Bench::Small;

// One template serves the sending and the receiving class, since both are built from a codec
// alone.
template <class Message>
struct Package : Message {
  explicit Package(const IO::IExternalizableFactory& codec) : Message(codec) {}
};

struct Traffic {
  Traffic() {
    const IO::CodecRow rows[] = {IO::CodecOf<Small>(1)};
    registry.RegistCodeGenFields("Bench", rows);
    message->token = "a41f-00c2";
  }
  IO::MessageFactoryGenerator registry;
  const Ref<Small> message = New<Small>();
};

// What the statistics of game traffic cost a small request, from the message to the package that is sent, and back.
void Encode(benchmark::State& state) {
  // Declared before the package, so the registry outlives the object that was built with it.
  const Traffic traffic;
  Package<ISendMessage> package(traffic.registry);
  MeasureStatistics(state, package.BufferStream(), [&] {
    package.InitWithMessage(MessageType::MSG_REQUEST_C2S, 7, traffic.message);
    benchmark::DoNotOptimize(package.BufferStream().Buffer()->GetBuffer());
    package.Disposing();
  });
}
void Decode(benchmark::State& state) {
  const Traffic traffic;
  Package<ISendMessage> sent(traffic.registry);
  // The request is encoded once, outside the measurement; each round then fills the receiving
  // package from these same bytes.
  sent.InitWithMessage(MessageType::MSG_REQUEST_C2S, 7, traffic.message);
  Package<IRecvMessage> package(traffic.registry);
  MeasureStatistics(state, package.BufferStream(), [&] {
    package.SetBufferPosition(0);
    package.FillBuffer(sent.Bytes());
    package.ReadHead();
    package.BeginBody();
    benchmark::DoNotOptimize(package.ReadBody());
    package.Disposing();
  });
}
BENCHMARK(Encode)->Name("package/encode/statistics");
BENCHMARK(Decode)->Name("package/decode/statistics");

}  // namespace
}  // namespace QuarnCore::Sandrel
