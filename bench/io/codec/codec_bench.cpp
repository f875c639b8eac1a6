/*
 * Times three message shapes through the project's codec and through Protocol Buffers. A Make
 * overload fills a message and its Protocol Buffers twin from the same expressions, so both sides
 * carry equal values. Encode and Decode look up the codec in a fresh Registry, run once untimed
 * and then hand the repeated work to MeasureStream; the Protobuf templates use only the twin.
 */
#include <benchmark/benchmark.h>

#include "allocations.h"
#include "io/memory_streams.h"
#include "io/messages.h"
#include "messages.pb.h"
#include "stream_work.h"

namespace QuarnCore::IO::Bench {
namespace {

// Heroes holds Hero records and those hold Equip records, so the nested types need rows of their
// own beside the outer message.
struct Registry : MessageFactoryGenerator {
  Registry() {
    const CodecRow rows[] = {CodecOf<Small>(1), CodecOf<Equip>(2), CodecOf<Hero>(3), CodecOf<Heroes>(4)};
    RegistCodeGenFields("Bench", rows);
    // Moves writes its own bytes through WriteExternal, so it is registered by type and has no
    // codec row.
    RegistExternalizable(TypeOf<Moves>());
  }
};

// The unnamed pointer only selects the overload, so the templates can pass a null pointer of type
// M. Each assignment's result feeds the setter, which keeps the two messages equal.
Small Make(const Small*, bench::Small& other) {
  Small message;
  other.set_requestid(message.requestId = 1234);
  other.set_heroid(message.heroId = 30017);
  other.set_count(message.count = 3);
  other.set_auto_(message.isAuto = true);
  other.set_token(*(message.token = "a41f-00c2"));
  return message;
}

Heroes Make(const Heroes*, bench::Heroes& other) {
  Heroes message;
  other.set_code(message.code = 200);
  message.heroes = New<ArrayList<Ref<Hero>>>();
  for (int i = 0; i < 100; ++i) {
    auto hero = New<Hero>();
    auto& twin = *other.add_heroes();
    twin.set_id(hero->id = 30000 + i);
    // The number stays at four digits, from 1000 to 1099, so each text has the usual 36 characters
    // of a UUID.
    twin.set_uuid(*(hero->uuid = "7c9e6679-7425-40de-944b-e07fc1f9" + std::to_string(1000 + i)));
    // Every fourth record, 25 of the 100, has a name outside ASCII, so text conversion takes part
    // in the measurement.
    twin.set_name(*(hero->name = i % 4 ? "Swordsman" : "剑士"));
    twin.set_level(hero->level = 60 + i);
    twin.set_star(hero->star = 5);
    twin.set_exp(hero->exp = 1234567 * i);
    twin.set_power(hero->power = 1000.5 * i);
    twin.set_locked(hero->locked = i % 2);
    hero->skills = New<ArrayList<int32_t>>();
    for (int k = 0; k < 4; ++k) {
      hero->skills->Add(100000 + k);
      twin.add_skills(100000 + k);
    }
    hero->equips = New<ArrayList<Ref<Equip>>>();
    for (int k = 0; k < 2; ++k) {
      auto equip = New<Equip>();
      auto& equip_twin = *twin.add_equips();
      equip_twin.set_id(equip->id = 200000 + k);
      equip_twin.set_level(equip->level = 10);
      equip_twin.set_slot(equip->slot = k);
      hero->equips->Add(equip);
    }
    message.heroes->Add(hero);
  }
  return message;
}

Moves Make(const Moves*, bench::Moves& other) {
  Moves message;
  other.set_frame(message.frame = 4711);
  message.moves = New<ArrayList<Move>>();
  for (uint32_t i = 0; i < 200; ++i) {
    // The index is cast before subtracting, since unsigned arithmetic would wrap below zero. The
    // first move has dx -100 and dy 50, the last one dx 99 and dy -149, so both signs occur.
    const Move move{1000 + i, i % 7, static_cast<int32_t>(i) - 100, 50 - static_cast<int32_t>(i), 33 * i};
    message.moves->Add(move);
    auto& twin = *other.add_moves();
    twin.set_object(move.object);
    twin.set_state(move.state);
    twin.set_dx(move.dx);
    twin.set_dy(move.dy);
    twin.set_time(move.time);
  }
  return message;
}

template <class M, class P, bool kStatistics, bool kVlq = false>
void Encode(benchmark::State& state) {
  Registry registry;
  // Set before the codec is fetched and before the first byte is written, so that the untimed and
  // the timed encodes use the same number format.
  registry.SetUseVLQ(kVlq);
  P twin;
  const M message = Make(static_cast<const M*>(nullptr), twin);
  const TypeCodec& codec = *registry.GetCodec(TypeOf<M>());
  MemoryOutputStream output(&registry);
  // This untimed encode lets the buffer reach its full size before measuring starts.
  output.EncodeSerializable(codec, message);
  MeasureStream<kStatistics>(state, output, [&] {
    // Without going back to the start, each round would append another message and the buffer
    // would keep growing.
    output.SetPosition(0);
    output.EncodeSerializable(codec, message);
    benchmark::DoNotOptimize(output.Buffer()->GetBuffer());
  });
}

template <class M, class P, bool kStatistics, bool kVlq = false>
void Decode(benchmark::State& state) {
  Registry registry;
  registry.SetUseVLQ(kVlq);
  P twin;
  const M message = Make(static_cast<const M*>(nullptr), twin);
  const TypeCodec& codec = *registry.GetCodec(TypeOf<M>());
  MemoryOutputStream output(&registry);
  output.EncodeSerializable(codec, message);
  // Reads the bytes that were just encoded, with the same registry and number format. A decode
  // with another setting would not match them.
  MemoryInputStream input(output.Buffer(), &registry);
  input.SetPosition(0);
  auto kept = codec.CreateToFill();  // or the allocator would give its last page back in every round
  input.DecodeSerializable(codec, *kept);
  MeasureStream<kStatistics>(state, input, [&] {
    input.SetPosition(0);
    // A new object in each round, so the time includes creating and releasing the records, as in
    // ProtobufDecode.
    auto copy = codec.CreateToFill();
    input.DecodeSerializable(codec, *copy);
    benchmark::DoNotOptimize(copy);
  });
}

template <class M, class P>
void ProtobufEncode(benchmark::State& state) {
  P twin;
  Make(static_cast<const M*>(nullptr), twin);
  // Sized exactly once, which is enough because the twin no longer changes. SerializeToArray fails
  // when the space is too small.
  std::vector<uint8_t> buffer(twin.ByteSizeLong());
  const MeasureBytes measure(state, static_cast<int64_t>(buffer.size()));
  for (auto _ : state) {
    twin.SerializeToArray(buffer.data(), static_cast<int>(buffer.size()));
    benchmark::DoNotOptimize(buffer.data());
  }
}

template <class M, class P>
void ProtobufDecode(benchmark::State& state) {
  P twin;
  Make(static_cast<const M*>(nullptr), twin);
  const std::string bytes = twin.SerializeAsString();
  const MeasureBytes measure(state, static_cast<int64_t>(bytes.size()));
  for (auto _ : state) {
    // Declared inside the loop, so no round can reuse the memory of the one before.
    P copy;
    copy.ParseFromString(bytes);
    benchmark::DoNotOptimize(copy);
  }
}

BENCHMARK(Encode<Small, bench::Small, false>)->Name("encode/request");
BENCHMARK(Encode<Small, bench::Small, true>)->Name("encode/request/statistics");
BENCHMARK(ProtobufEncode<Small, bench::Small>)->Name("encode/request/protobuf");
BENCHMARK(Decode<Small, bench::Small, false>)->Name("decode/request");
BENCHMARK(Decode<Small, bench::Small, true>)->Name("decode/request/statistics");
BENCHMARK(ProtobufDecode<Small, bench::Small>)->Name("decode/request/protobuf");

BENCHMARK(Encode<Heroes, bench::Heroes, false>)->Name("encode/100_records");
BENCHMARK(Encode<Heroes, bench::Heroes, true>)->Name("encode/100_records/statistics");
BENCHMARK(ProtobufEncode<Heroes, bench::Heroes>)->Name("encode/100_records/protobuf");
BENCHMARK(Decode<Heroes, bench::Heroes, false>)->Name("decode/100_records");
BENCHMARK(Decode<Heroes, bench::Heroes, true>)->Name("decode/100_records/statistics");
BENCHMARK(ProtobufDecode<Heroes, bench::Heroes>)->Name("decode/100_records/protobuf");

// Only the Moves rows switch VLQ on, as this message consists of variable-length numbers; the
// other rows keep the default of false.
BENCHMARK(Encode<Moves, bench::Moves, false, true>)->Name("encode/zone");
BENCHMARK(Encode<Moves, bench::Moves, true, true>)->Name("encode/zone/statistics");
BENCHMARK(ProtobufEncode<Moves, bench::Moves>)->Name("encode/zone/protobuf");
BENCHMARK(Decode<Moves, bench::Moves, false, true>)->Name("decode/zone");
BENCHMARK(Decode<Moves, bench::Moves, true, true>)->Name("decode/zone/statistics");
BENCHMARK(ProtobufDecode<Moves, bench::Moves>)->Name("decode/zone/protobuf");

}  // namespace
}  // namespace QuarnCore::IO::Bench
