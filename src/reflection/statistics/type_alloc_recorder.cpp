/*
 * Keeps counts of allocated and active objects by key and prints them as tables. A recorder is a
 * handle on a Store, where Count changes the total and the key's tuple together under the store's
 * lock. Printing copies the counts under that lock and formats them after its release. The static
 * methods go through the stores and lock them one at a time, so sums over several recorders are
 * not a single snapshot.
 */
#include "reflection/statistics/type_alloc_recorder.h"

#include <algorithm>
#include <mutex>
#include <vector>

#include "core/collections/hash_map.h"
#include "core/collections/lasting_store.h"
#include "core/pools/string_writer.h"
#include "core/text/compare.h"
#include "core/text/printer.h"
#include "core/text/text_utils.h"
#include "reflection/access/conversions.h"
#include "reflection/access/property_util.h"
#include "reflection/statistics/process_info.h"
#include "reflection/text/reports.h"

namespace QuarnCore {

struct TypeAllocRecorder::Store : LastingStore<Store> {
  struct Tuple {
    int32_t AllocCount = 0;
    int32_t ActiveCount = 0;

    // An object disposed but not yet destroyed leaves 0 active and 1 allocated, so its key is
    // still listed.
    bool IsEmpty() const { return AllocCount < 1 && ActiveCount < 1; }
    std::string ToString() const { return FormatText("{0} / {1}", ActiveCount, AllocCount); }
  };

  // Guards the total, both maps and the tuples. Total() takes it itself, so it must not be called
  // with the lock held; both Of() expect the caller to hold it.
  std::mutex lock;
  Tuple total;
  // Holds the tuples by reference, so they stay in place when the map grows. `byType` relies on
  // that, as it keeps bare pointers to them; entries are not removed here.
  HashMap<std::string, Ref<Tuple>> byText;
  HashMap<const Type*, Tuple*> byType;  // spares making a type's name at every record

