#pragma once

#include <algorithm>
#include <atomic>
#include <cstddef>
#include <cstdint>
#include <iosfwd>
#include <string>
#include <string_view>

#include "core/disposable.h"
#include "core/values.h"

namespace QuarnCore {

class Any;
class Type;

// Counts by kind how many objects exist, and how many of them are in use. It is told of each construction, disposal,
// reuse and destruction; for most classes a CountedAs does that. Usable from any thread.
//
// The counts stay for the life of the process, so objects may still report while it ends. Recording under a known key
// allocates nothing.
class TypeAllocRecorder {
 public:
  // A text, or a type, which is listed as "Outer.Name".
  class Key {
   public:
    Key(const char* text) : text_(text) {}
    Key(std::string_view text) : text_(text) {}
    Key(const std::string& text) : text_(text) {}
    Key(const Type& type) : type_(&type) {}

   private:
    friend class TypeAllocRecorder;
    std::string_view text_;
    const Type* type_ = nullptr;
  };

  explicit TypeAllocRecorder(std::string name);
  // Named by the type's short name.
  explicit TypeAllocRecorder(const Type& baseType);

  const std::string& Name() const;
  int32_t AllocCount() const;   // constructed and not yet destroyed
  int32_t ActiveCount() const;  // constructed or reused, and not yet disposed
  bool IsEmpty() const;

  void RecordConstructor(const Key& key) const { Record(key, 1, 1); }
  void RecordDestructor(const Key& key) const { Record(key, -1, 0); }
  void RecordDispose(const Key& key) const { Record(key, 0, -1); }
  void RecordReuse(const Key& key) const { Record(key, 0, 1); }

  // A title, a line "active / allocated = key" for each key that has objects, and the totals.
  void PrintStatus(std::ostream& output, std::string_view prefix = "  ", int32_t namePlaceHolder = 16) const;
  std::string ToString() const;

  // ---- All recorders ----

  // On from the start. While it is off nothing is recorded.
  static inline std::atomic<bool> EnableStatistics{true};

  static void GetTotalCount(int64_t& active, int64_t& total);
  // The memory of the process, then every recorder that is not empty, by name.
  static void PrintMemoryStatus(std::ostream& output, std::string_view prefix = "  ", int32_t namePlaceHolder = 16,
                                int32_t totalPlaceHolder = 64);
  static std::string GetMemoryStatus(std::string_view prefix = "  ", int32_t namePlaceHolder = 16,
                                     int32_t totalPlaceHolder = 64);
  // A line for each readable property of `proc`, such as a ProcessInfo, by name. One that fails shows its error.
  static void PrintProcessStatus(std::ostream& output, const Any& proc, std::string_view prefix = "  ",
                                 int32_t namePlaceHolder = 16);

 private:
  struct Store;
  explicit TypeAllocRecorder(Store& store) : store_(store) {}

  void Record(const Key& key, int32_t alloc, int32_t active) const {
    if (EnableStatistics.load(std::memory_order_relaxed)) Count(key, alloc, active);
  }
  void Count(const Key& key, int32_t alloc, int32_t active) const;

  Store& store_;
};

// A name as a template's argument.
template <size_t kSize>
struct CountedName {
  consteval CountedName(const char (&name)[kSize]) { std::copy_n(name, kSize, text); }
  char text[kSize];
};

// The member by which an object is counted for as long as it exists, in the one recorder of its class. The object tells
// it of its disposal.
template <CountedName kClass>
class CountedAs {
 public:
  static const TypeAllocRecorder& Recorder() {
    static const TypeAllocRecorder recorder(kClass.text);
    return recorder;
  }

  // A key's text must outlive it.
  explicit CountedAs(const TypeAllocRecorder::Key& key = kClass.text) : key_(key) {
    Recorder().RecordConstructor(key_);
  }
  CountedAs(const CountedAs&) = delete;
  CountedAs& operator=(const CountedAs&) = delete;
  ~CountedAs() { Recorder().RecordDestructor(key_); }

  void Dispose() const { Recorder().RecordDispose(key_); }

 private:
  const TypeAllocRecorder::Key key_;
};

// An object that does nothing but report its life, under its name or else that of its class.
class AllocTestObject : public Disposable {
 public:
  static const TypeAllocRecorder& Alloc() { return Counted::Recorder(); }

  explicit AllocTestObject(const Text& name = std::nullopt) : key_(name.value_or("AllocTestObject")) {}

 protected:
  void Disposing() override { counted_.Dispose(); }

 private:
  using Counted = CountedAs<"AllocTestObject">;

  const std::string key_;
  const Counted counted_{key_};
};

}  // namespace QuarnCore
