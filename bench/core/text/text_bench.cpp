/*
 * Times UTF-16 conversion in both directions, a comparison of two type names, and reading the
 * local time. The conversions take their text from kTexts by the benchmark's argument.
 */
#include <benchmark/benchmark.h>

#include <vector>

#include "core/text/compare.h"
#include "core/text/utf16.h"
#include "core/time/date_time.h"

namespace QuarnCore {
namespace {

// Short ASCII, Chinese, and long ASCII. DenseRange(0, 2) below runs over these indexes, so a new
// text needs a wider range.
const char* const kTexts[] = {"7f3a9c52-hero-0042", "联盟公告：今晚八点攻城",
                              "a line of plain text that fills a chat message, "
                              "which is about as long as texts become"};

void EncodeUtf16(benchmark::State& state) {
  std::string text = kTexts[state.range(0)];
  // Two bytes for each UTF-8 byte are always enough, as no byte yields more than one UTF-16 unit.
  // The Chinese text has 11 characters in 33 bytes: it gets 66 bytes and needs 22.
  std::vector<uint8_t> raw(2 * text.size());
  for (auto _ : state) {
    benchmark::DoNotOptimize(Utf16::Encode(text, raw.data()));
    benchmark::ClobberMemory();
  }
}
BENCHMARK(EncodeUtf16)->DenseRange(0, 2);

void DecodeUtf16(benchmark::State& state) {
  std::u16string units = Utf16::ToUnits(kTexts[state.range(0)]);
  for (auto _ : state) {
    benchmark::DoNotOptimize(Utf16::FromUnits(units));
  }
}
BENCHMARK(DecodeUtf16)->DenseRange(0, 2);

void CompareNames(benchmark::State& state) {
  for (auto _ : state) {
    // Both names have 26 characters and agree in the first 22, so neither the length nor the
    // beginning tells them apart.
    benchmark::DoNotOptimize(CompareText("Tabrine.Core.Data.HeroData", "Tabrine.Core.Data.HeroInfo"));
  }
}
BENCHMARK(CompareNames);

void ReadLocalTime(benchmark::State& state) {
  for (auto _ : state) {
    benchmark::DoNotOptimize(DateTime::Now());
  }
}
BENCHMARK(ReadLocalTime);

}  // namespace
}  // namespace QuarnCore
