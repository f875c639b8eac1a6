#pragma once

#include <string>
#include <vector>

#include "core/collections/hash_map.h"

namespace QuarnCore::Client {

// Finds listed words in a text, also with units of the skip list between their letters. Finds never overlap: at each
// place the shortest word wins, except that one of a single unit gives way to a longer one. Positions and lengths count
// UTF-16 units. Main thread only; the lists last as long as the engine.
struct IllegalWordDetection {
  // Adds to both lists; nothing happens without words. Capitals A to Z count as small letters. No skip list is an
  // ArgumentNullError, after the words were added.
  static void Init(const std::vector<std::string>& badwords, const Text& skipList);

  static bool Check(std::string_view text) { return DetectIllegalWords(text).Count() > 0; }
  // With the mask's first unit in the place of each unit found.
  static std::string Filter(std::string_view text, std::string_view mask);
  // The length of each find by its start. A text with a capital A to Z counts in lower case altogether.
  static HashMap<int32_t, int32_t> DetectIllegalWords(std::string_view text);
};

}  // namespace QuarnCore::Client
