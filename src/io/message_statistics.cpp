#include "io/message_statistics.h"

#include <algorithm>
#include <memory>
#include <ostream>
#include <shared_mutex>
#include <unordered_map>
#include <vector>

#include "core/text/printer.h"
#include "core/text/text_utils.h"
#include "reflection/type.h"

namespace QuarnCore::IO {

namespace {

struct Table {
  std::shared_mutex lock;
  std::unordered_map<const Type*, std::unique_ptr<StatisticsMessageInfo>> entries;
};

Table& Statistics() {
  static auto* table = new Table;  // threads may still count while the process ends
  return *table;
}

}  // namespace

StatisticsMessageInfo& StatisticsMessageInfo::Of(const Type& msgType) {
  Table& table = Statistics();
  {
    std::shared_lock guard(table.lock);
    auto found = table.entries.find(&msgType);
    if (found != table.entries.end()) return *found->second;
  }
  std::unique_lock guard(table.lock);
  auto& entry = table.entries[&msgType];
  if (!entry) entry = std::make_unique<StatisticsMessageInfo>(msgType);
  return *entry;
}

StatisticsMessageInfo::Traffic StatisticsMessageInfo::Get() const {
  std::lock_guard guard(lock_);
  return traffic_;
}

void StatisticsMessageInfo::LogWrite(int64_t used, int32_t count) {
  std::lock_guard guard(lock_);
  traffic_.sendCount += count;
  traffic_.sendBytes += used;
}

void StatisticsMessageInfo::LogRead(int64_t used, int32_t count) {
  std::lock_guard guard(lock_);
  traffic_.recvCount += count;
  traffic_.recvBytes += used;
}

std::string StatisticsMessageInfo::GetStatus() const {
  const Traffic now = Get();
  std::string text;
  auto column = [&text](std::string_view name, const std::string& value, int32_t width) {
    text.append(text.empty() ? "" : " ").append(name).append("=");
    text += CUtils::FillPlaceHolder(value, width, ' ', 0);
  };
  column("SEND", std::to_string(now.sendCount), 10);
  column("RECV", std::to_string(now.recvCount), 10);
  column("SENDB", CUtils::ToBytesSizeString(now.sendBytes), 12);
  column("RECVB", CUtils::ToBytesSizeString(now.recvBytes), 12);
  column("SENDAV", CUtils::ToBytesSizeString(now.SendAvg()), 12);
  column("RECVAV", CUtils::ToBytesSizeString(now.RecvAvg()), 12);
  return text;
}

void PrintStatisticsStatus(std::ostream& output, StatisticsSortField sort, std::string_view prefix,
                           int32_t namePlaceHolder, int32_t totalPlaceHolder) {
  std::vector<const StatisticsMessageInfo*> entries;
  {
    Table& table = Statistics();
    std::shared_lock guard(table.lock);
    for (const auto& entry : table.entries) entries.push_back(entry.second.get());
  }
  Printer::PrintLineSeparator(output, totalPlaceHolder);
  Printer::PrintTitle(output, "IOStatistics", "Total=" + std::to_string(entries.size()), prefix, namePlaceHolder);
  Printer::PrintLineSeparator(output, totalPlaceHolder);

  constexpr auto kDescending = static_cast<int32_t>(StatisticsSortField::rNAME);
  const auto order = static_cast<int32_t>(sort);
  if (order >= 0 && order < 2 * kDescending) {
    const auto column = static_cast<StatisticsSortField>(order % kDescending);
    auto key = [column](const StatisticsMessageInfo* entry) -> int64_t {
      switch (column) {
        case StatisticsSortField::SEND:
          return entry->SendCount();
        case StatisticsSortField::RECV:
          return entry->RecvCount();
        case StatisticsSortField::SENDB:
          return entry->SendBytes();
        case StatisticsSortField::RECVB:
          return entry->RecvBytes();
        case StatisticsSortField::SENDAV:
          return entry->SendAvg();
        case StatisticsSortField::RECVAV:
          return entry->RecvAvg();
        default:
          return 0;
      }
    };
    // Keys are taken once: the counters go on changing while the entries are sorted.
    std::vector<std::tuple<int64_t, std::string_view, const StatisticsMessageInfo*>> rows;
    for (const auto* entry : entries) rows.emplace_back(key(entry), entry->MessageType().FullName(), entry);
    std::ranges::sort(rows);
    if (order >= kDescending) std::ranges::reverse(rows);
    std::ranges::transform(rows, entries.begin(), [](const auto& row) { return std::get<2>(row); });
  }

  for (const auto* entry : entries) {
    Printer::PrintLine(output, entry->GetStatus(), entry->MessageType().FullName(), prefix, namePlaceHolder, "");
  }
  Printer::PrintLineSeparator(output, totalPlaceHolder);
}

void StatisticsTally::Flush(Entry& entry) {
  if (!entry.msgType) return;
  auto& info = StatisticsMessageInfo::Of(*entry.msgType);
  entry.sent ? info.LogWrite(entry.used, entry.count) : info.LogRead(entry.used, entry.count);
  entry = {};
}

void StatisticsTally::Flush() {
  for (Entry& entry : entries_) Flush(entry);
  pending_ = false;
}

}  // namespace QuarnCore::IO
