#pragma once

#include <atomic>
#include <cstdint>
#include <iosfwd>
#include <mutex>
#include <string>
#include <string_view>

namespace QuarnCore::Statistics {

// How often and how long timed pieces of work ran, by the text that names them. Usable from any thread.
// What a recorder holds stays for the life of the process, whatever becomes of the object itself.
class TimeStatisticsRecoder {
 public:
  // The figures of one key, in milliseconds.
  class MessageInfo {
   public:
    explicit MessageInfo(std::string id) : id_(std::move(id)) {}

    void LogTime(int64_t used);

    const std::string& ID() const { return id_; }
    int32_t Count() const { return Read().count; }
    int32_t AvgUseTime() const { return Read().Average(); }
    int32_t MaxUseTime() const { return Read().max; }
    int32_t MinUseTime() const { return Read().min; }
    // "COUNT=3        MIN=3      MAX=10     AVG=6     ".
    std::string GetStatus() const;

   private:
    struct Figures {
      int32_t count = 0;
      int32_t max = 0;
      int32_t min = 0;
      int64_t total = 0;
      int32_t Average() const;
    };
    Figures Read() const;

    const std::string id_;
    mutable std::mutex lock_;
    Figures figures_;
  };

  // The order of a report: ascending, or with "r" descending.
  enum class SortField { NAME, COUNT, MIN, MAX, AVG, rNAME, rCOUNT, rMIN, rMAX, rAVG };

  explicit TimeStatisticsRecoder(std::string name);

  const std::string& Name() const;
  // A recorder that is switched off records nothing and is left out by PrintAllStatus.
  bool Enable() const { return enable_.load(std::memory_order_relaxed); }
  void SetEnable(bool enable) { enable_.store(enable, std::memory_order_relaxed); }

  void LogTime(std::string_view msgType, int64_t useTime) {
    if (Enable()) Entry(msgType).LogTime(useTime);
  }
  // The figures of the key, made when it is new. Who logs often under one key keeps them, and asks Enable itself.
  MessageInfo& Entry(std::string_view msgType);
  // Null for a key that was never logged.
  const MessageInfo* Find(std::string_view msgType) const;

  void PrintStatus(std::ostream& output, SortField sort = SortField::NAME, std::string_view prefix = "  ",
                   int32_t namePlaceHolder = 16, int32_t totalPlaceHolder = 64) const;
  static void PrintAllStatus(std::ostream& output, SortField sort = SortField::NAME, std::string_view prefix = "  ",
                             int32_t namePlaceHolder = 16, int32_t totalPlaceHolder = 64);

 private:
  struct Store;
  explicit TimeStatisticsRecoder(Store& store);

  Store& store_;
  std::atomic<bool>& enable_;
};

}  // namespace QuarnCore::Statistics
