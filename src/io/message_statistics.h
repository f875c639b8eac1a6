#pragma once

#include <array>
#include <cstdint>
#include <iosfwd>
#include <mutex>
#include <string>
#include <string_view>

namespace QuarnCore {
class Type;
}

namespace QuarnCore::IO {

// Traffic of one message type over all streams of the process. Usable from any thread.
class StatisticsMessageInfo {
 public:
  struct Traffic {
    int32_t sendCount = 0;
    int32_t recvCount = 0;
    int64_t sendBytes = 0;
    int64_t recvBytes = 0;

    int64_t SendAvg() const { return sendCount == 0 ? 0 : sendBytes / sendCount; }
    int64_t RecvAvg() const { return recvCount == 0 ? 0 : recvBytes / recvCount; }
  };

  explicit StatisticsMessageInfo(const Type& msgType) : msgType_(msgType) {}

  const Type& MessageType() const { return msgType_; }
  // The four counters of one moment.
  Traffic Get() const;
  int32_t SendCount() const { return Get().sendCount; }
  int32_t RecvCount() const { return Get().recvCount; }
  int64_t SendBytes() const { return Get().sendBytes; }
  int64_t RecvBytes() const { return Get().recvBytes; }
  int64_t SendAvg() const { return Get().SendAvg(); }
  int64_t RecvAvg() const { return Get().RecvAvg(); }
  std::string GetStatus() const;

  void LogWrite(int64_t used, int32_t count = 1);
  void LogRead(int64_t used, int32_t count = 1);

  // The entry of a type, made at its first use and never removed.
  static StatisticsMessageInfo& Of(const Type& msgType);

 private:
  const Type& msgType_;
  mutable std::mutex lock_;
  Traffic traffic_;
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

// What one stream has counted inside the message at hand. Gathering it here keeps the shared table and its locks out
// of the nested objects, of which a message may hold hundreds.
class StatisticsTally {
 public:
  void Add(const Type& msgType, int64_t used, bool sent) {
    Entry& entry = entries_[(reinterpret_cast<uintptr_t>(&msgType) >> 6) % entries_.size()];
    if (entry.msgType != &msgType || entry.sent != sent) {
      Flush(entry);
      entry.msgType = &msgType;
      entry.sent = sent;
    }
    ++entry.count;
    entry.used += used;
    pending_ = true;
  }
  bool IsPending() const { return pending_; }
  void Flush();

 private:
  struct Entry {
    const Type* msgType = nullptr;
    int64_t used = 0;
    int32_t count = 0;
    bool sent = false;
  };
  static void Flush(Entry& entry);

  std::array<Entry, 16> entries_;
  bool pending_ = false;
};

}  // namespace QuarnCore::IO