  Tuple Total() {
    const std::lock_guard guard(lock);
    return total;
  }
  Tuple& Of(std::string_view key) {
    if (!byText.ContainsKey(key)) byText.Add(std::string(key), New<Tuple>());
    return *byText.At(key);
  }
  Tuple& Of(const Type& type) {
    if (Tuple* known = byType.Get(&type)) return *known;
    // Reached at the first record of a type; later ones end at the pointer lookup above. Types
    // with the same visible name share one tuple.
    Tuple& tuple = Of(Printer::ToVisibleName(type));
    byType.Add(&type, &tuple);
    return tuple;
  }
};

namespace {

std::string ProcessFigure(const PropertyInfo& figure, const Any& proc) {
  try {
    const Any value = figure.GetValue(proc.Address());
    // The property's name decides the format, since a bare number doesn't tell whether it counts
    // bytes: "PrivateMemorySize" is shown as a size, "Threads" as plain text.
    const auto named = [&](std::string_view word) { return figure.Name.find(word) != std::string_view::npos; };
    if (named("Memory") || named("WorkingSet")) {
      return CUtils::ToBytesSizeString(CUtils::ConvertTo(value, TypeOf<int64_t>()).As<int64_t>());
    }
    return value ? CUtils::ConvertTo(value, TypeOf<std::string>()).As<std::string>() : std::string();
  } catch (const std::exception& error) {
    return FormatText("({0})", error.what());
  }
}

}  // namespace

TypeAllocRecorder::TypeAllocRecorder(std::string name) : store_(Store::Add(std::move(name))) {}

TypeAllocRecorder::TypeAllocRecorder(const Type& baseType) : TypeAllocRecorder(std::string(baseType.Name())) {}

const std::string& TypeAllocRecorder::Name() const {
  return store_.name;
}

int32_t TypeAllocRecorder::AllocCount() const {
  return store_.Total().AllocCount;
}

int32_t TypeAllocRecorder::ActiveCount() const {
  return store_.Total().ActiveCount;
}

bool TypeAllocRecorder::IsEmpty() const {
  return store_.Total().IsEmpty();
}

void TypeAllocRecorder::Count(const Key& key, int32_t alloc, int32_t active) const {
  const std::lock_guard guard(store_.lock);
  // A key not seen before gets its tuple here. Construction takes both tuples from 0 active and 0
  // allocated to 1 and 1, disposal to 0 and 1, destruction to 0 and 0.
  for (Store::Tuple* tuple : {&store_.total, key.type_ ? &store_.Of(*key.type_) : &store_.Of(key.text_)}) {
    tuple->AllocCount += alloc;
    tuple->ActiveCount += active;
  }
}

void TypeAllocRecorder::PrintStatus(std::ostream& output, std::string_view prefix, int32_t namePlaceHolder) const {
  std::vector<std::pair<std::string, Store::Tuple>> rows;
  // Held just for the copying: the rows own their keys and counts, so sorting and a slow stream
  // don't hold up threads that record. The total is copied under the same lock and so matches the
  // rows.
  std::unique_lock guard(store_.lock);
  const Store::Tuple total = store_.total;
  for (const auto& [key, tuple] : store_.byText) {
    if (!tuple->IsEmpty()) rows.emplace_back(key, *tuple);
  }
  guard.unlock();

  std::ranges::sort(rows, TextLess(), [](const auto& row) -> std::string_view { return row.first; });
  // Added after the sort, so it stays last whatever the keys are, and is printed even when no key
  // has objects.
  rows.emplace_back("[Total]", total);
  Printer::PrintTitle(output, Name(), "Alloc Infomation", prefix, namePlaceHolder);
  for (const auto& [key, tuple] : rows) Printer::PrintLine(output, tuple.ToString(), key, prefix, namePlaceHolder, "");
}

std::string TypeAllocRecorder::ToString() const {
  StringWriter output;
  PrintStatus(output);
  return output.ToString();
}

void TypeAllocRecorder::GetTotalCount(int64_t& active, int64_t& total) {
  active = total = 0;
  for (Store* store : Store::All()) {
    const Store::Tuple counts = store->Total();
    active += counts.ActiveCount;
    total += counts.AllocCount;
  }
}

void TypeAllocRecorder::PrintMemoryStatus(std::ostream& output, std::string_view prefix, int32_t namePlaceHolder,
                                          int32_t totalPlaceHolder) {
  std::vector<Store*> all = Store::All();
  // Stable, so stores of equal name keep the order in which All() gave them.
  std::ranges::stable_sort(all, TextLess(), &Store::name);

  const ProcessInfo process;
  Printer::PrintLineSeparator(output, totalPlaceHolder);
  Printer::PrintLine(output, "WorkingSet", CUtils::ToBytesSizeString(process.WorkingSet()), prefix, namePlaceHolder,
                     "");
  Printer::PrintLine(output, "GC.TotalMemory", CUtils::ToBytesSizeString(process.PrivateMemorySize()), prefix,
                     namePlaceHolder, "");
  Printer::PrintLineSeparator(output, totalPlaceHolder);
  for (Store* store : all) {
    // Wraps the existing store by the private constructor; the public ones would add a store.
    const TypeAllocRecorder recorder(*store);
    if (recorder.IsEmpty()) continue;
    recorder.PrintStatus(output, prefix, namePlaceHolder);
    Printer::PrintLineSeparator(output, totalPlaceHolder);
  }
}

std::string TypeAllocRecorder::GetMemoryStatus(std::string_view prefix, int32_t namePlaceHolder,
                                               int32_t totalPlaceHolder) {
  StringWriter output;
  PrintMemoryStatus(output, prefix, namePlaceHolder, totalPlaceHolder);
  return output.ToString();
}

void TypeAllocRecorder::PrintProcessStatus(std::ostream& output, const Any& proc, std::string_view prefix,
                                           int32_t namePlaceHolder) {
  auto figures = Reflection::PropertyUtil::GetProperties(Required(proc.GetType()));
  std::ranges::sort(figures, TextLess(), &PropertyInfo::Name);
  for (const PropertyInfo* figure : figures) {
    if (!figure->CanRead()) continue;
    Printer::PrintLine(output, figure->Name, ProcessFigure(*figure, proc), prefix, namePlaceHolder, "");
  }
}

}  // namespace QuarnCore
