/*
 * Runs the word filter over a table of texts and compares each with its masked form, using one
 * word list and one set of characters to skip.
 */
#include <gtest/gtest.h>

#include "client/texts/illegal_word_detection.h"
#include "support/engine/test_engine.h"

namespace QuarnCore::Client {
namespace {

TEST(IllegalWords, TheWordFilterMasksTheShortestWordAtEachPlace) {
  const Engine::TestEngine engine;
  // The second argument holds characters that may stand inside a word: "b-a d" still matches
  // "Bad", and the mask covers all five characters. In "none" the mask ends after "no", and in
  // "zzz" the search goes on behind the first two letters, so the last one stays.
  IllegalWordDetection::Init({"Bad", "no", "none", "x", "xy", "zz", "averyverylongword", "\uFFFF!", "éclair", ""},
                             "- ");
  const std::pair<const char*, const char*> kCases[] = {{"so b-a d!", "so *****!"},
                                                        {"none", "**ne"},
                                                        {"x, xy", "*, **"},
                                                        {"zzz", "**z"},
                                                        {"BAD", "***"},
                                                        {"\uFFFF!", "**"},
                                                        {"Éclair", "Éclair"},
                                                        {"Éclair A", "****** A"},
                                                        {"averyverylongword.", "*****************."},
                                                        {"averyverylongwor", "averyverylongwor"},
                                                        {"", ""}};
  for (const auto& [text, filtered] : kCases) EXPECT_EQ(IllegalWordDetection::Filter(text, "*"), filtered);
}

}  // namespace
}  // namespace QuarnCore::Client
