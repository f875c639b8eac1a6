#include "reflection/statistics/type_alloc_recorder.h"

#include <gtest/gtest.h>

#include "core/pools/string_writer.h"
#include "reflection/statistics/process_info.h"

namespace QuarnCore {
namespace {

struct FaultyProcess final : Object {
  int32_t Cores() const { return 4; }
  int64_t Broken() const { throw IOError("gone"); }
  int64_t UsedMemory() const { return 20 * 1024; }
  QUARN_DESCRIBED(FaultyProcess);
};
QUARN_DESCRIBE(FaultyProcess) {
  d.Class("Tests.Outer+FaultyProcess", Base<Object>);
  d.Property("UsedMemory", &FaultyProcess::UsedMemory);
  d.Property("Cores", &FaultyProcess::Cores);
  d.Property("Broken", &FaultyProcess::Broken);
}

TEST(TypeAllocRecorder, ReportsKeysThatHaveObjectsInOrder) {
  const TypeAllocRecorder recorder("Units");
  recorder.RecordConstructor(TypeOf<FaultyProcess>());
  recorder.RecordConstructor("Outer.FaultyProcess");
  recorder.RecordConstructor("gone");
  recorder.RecordDispose("gone");
  recorder.RecordDestructor("gone");
  recorder.RecordConstructor("archer");
  recorder.RecordDispose("archer");
  recorder.RecordDispose("archer");
  recorder.RecordDispose("archer");
  recorder.RecordReuse("archer");
  TypeAllocRecorder::EnableStatistics = false;
  recorder.RecordConstructor("unseen");
  TypeAllocRecorder::EnableStatistics = true;

  EXPECT_EQ(recorder.ToString(),
            "            [Units : Alloc Infomation]\n"
            "            -1 / 1 = archer\n"
            "             2 / 2 = Outer.FaultyProcess\n"
            "             1 / 3 = [Total]\n");
}

TEST(TypeAllocRecorder, TheMemoryReportAndTheTotalsFollowAnObjectsLife) {
  int64_t activeBefore, totalBefore, active, total;
  TypeAllocRecorder::GetTotalCount(activeBefore, totalBefore);
  {
    AllocTestObject object("probe");
    object.Dispose();
    TypeAllocRecorder::GetTotalCount(active, total);
    EXPECT_EQ(active, activeBefore);
    EXPECT_EQ(total, totalBefore + 1);
    EXPECT_NE(TypeAllocRecorder::GetMemoryStatus().find("0 / 1 = probe"), std::string::npos);
  }
  EXPECT_EQ(TypeAllocRecorder::GetMemoryStatus().find("AllocTestObject"), std::string::npos);
  EXPECT_GT(ProcessInfo().WorkingSet(), 100'000);
}

TEST(TypeAllocRecorder, OneFailingFigureOfAProcessDoesNotStopTheOthers) {
  StringWriter output;
  TypeAllocRecorder::PrintProcessStatus(output, New<FaultyProcess>(), "", 0);
  EXPECT_EQ(output.ToString(), "Broken = (gone)\nCores = 4\nUsedMemory = 20.0k\n");
}

}  // namespace
}  // namespace QuarnCore
