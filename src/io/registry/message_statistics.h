#pragma once

#include <atomic>
#include <cstdint>
#include <iosfwd>
#include <memory>
#include <string>
#include <string_view>

namespace QuarnCore {
class Type;
}

namespace QuarnCore::IO {

// Traffic of one message type over all streams of the process. Usable from any thread.
class StatisticsMessageInfo {
 public:
  const Type* msgType = nullptr;
  int32_t sendCount = 0;
  int32_t recvCount = 0;
  int64_t sendBytes = 0;
  int64_t recvBytes = 0;

  int64_t SendAvg() const { return sendCount == 0 ? 0 : sendBytes / sendCount; }
  int64_t RecvAvg() const { return recvCount == 0 ? 0 : recvBytes / recvCount; }
  std::string GetStatus() const;

  // The counters of one type at this moment.
  static StatisticsMessageInfo Of(const Type& msgType);
};

enum class StatisticsSortField : int32_t {
  NAME = 0,
  SEND = 1,
  RECV = 2,
  SENDB = 3,
  RECVB = 4,
  SENDAV = 5,
  RECVAV = 6,
  rNAME = 7,
  rSEND = 8,
  rRECV = 9,
  rSENDB = 10,
  rRECVB = 11,
  rSENDAV = 12,
  rRECVAV = 13,
};

void PrintStatisticsStatus(std::ostream& output, StatisticsSortField sort, std::string_view prefix,
                           int32_t namePlaceHolder, int32_t totalPlaceHolder);

// The counters of one stream. Only the stream's thread writes them, so that counting an object takes no lock and no
// atomic step; readers add up all streams. What a stream has counted outlives it.
class StatisticsTally {
 public:
  explicit StatisticsTally(bool sends) : sends_(sends) {}
  StatisticsTally(const StatisticsTally&) = delete;
  StatisticsTally& operator=(const StatisticsTally&) = delete;
  ~StatisticsTally();

  // The counters of one type. They stay where they are as long as the tally lives.
  class alignas(32) Entry {
   public:
    void Add(int64_t bytes, int32_t objects) {
      Raise(count, objects);
      Raise(used, bytes);
    }

   private:
    friend class StatisticsTally;
    friend struct StatisticsTable;

    // A load and a store that need not be one step, since only one thread writes.
    template <class T>
    static void Raise(std::atomic<T>& counter, T amount) {
      counter.store(counter.load(std::memory_order_relaxed) + amount, std::memory_order_relaxed);
    }

    const Type* msgType = nullptr;  // changes under the table's lock
    std::atomic<int32_t> count = 0;
    std::atomic<int64_t> used = 0;
    std::unique_ptr<Entry> next;  // another type of the same place
  };
  Entry& Of(const Type& msgType) {
    Entry& entry = entries_[PlaceOf(msgType)];
    if (entry.msgType != &msgType) [[unlikely]]
      return Find(msgType);
    return entry;
  }
  void Add(const Type& msgType, int64_t used, int32_t count) { Of(msgType).Add(used, count); }

 private:
  friend struct StatisticsTable;
  static constexpr size_t kEntries = 128;
  // Records of types lie more than 64 bytes apart.
  static size_t PlaceOf(const Type& msgType) { return reinterpret_cast<uintptr_t>(&msgType) / 64 % kEntries; }
  Entry& Find(const Type& msgType);

  static Entry none_[kEntries];  // holds no type, until the first object is counted

  Entry* entries_ = none_;
  std::unique_ptr<Entry[]> own_;
  const bool sends_;
};

}  // namespace QuarnCore::IO
