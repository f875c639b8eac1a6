// Two typical messages through our codec and through Protocol Buffers, and how long the registry takes to build.
#include <benchmark/benchmark.h>

#include <cstdio>

#include "allocations.h"
#include "io/codec/clone_utils.h"
#include "io/memory_streams.h"
#include "net/messages/message_code_manager.h"
#include "protocol.pb.h"
#include "protocol/client/battle.h"
#include "protocol/client/fight.h"
#include "protocol/client/hero.h"
#include "protocol/orm/hero.h"
#include "protocol/serializer.h"
#include "stream_work.h"

namespace {

using namespace QuarnCore;
using namespace Tabrine::Core;
using namespace Tabrine::Core::Protocol::Client;

// Uuid(7) gives 7f3c9a52-100007. Adding 100000 keeps the number at six digits, so the texts made
// here are equally long.
std::string Uuid(int number) {
  return "7f3c9a52-" + std::to_string(100000 + number);
}

const char* const kAttributes[] = {"HP", "ATK", "DEF", "SPEED", "CRIT", "DODGE"};

// Either kind of message is filled by the same values.
Ref<Object> OurHeroes() {
  auto message = New<ClientQueryBagHeroResponse>();
  auto heroes = New<HashMap<std::string, Ref<ORM::BagHeroData>>>();
  // The map is already in the message while it is being filled, which works because both refer to
  // the same object.
  message->s2c_heros->Add(1, heroes);
  for (int i = 0; i < 100; ++i) {
    auto bag = New<ORM::BagHeroData>();
    // The hero data exists as soon as the bag is created, so it is filled in place.
    ORM::HeroData& hero = *bag->HeroData;
    hero.Uuid = Uuid(i);
    hero.ConfigId = 10000 + i;
    hero.Level = i;
    hero.Quality = 5;
    hero.HeroPower = 123456 + i;
    hero.HeroHighestPower = 223456 + i;
    // The four texts depend on the slot alone and are therefore the same for each hero.
    for (int slot = 1; slot <= 4; ++slot) hero.EquipUuidsMap->Add(slot, Uuid(slot));
    for (const char* name : kAttributes) hero.HeroBaseinfo->Add(name, i * 1.5);
    bag->HitPercent = 1;
    heroes->Add(Uuid(i), bag);
  }
  return message;
}

bench::ClientQueryBagHeroResponse TheirHeroes() {
  bench::ClientQueryBagHeroResponse message;
  message.set_s2c_code(200);
  // A Protocol Buffers map cannot have a map as its value, so the inner one sits in a message of
  // its own. Reading key 1 creates that entry.
  auto& heroes = *(*message.mutable_s2c_heros())[1].mutable_heroes();
  for (int i = 0; i < 100; ++i) {
    bench::BagHeroData& bag = heroes[Uuid(i)];
    bench::HeroData& hero = *bag.mutable_herodata();
    hero.set_uuid(Uuid(i));
    hero.set_configid(10000 + i);
    hero.set_level(i);
    hero.set_quality(5);
    hero.set_heropower(123456 + i);
    hero.set_herohighestpower(223456 + i);
    for (int slot = 1; slot <= 4; ++slot) (*hero.mutable_equipuuidsmap())[slot] = Uuid(slot);
    for (const char* name : kAttributes) (*hero.mutable_herobaseinfo())[name] = i * 1.5;
    bag.set_hitpercent(1);
  }
  return message;
}

Ref<Object> OurFight() {
  auto message = New<ClientFightResultRequest>();
  message->RandomUuid = Uuid(1);
  // Both names refer to the one new object, so filling result fills the message.
  auto result = message->ResultInfo = New<FightResultInfo>();
  result->battle_info = New<BattleInfo>();
  // Odd units go to the left side and even ones to the right, five each, and every unit gets four
  // skills.
  for (int i = 0; i < 10; ++i) {
    auto unit = New<UnitInfo>();
    unit->uuid = Uuid(i);
    unit->cfgid = i;
    unit->power = i * 1000.5;
    for (const char* name : kAttributes) unit->attr_info->Add(name, i * 1.5);
    for (int skill = 0; skill < 4; ++skill) {
      auto one = New<SkillOne>();
      one->cfgid = skill;
      one->level = i;
      unit->skill_info->skill->Add(one);
    }
    (i % 2 ? result->battle_info->left : result->battle_info->right)->Add(unit);
  }
  // Ticks run from 0 to 32967 in steps of 33, and the uuids repeat those of the ten units above.
  for (int i = 0; i < 1000; ++i) {
    auto operation = New<Operation>();
    operation->op = i % 5;
    operation->tick = i * 33;
    operation->uuid = Uuid(i % 10);
    result->operation_list->Add(operation);
  }
  return message;
}

bench::ClientFightResultRequest TheirFight() {
  bench::ClientFightResultRequest message;
  message.set_randomuuid(Uuid(1));
  bench::FightResultInfo& result = *message.mutable_resultinfo();
  for (int i = 0; i < 10; ++i) {
    bench::BattleInfo& battle = *result.mutable_battle_info();
    // Chooses the sides by the same rule as OurFight, so both lists hold the same units in the
    // same order.
    bench::UnitInfo& unit = *(i % 2 ? battle.add_left() : battle.add_right());
    unit.set_uuid(Uuid(i));
    unit.set_cfgid(i);
    unit.set_power(i * 1000.5);
    for (const char* name : kAttributes) (*unit.mutable_attr_info())[name] = i * 1.5;
    // Merely asking for the mutable sub-message marks it as present, so it is encoded even though
    // it is empty.
    unit.mutable_skill_info()->mutable_ultimate();
    for (int skill = 0; skill < 4; ++skill) {
      bench::SkillOne& one = *unit.mutable_skill_info()->add_skill();
      one.set_cfgid(skill);
      one.set_level(i);
    }
  }
  for (int i = 0; i < 1000; ++i) {
    bench::Operation& operation = *result.add_operation_list();
    operation.set_op(i % 5);
    operation.set_tick(i * 33);
    operation.set_uuid(Uuid(i % 10));
  }
  return message;
}

// Built on the first call and then shared. OurEncode and OurDecode call it while setting up, which
// keeps the construction out of their timed rounds.
const Serializer& Registry() {
  static const Serializer registry;
  return registry;
}

template <Ref<Object> (*Make)(), bool kStatistics = false>
void OurEncode(benchmark::State& state) {
  const Ref<Object> message = Make();
  IO::MemoryOutputStream output(&Registry());
  // Untimed, so the buffer has grown to the message's size before the first measured round.
  output.PutObj(message);
  MeasureStream<kStatistics>(state, output, [&] {
    // Starts the stream over, otherwise each round would add a message behind the previous one.
    output.Reset();
    output.PutObj(message);
  });
}

template <Ref<Object> (*Make)(), bool kStatistics = false>
void OurDecode(benchmark::State& state) {
  IO::MemoryOutputStream output(&Registry());
  output.PutObj(Make());
  IO::MemoryInputStream input(output.Buffer(), &Registry());
  MeasureStream<kStatistics>(state, input, [&] {
    // Goes back to the start, since the previous round has consumed the bytes.
    input.Reset();
    benchmark::DoNotOptimize(input.GetObj<Object>());
  });
}

template <Ref<Object> (*Make)()>
void OurClone(benchmark::State& state) {
  const Ref<Object> message = Make();
  // Zero bytes are given, as a clone yields an object and no encoded message whose size could be
  // reported.
  const MeasureBytes measure(state, 0);
  for (auto _ : state) benchmark::DoNotOptimize(IO::CloneUtils::Clone(Registry(), message));
}

template <auto Make>
void TheirEncode(benchmark::State& state) {
  const auto message = Make();
  // Supplies the size to report and also gives the string its capacity, which clear keeps, so the
  // rounds need not grow it again.
  std::string bytes = message.SerializeAsString();
  const MeasureBytes measure(state, bytes.size());
  for (auto _ : state) {
    bytes.clear();
    message.SerializeToString(&bytes);
  }
}

template <auto Make>
void TheirDecode(benchmark::State& state) {
  const std::string bytes = Make().SerializeAsString();
  const MeasureBytes measure(state, bytes.size());
  for (auto _ : state) {
    // The type is derived from what Make returns, and a fresh message each round means that no
    // memory is reused.
    decltype(Make()) message;
    message.ParseFromString(bytes);
    benchmark::DoNotOptimize(message);
  }
}

void BuildRegistry(benchmark::State& state) {
  for (auto _ : state) {
    // Deliberately a local object and not Registry(), whose shared instance is built only once.
    // The code manager is built from it and so comes second.
    const Serializer registry;
    const QuarnCore::Protocol::MessageCodeManager texts(registry);
    benchmark::DoNotOptimize(texts);
  }
}

// Starts a separate program for each round, so anything a process sets up just once has to be done
// again. That program must print the seconds it took as its first output.
void FirstRegistry(benchmark::State& state) {
  for (auto _ : state) {
    // The macro is a string literal, joined with the quotes at compile time; the quotes let the
    // path contain spaces.
    FILE* program = popen("'" FIRST_REGISTRY "'", "r");
    double seconds = 0;
    // False if the program could not be started or did not begin its output with a number.
    const bool answered = program && std::fscanf(program, "%lf", &seconds) == 1;
    // Runs before the failure is reported, so the pipe is closed and the child waited for in both
    // cases.
    if (program) pclose(program);
    if (!answered) return state.SkipWithError("no answer from " FIRST_REGISTRY);
    // Reports the figure that the program printed, not the time spent here on starting it and
    // reading from it.
    state.SetIterationTime(seconds);
  }
}

BENCHMARK(OurEncode<OurHeroes>);
BENCHMARK(TheirEncode<TheirHeroes>);
BENCHMARK(OurDecode<OurHeroes>);
BENCHMARK(TheirDecode<TheirHeroes>);
BENCHMARK(OurClone<OurHeroes>);
BENCHMARK(OurEncode<OurFight>);
BENCHMARK(TheirEncode<TheirFight>);
BENCHMARK(OurDecode<OurFight>);
BENCHMARK(TheirDecode<TheirFight>);
BENCHMARK(OurClone<OurFight>);
BENCHMARK(OurEncode<OurHeroes, true>)->Name("OurEncode<OurHeroes>/statistics");
BENCHMARK(OurDecode<OurHeroes, true>)->Name("OurDecode<OurHeroes>/statistics");
BENCHMARK(OurEncode<OurFight, true>)->Name("OurEncode<OurFight>/statistics");
BENCHMARK(OurDecode<OurFight, true>)->Name("OurDecode<OurFight>/statistics");
// The number of rounds is fixed, as the library would choose it by the reported seconds and take
// no account of the cost of starting processes.
BENCHMARK(FirstRegistry)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(50);
BENCHMARK(BuildRegistry)->Unit(benchmark::kMillisecond);

}  // namespace
