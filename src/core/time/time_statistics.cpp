/*
 * Collects count, shortest, longest and total time for text keys in named stores and prints them
 * as sorted reports. A recorder is a handle: it refers to a store and to the enable flag in it.
 * Logging finds or makes the key's entry under the store's lock, then changes the figures under
 * the entry's own lock. A report gathers the entries under the store's lock but reads and prints
 * their figures after releasing it, so a slow stream does not hold up logging.
 */
#include "core/time/time_statistics.h"

#include <algorithm>
#include <vector>

#include "core/collections/hash_map.h"
#include "core/collections/lasting_store.h"
#include "core/numbers/numbers.h"
#include "core/text/compare.h"
#include "core/text/number_text.h"
#include "core/text/printer.h"
#include "core/text/text_utils.h"

namespace QuarnCore::Statistics {

struct TimeStatisticsRecoder::Store : LastingStore<Store> {
  std::atomic<bool> enable{true};
  std::mutex lock;
  HashMap<std::string, Ref<MessageInfo>> entries;
};

namespace {

using MessageInfo = TimeStatisticsRecoder::MessageInfo;
using SortField = TimeStatisticsRecoder::SortField;

// Other threads go on logging, so the sorted figure is read once for each entry.
struct ReportRow {
  const MessageInfo* entry;
  int32_t figure = 0;
};

void SortReport(std::vector<ReportRow>& rows, SortField sort) {
  if (sort < SortField::NAME || sort > SortField::rAVG) return;
  constexpr int32_t (MessageInfo::*kFigures[])() const = {nullptr, &MessageInfo::Count, &MessageInfo::MinUseTime,
                                                          &MessageInfo::MaxUseTime, &MessageInfo::AvgUseTime};
  // The second half of the enum repeats the first, shifted by five: rMAX is 8, and 8 % 5 = 3 picks
  // `MaxUseTime`. Both halves and the table must keep the same order. For names the pointer is
  // null, the figures stay 0 and the text alone decides.
  const auto figure = kFigures[static_cast<size_t>(sort) % std::size(kFigures)];
  if (figure) {
    for (ReportRow& row : rows) row.figure = (row.entry->*figure)();
  }
  std::sort(rows.begin(), rows.end(), [&](const ReportRow& a, const ReportRow& b) {
    return a.figure != b.figure ? a.figure < b.figure : CompareText(a.entry->ID(), b.entry->ID()) < 0;
  });
  // Turns ties around too: under rCOUNT, equal counts come out in falling name order.
  if (sort >= SortField::rNAME) std::reverse(rows.begin(), rows.end());
}

}  // namespace

void MessageInfo::LogTime(int64_t used) {
  const int32_t time = ClampToInt(used);
  const std::lock_guard guard(lock_);
  // The first time is taken as it is, or the initial 0 would stay the minimum.
  figures_.min = figures_.count == 0 ? time : std::min(time, figures_.min);
  figures_.max = std::max(time, figures_.max);
  if (figures_.count == INT32_MAX) return;  // the average stays that of the times counted
  figures_.total += used;
  ++figures_.count;
}

int32_t MessageInfo::Figures::Average() const {
  // Rounds toward zero: times of 3, 6 and 10 give 19 / 3 = 6.
  return count == 0 ? 0 : ClampToInt(total / count);
}

MessageInfo::Figures MessageInfo::Read() const {
  const std::lock_guard guard(lock_);
  return figures_;
}

std::string MessageInfo::GetStatus() const {
  // One copy serves the whole line; separate getters could mix figures from before and after
  // another thread's log.
  const Figures figures = Read();
  const auto padded = [](int32_t figure, int32_t width) {
    return CUtils::FillPlaceHolder(ToText(figure), width, u' ', 0);
  };
  return FormatText("COUNT={0} MIN={1} MAX={2} AVG={3}", padded(figures.count, 8), padded(figures.min, 6),
                    padded(figures.max, 6), padded(figures.Average(), 6));
}

TimeStatisticsRecoder::TimeStatisticsRecoder(std::string name) : TimeStatisticsRecoder(Store::Add(std::move(name))) {}

TimeStatisticsRecoder::TimeStatisticsRecoder(Store& store) : store_(store), enable_(store.enable) {}

const std::string& TimeStatisticsRecoder::Name() const {
  return store_.name;
}

MessageInfo& TimeStatisticsRecoder::Entry(std::string_view msgType) {
  // Held over search and insertion, so two threads with the same new key get one entry. The
  // reference outlasts the lock because the map holds a counted pointer and nothing here removes
  // entries.
  const std::lock_guard guard(store_.lock);
  if (const Ref<MessageInfo>* known = store_.entries.Find(msgType)) return **known;
  const auto entry = New<MessageInfo>(std::string(msgType));
  store_.entries.Add(entry->ID(), entry);
  return *entry;
}

const MessageInfo* TimeStatisticsRecoder::Find(std::string_view msgType) const {
  const std::lock_guard guard(store_.lock);
  return store_.entries.Get(msgType).get();
}

void TimeStatisticsRecoder::PrintStatus(std::ostream& output, SortField sort, std::string_view prefix,
                                        int32_t namePlaceHolder, int32_t totalPlaceHolder) const {
  std::vector<ReportRow> rows;
  {
    const std::lock_guard guard(store_.lock);
    for (const Ref<MessageInfo>& entry : store_.entries.Values()) rows.push_back({entry.get()});
  }
  Printer::PrintLineSeparator(output, totalPlaceHolder);
  Printer::PrintTitle(output, Name(), FormatText("Total={0}", rows.size()), prefix, namePlaceHolder);
  Printer::PrintLineSeparator(output, totalPlaceHolder);
  SortReport(rows, sort);
  // Reads the figures anew, so a line may show a newer number than the one its row was sorted by.
  for (const ReportRow& row : rows) {
    Printer::PrintLine(output, row.entry->GetStatus(), row.entry->ID(), prefix, namePlaceHolder, "");
  }
  Printer::PrintLineSeparator(output, totalPlaceHolder);
}

void TimeStatisticsRecoder::PrintAllStatus(std::ostream& output, SortField sort, std::string_view prefix,
                                           int32_t namePlaceHolder, int32_t totalPlaceHolder) {
  for (Store* store : Store::All()) {
    const TimeStatisticsRecoder recorder(*store);
    if (recorder.Enable()) recorder.PrintStatus(output, sort, prefix, namePlaceHolder, totalPlaceHolder);
  }
}

}  // namespace QuarnCore::Statistics
