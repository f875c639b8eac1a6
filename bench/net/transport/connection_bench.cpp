// Requests over loopback, beside a bare Asio client that exchanges the same bytes with the same server, and what a
// frame costs.

#include <benchmark/benchmark.h>

#include <algorithm>
#include <asio/io_context.hpp>
#include <asio/ip/tcp.hpp>
#include <asio/read.hpp>
#include <asio/write.hpp>
#include <deque>
#include <semaphore>

#include "allocations.h"
#include "core/collections/array.h"
#include "core/log/logger.h"
#include "io/registry/message_factory_generator.h"
#include "net/connector/gate_client.h"
#include "servers/game_server.h"

using namespace QuarnCore;
using SandrelClient::GateClient;
using SteadyClock = std::chrono::steady_clock;

namespace {

// The server echoes this route, and every message made here carries it.
constexpr int kRoute = 1000;
constexpr int kBodyBytes = 64;
constexpr int kRequestsPerRound = 1000;

IO::BinaryMessage Message() {
  return IO::BinaryMessage::FromSegment(kRoute, {New<IO::ByteArray>(kBodyBytes), 0, kBodyBytes});
}

// Reports the requests a second as items, and the time that 99 of 100 stay below.
class Latencies {
 public:
  void Add(SteadyClock::time_point begin) {
    times_.push_back(std::chrono::duration<double, std::micro>(SteadyClock::now() - begin).count());
  }
  void Report(benchmark::State& state) {
    // Multiplies before dividing, as integers would otherwise lose the fraction: 1000 times give
    // index 990. At least one time must have been added.
    const auto at = times_.begin() + times_.size() * 99 / 100;
    // Puts the right value at this one position without sorting the rest, so the original order is
    // lost.
    std::nth_element(times_.begin(), at, times_.end());
    state.counters["p99_us"] = *at;
    state.SetItemsProcessed(static_cast<int64_t>(times_.size()));
  }

 private:
  std::vector<double> times_;
};

struct Server {
  struct Silence : Log::LoggerFactory {
    Ref<Log::Logger> CreateLogger(const TextArg&) override { return New<Log::BlankLogger>(); }
  };
  Server() {
    // The factory is set for the whole program, and its blank loggers keep log output out of the
    // timings.
    Log::LoggerFactory::SetFactory(New<Silence>());
    server.Echo(kRoute);
  }
  // Declared before server, whose initialiser uses it.
  const Ref<IO::MessageFactoryGenerator> codec = New<IO::MessageFactoryGenerator>();
  Support::GameServer server{codec};
};

struct Connected : Server {
  // Returns only once the callback has reported the connection, so benchmarks start with a client
  // that is ready. The callback writes to a local variable, which the waiting loop keeps alive.
  Connected() {
    bool entered = false;
    client.Connect(server.Address(), 10000, nullptr, [&](auto&) { entered = true; });
    while (!entered) client.Update();
  }
  GateClient client{codec};
};

// Counts what the network thread hands over, and lets the main thread sleep until there is something.
class Arrivals {
 public:
  void Add() { arrived_.release(); }
  // How many have arrived in all.
  int Wait() {
    arrived_.acquire();
    for (++count_; arrived_.try_acquire();) ++count_;
    return count_;
  }

