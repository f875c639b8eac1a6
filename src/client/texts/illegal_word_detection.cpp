#include "client/texts/illegal_word_detection.h"

#include <unicode/uchar.h>

#include <algorithm>
#include <bitset>
#include <unordered_set>

#include "core/errors.h"
#include "core/text/utf16.h"
#include "engine/frame/per_engine.h"

namespace QuarnCore::Client {
namespace {

bool IsAsciiCapital(char16_t unit) {
  return unit >= u'A' && unit <= u'Z';
}

// Small tables by unit refuse most places at once; only what passes them is looked up among the words.
class WordList {
 public:
  void Add(std::u16string word) {
    for (size_t p = 0; p < word.size(); ++p) {
      if (IsAsciiCapital(word[p])) word[p] += u'a' - u'A';
      fastCheck[word[p]] |= 1 << std::min(p, kLastBit);
    }
    fastLength[word.front()] |= 1 << std::min(word.size() - 1, kLastBit);
    startCache[word.front()] = std::max(startCache[word.front()], static_cast<uint32_t>(word.size()));
    endCache.set(word.back());
    wordsSet.insert(std::move(word));
  }

  void Skip(char16_t unit) { SkipBitArray.set(unit); }
  bool IsEmpty() const { return wordsSet.empty(); }

  // The units that the word at the start of the text covers; 0 when none begins there.
  size_t LengthAt(std::u16string_view text) {
    const char16_t first = text[0];
    if (startCache[first] == 0) return 0;
    dectectedBuffer.assign(1, first);
    for (size_t j = 1; j < text.size() && dectectedBuffer.size() < startCache[first]; ++j) {
      const char16_t unit = text[j];
      if (SkipBitArray[unit]) continue;
      const size_t bit = std::min(dectectedBuffer.size(), kLastBit);
      if (fastCheck[unit] >> bit == 0) break;
      dectectedBuffer += unit;
      if ((fastLength[first] >> bit & 1) && endCache[unit] && wordsSet.contains(dectectedBuffer)) return j + 1;
    }
    return fastLength[first] & 1;
  }

 private:
  static constexpr size_t kUnits = 0x10000;
  static constexpr size_t kLastBit = 7;  // it stands for all that come later too

  std::unordered_set<std::u16string> wordsSet;
  uint8_t fastCheck[kUnits] = {};    // a bit for each position at which the unit stands in a word
  uint8_t fastLength[kUnits] = {};   // a bit for each last position of a word that the unit begins
  uint32_t startCache[kUnits] = {};  // the length of the longest of those
  std::bitset<kUnits> endCache;
  std::bitset<kUnits> SkipBitArray;
  std::u16string dectectedBuffer;
};

}  // namespace

void IllegalWordDetection::Init(const std::vector<std::string>& badwords, const Text& skipList) {
  if (badwords.empty()) return;
  WordList& words = Engine::PerEngine<WordList>();
  for (const std::string& word : badwords) {
    if (!word.empty()) words.Add(Utf16::ToUnits(word));
  }
  if (words.IsEmpty()) throw ArgumentError("All words are empty");
  RequireArgument(skipList, "skipList");
  for (const char16_t unit : Utf16::ToUnits(*skipList)) words.Skip(unit);
}

std::string IllegalWordDetection::Filter(std::string_view text, std::string_view mask) {
  const HashMap<int32_t, int32_t> finds = DetectIllegalWords(text);
  if (finds.Count() == 0) return std::string(text);
  if (mask.empty()) throw ArgumentOutOfRangeError("The mask is empty");
  const char16_t cover = Utf16::ToUnits(mask)[0];
  std::u16string units = Utf16::ToUnits(text);
  for (const auto& [start, length] : finds) std::fill_n(units.begin() + start, length, cover);
  return Utf16::FromUnits(units);
}

HashMap<int32_t, int32_t> IllegalWordDetection::DetectIllegalWords(std::string_view text) {
  std::u16string units = Utf16::ToUnits(text);
  if (std::ranges::any_of(units, IsAsciiCapital)) {
    for (char16_t& unit : units) unit = static_cast<char16_t>(u_tolower(unit));
  }
  WordList& words = Engine::PerEngine<WordList>();
  HashMap<int32_t, int32_t> finds;
  for (size_t start = 0; start < units.size();) {
    const size_t length = words.LengthAt(std::u16string_view(units).substr(start));
    if (length > 0) finds.Add(static_cast<int32_t>(start), static_cast<int32_t>(length));
    start += std::max<size_t>(length, 1);
  }
  return finds;
}

}  // namespace QuarnCore::Client
