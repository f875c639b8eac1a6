/*
 * Checks the figures that a TimeStatisticsRecoder keeps for each key, through the text reports it
 * prints. One test compares a whole report, the other reads just the order of the keys out of it.
 */
#include "core/time/time_statistics.h"

#include <gtest/gtest.h>

#include "core/pools/string_writer.h"

namespace QuarnCore::Statistics {
namespace {

TEST(TimeStatistics, KeepsTheFiguresOfEachKeyWhileEnabled) {
  TimeStatisticsRecoder recorder("Work");
  for (const int time : {5, 3, 10}) recorder.LogTime("step", time);
  recorder.SetEnable(false);
  recorder.LogTime("unseen", 1);

  StringWriter output;
  recorder.PrintStatus(output, TimeStatisticsRecoder::SortField::NAME, "", 0, 2);
  // The average is 18 / 3 = 6. The time logged while disabled made no entry, hence Total=1.
  EXPECT_EQ(output.ToString(),
            "--\n[Work : Total=1]\n--\nCOUNT=3        MIN=3      MAX=10     AVG=6      = step\n--\n");
  output.Clear();
  TimeStatisticsRecoder::PrintAllStatus(output);
  // A disabled recorder is left out of the joint report.
  EXPECT_EQ(output.ToString().find("[Work"), std::string::npos);
}

TEST(TimeStatistics, SortsByEachFigureEvenWhereADifferenceWouldOverflow) {
  using enum TimeStatisticsRecoder::SortField;
  TimeStatisticsRecoder recorder("Sorted");
  recorder.LogTime("b", INT32_MAX);
  // The smallest value of c is -5 and that of b is INT32_MAX, so comparing by subtraction would
  // overflow int32. An unknown sort field keeps the order of first logging, "bca".
  for (const int time : {-5, 0, 2}) recorder.LogTime("c", time);
  for (const int time : {1, 1}) recorder.LogTime("a", time);

  const std::pair<TimeStatisticsRecoder::SortField, std::string> cases[] = {
      {NAME, "abc"}, {rNAME, "cba"}, {COUNT, "bac"}, {rCOUNT, "cab"},
      {MIN, "cab"},  {MAX, "acb"},   {rAVG, "bac"},  {TimeStatisticsRecoder::SortField{10}, "bca"}};
  for (const auto& [sort, expected] : cases) {
    StringWriter output;
    recorder.PrintStatus(output, sort);
    const std::string& report = output.ToString();
    std::string order;
    // Each key is one letter and follows " = ", a sequence that the figures such as "MIN=3" do not
    // contain.
    for (size_t at = 0; (at = report.find(" = ", at)) != std::string::npos; at += 3) order += report[at + 3];
    EXPECT_EQ(order, expected) << static_cast<int>(sort);
  }
}

}  // namespace
}  // namespace QuarnCore::Statistics