 private:
  std::counting_semaphore<> arrived_{0};
  int count_ = 0;
};

// `state.range(0)` requests are always under way.
void BM_Requests(benchmark::State& state) {
  Connected peers;
  const IO::BinaryMessage message = Message();
  Latencies latencies;
  Arrivals arrivals;
  peers.client.NetHandleResponseImmediately.Subscribe([&](auto&) { arrivals.Add(); });
  int unsent = 0;
  int answered = 0;
  // A std::function, because the lambda has to call itself by name. Requests under way refer to
  // it, so it must outlive them.
  std::function<void()> send = [&] {
    --unsent;
    peers.client.RequestBinary(message, [&, begin = SteadyClock::now()](auto&, auto&) {
      latencies.Add(begin);
      ++answered;
      // Each answer starts the next request, which keeps the number under way constant. With 100
      // at a time, the first 900 answers send another and the last 100 let the round run out.
      if (unsent > 0) send();
    });
  };
  for (auto _ : state) {
    unsent = kRequestsPerRound;
    // answered runs on across rounds, like the total in Arrivals, so the goal is relative to its
    // current value.
    const int all = answered + kRequestsPerRound;
    for (int i = 0; i < state.range(0); ++i) send();
    while (answered < all) {
      // Repeats Update until the handled answers catch up with those announced, as one call need
      // not cover them all, and then sleeps again.
      for (const int arrived = arrivals.Wait(); answered < arrived;) peers.client.Update();
    }
  }
  latencies.Report(state);
}
BENCHMARK(BM_Requests)->Arg(1)->Arg(100)->UseRealTime()->Unit(benchmark::kMillisecond);

// A bare Asio client. It handles the answers on its one thread, or hands them over to the main thread as the connector
// does.
void Echo(benchmark::State& state, bool hand_over) {
  Server peers;
  asio::io_context context(1);
  asio::ip::tcp::socket socket(context);
  socket.connect({asio::ip::address_v4::loopback(), static_cast<uint16_t>(peers.server.Port())});
  // Turns off Nagle's algorithm, which could hold small requests back while earlier data is
  // unacknowledged.
  socket.set_option(asio::ip::tcp::no_delay(true));

  SandrelClient::MessagePool::SendMessage request(*peers.codec);
  request.InitWithMessage(Sandrel::MessageType::MSG_REQUEST_C2S, 1, Message());
  // The reads have a fixed length, which relies on the echo being as long as the request.
  std::vector<uint8_t> response(request.Bytes().size());
  // Answers on one connection are matched to requests in order, so the front belongs to the oldest
  // one still open.
  std::deque<SteadyClock::time_point> begins;
  Latencies latencies;
  Arrivals arrivals;
  int unsent = 0;
  int unread = 0;
  const auto send = [&] {
    --unsent;
    begins.push_back(SteadyClock::now());
    asio::write(socket, asio::buffer(request.Bytes().data(), request.Bytes().size()));
  };
  const auto answered = [&] {
    latencies.Add(begins.front());
    begins.pop_front();
    if (unsent > 0) send();
  };
  std::function<void()> read = [&] {
    asio::async_read(socket, asio::buffer(response), [&](const asio::error_code&, size_t) {
      hand_over ? arrivals.Add() : answered();
      // Only one read is pending at a time. After the last answer none is started, so the context
      // runs out of work and run returns.
      if (--unread > 0) read();
    });
  };
  int handled = 0;
  for (auto _ : state) {
    unsent = unread = kRequestsPerRound;
    const int all = handled + kRequestsPerRound;
    for (int i = 0; i < state.range(0); ++i) send();
    read();
    // A context whose run has returned stays stopped, and without this call the next run would
    // return at once.
    context.restart();
    if (!hand_over) {
      context.run();
      continue;
    }
    // From here the network thread handles unread and the reads, while the main thread alone
    // touches begins and unsent. That is why those two need no lock.
    std::thread network([&] { context.run(); });
    while (handled < all) {
      for (const int arrived = arrivals.Wait(); handled < arrived; ++handled) answered();
    }
    // Must finish before the next round sets unread again.
    network.join();
  }
  latencies.Report(state);
}
BENCHMARK_CAPTURE(Echo, bare_asio, false)->Arg(1)->Arg(100)->UseRealTime()->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Echo, bare_asio_two_threads, true)->Arg(1)->Arg(100)->UseRealTime()->Unit(benchmark::kMillisecond);

// One frame that finds ten thousand responses.
void BM_UpdateWithQueuedResponses(benchmark::State& state) {
  constexpr int kResponses = 10000;
  Connected peers;
  const IO::BinaryMessage message = Message();
  int answered = 0;
  for (auto _ : state) {
    answered = 0;
    // Expects 13 bytes besides the body for each response, so 10000 x 77 = 770000 bytes more than
    // before.
    const int64_t all = peers.client.TotalRecvBytes() + kResponses * (13 + kBodyBytes);
    // No Update runs while these are sent and received, so the answers pile up for the timed call.
    for (int i = 0; i < kResponses; ++i) peers.client.RequestBinary(message, [&](auto&, auto&) { ++answered; });
    while (peers.client.TotalRecvBytes() < all) std::this_thread::yield();
    std::this_thread::sleep_for(std::chrono::milliseconds(1));  // the last ones are still being queued

    const auto begin = SteadyClock::now();
    peers.client.Update();
    // Just the first Update is timed. The loop after it works off any remainder, so the next round
    // begins with nothing queued.
    state.SetIterationTime(std::chrono::duration<double>(SteadyClock::now() - begin).count());
    while (answered < kResponses) peers.client.Update();
  }
}
BENCHMARK(BM_UpdateWithQueuedResponses)->Iterations(20)->UseManualTime()->Unit(benchmark::kMillisecond);

void BM_IdleUpdate(benchmark::State& state) {
  Connected peers;
  CountAllocations count(state);
  for (auto _ : state) peers.client.Update();
}
BENCHMARK(BM_IdleUpdate);

}  // namespace
