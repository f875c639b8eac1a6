/*
 * Adds up the messages and bytes sent and received for each type. Streams count in a
 * StatisticsTally of their own, where Find gives the entry for a type and needs no lock once the
 * type is known. The shared StatisticsTable lists the open tallies and takes over the sums of each
 * one that ends. Reports work on a Snapshot, which joins both, and one lock guards the table and
 * the growth of the tallies.
 */
#include "io/registry/message_statistics.h"

#include <algorithm>
#include <map>
#include <mutex>
#include <ostream>
#include <set>
#include <tuple>
#include <vector>

#include "core/text/printer.h"
#include "core/text/text_utils.h"
#include "reflection/type.h"

namespace QuarnCore::IO {

// What finished streams have left, and the streams that still count.
struct StatisticsTable {
  std::mutex lock;
  std::map<const Type*, StatisticsMessageInfo> settled;
  std::set<const StatisticsTally*> open;

  static StatisticsTable& Get() {
    static auto* table = new StatisticsTable;  // streams may end later than any static
    return *table;
  }

  // The caller must hold the lock, since another thread's Find may be adding entries to the same
  // tally.
  static void Sum(std::map<const Type*, StatisticsMessageInfo>& sums, const StatisticsTally& tally) {
    for (size_t i = 0; i < StatisticsTally::kEntries; ++i) {
      for (const auto* entry = &tally.entries_[i]; entry && entry->msgType; entry = entry->next.get()) {
        // The counters move on while they are read, and relaxed loads don't tie count and bytes
        // together, so the two may be slightly apart.
        const int32_t count = entry->count.load(std::memory_order_relaxed);
        if (count == 0) continue;  // its first body is under way, or failed
        StatisticsMessageInfo& info = sums[entry->msgType];
        info.msgType = entry->msgType;
        (tally.sends_ ? info.sendCount : info.recvCount) += count;
        (tally.sends_ ? info.sendBytes : info.recvBytes) += entry->used.load(std::memory_order_relaxed);
      }
    }
  }

  std::map<const Type*, StatisticsMessageInfo> Snapshot() {
    std::lock_guard guard(lock);
    auto sums = settled;
    for (const StatisticsTally* tally : open) Sum(sums, *tally);
    return sums;
  }
};

StatisticsTally::Entry StatisticsTally::none_[kEntries];

StatisticsTally::~StatisticsTally() {
  // A tally that never counted is not in the table, so it ends without taking the lock.
  if (!own_) return;
  StatisticsTable& table = StatisticsTable::Get();
  std::lock_guard guard(table.lock);
  // Summing and erasing under one lock lets a Snapshot see this tally as either open or settled,
  // so it is neither missed nor counted twice.
  StatisticsTable::Sum(table.settled, *this);
  table.open.erase(this);
}

// The search runs unlocked because only this method changes the chains, so one tally must not be
// searched from two threads at once. Entries never move, and the reference holds until the tally
// ends.
StatisticsTally::Entry& StatisticsTally::Find(const Type& msgType) {
  Entry* entry = &entries_[PlaceOf(msgType)];
  while (entry->msgType != &msgType && entry->next) entry = entry->next.get();
  if (entry->msgType == &msgType) return *entry;

  StatisticsTable& table = StatisticsTable::Get();
  std::lock_guard guard(table.lock);
  // The first type brings the tally its own array and its place in the table. The place is looked
  // up again because entry still points into the array used before.
  if (!own_) {
    own_ = std::make_unique<Entry[]>(kEntries);
    entries_ = own_.get();
    entry = &entries_[PlaceOf(msgType)];
    table.open.insert(this);
  }
  // A place already taken means another type shares it, and entry is then the chain's last link.
  if (entry->msgType) {
    entry->next = std::make_unique<Entry>();
    entry = entry->next.get();
  }
  entry->msgType = &msgType;
  return *entry;
}

StatisticsMessageInfo StatisticsMessageInfo::Of(const Type& msgType) {
  // A type without messages gets a fresh record in the temporary map, which is why msgType is set
  // afterwards.
  auto info = StatisticsTable::Get().Snapshot()[&msgType];
  info.msgType = &msgType;
  return info;
}

std::string StatisticsMessageInfo::GetStatus() const {
  std::string text;
  auto column = [&text](std::string_view name, const std::string& value, int32_t width) {
    text.append(text.empty() ? "" : " ").append(name).append("=");
    text += CUtils::FillPlaceHolder(value, width, ' ', 0);
  };
  column("SEND", std::to_string(sendCount), 10);
  column("RECV", std::to_string(recvCount), 10);
  column("SENDB", CUtils::ToBytesSizeString(sendBytes), 12);
  column("RECVB", CUtils::ToBytesSizeString(recvBytes), 12);
  column("SENDAV", CUtils::ToBytesSizeString(SendAvg()), 12);
  column("RECVAV", CUtils::ToBytesSizeString(RecvAvg()), 12);
  return text;
}

void PrintStatisticsStatus(std::ostream& output, StatisticsSortField sort, std::string_view prefix,
                           int32_t namePlaceHolder, int32_t totalPlaceHolder) {
  // Values from rNAME on repeat the fields before it in descending order: kDescending + 2 takes
  // the key of 2 and reverses the rows.
  constexpr auto kDescending = static_cast<int32_t>(StatisticsSortField::rNAME);
  const auto order = static_cast<int32_t>(sort);
  auto key = [order](const StatisticsMessageInfo& info) -> int64_t {
    switch (static_cast<StatisticsSortField>(order % kDescending)) {
      case StatisticsSortField::SEND:
        return info.sendCount;
      case StatisticsSortField::RECV:
        return info.recvCount;
      case StatisticsSortField::SENDB:
        return info.sendBytes;
      case StatisticsSortField::RECVB:
        return info.recvBytes;
      case StatisticsSortField::SENDAV:
        return info.SendAvg();
      case StatisticsSortField::RECVAV:
        return info.RecvAvg();
      default:
        return 0;
    }
  };
  std::vector<StatisticsMessageInfo> rows;
  for (const auto& entry : StatisticsTable::Get().Snapshot()) rows.push_back(entry.second);
  // For a value outside both halves the rows keep the map's order, which goes by the address of
  // the type.
  if (order >= 0 && order < 2 * kDescending) {
    std::ranges::sort(rows, [&](const StatisticsMessageInfo& a, const StatisticsMessageInfo& b) {
      // The name settles equal keys, and sorting by name works through a key of 0 for every row.
      // Reversing turns the ties as well: A and B with 5 and C with 9 come out as C, B, A.
      return std::tuple(key(a), std::string_view(a.msgType->FullName())) <
             std::tuple(key(b), std::string_view(b.msgType->FullName()));
    });
    if (order >= kDescending) std::ranges::reverse(rows);
  }

  Printer::PrintLineSeparator(output, totalPlaceHolder);
  Printer::PrintTitle(output, "IOStatistics", "Total=" + std::to_string(rows.size()), prefix, namePlaceHolder);
  Printer::PrintLineSeparator(output, totalPlaceHolder);
  for (const StatisticsMessageInfo& info : rows) {
    Printer::PrintLine(output, info.GetStatus(), info.msgType->FullName(), prefix, namePlaceHolder, "");
  }
  Printer::PrintLineSeparator(output, totalPlaceHolder);
}

}  // namespace QuarnCore::IO
