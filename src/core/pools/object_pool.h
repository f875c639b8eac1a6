#pragma once

#include <atomic>
#include <concepts>
#include <cstdint>
#include <functional>
#include <memory>
#include <typeinfo>
#include <utility>

#include "core/collections/hash_map.h"
#include "core/pools/loan.h"
#include "core/pools/pool_state.h"

namespace QuarnCore {

template <class T = void>
class ObjectPool;

// The untyped base of every pool, with the switches and the statistics of the whole process.
template <>
class ObjectPool<void> {
 public:
  // These two work on the pools that serve any thread. Off: such pools keep nothing and create on every request.
  static std::atomic<bool> EnableObjectPool;
  // At least 1: the most elements that rest in one pool.
  static std::atomic<int32_t> MaxObjectCount;
  static std::atomic<bool> EnableStatistics;

  // What happened since statistics were switched on: elements made, resting, and not kept.
  struct Tuple {
    int64_t AllocCount = 0;
    int64_t PoolCount = 0;
    int64_t DropCount = 0;
  };
  using Statistics = HashMap<const std::type_info*, Tuple>;

  static int64_t TotalAllocCount() { return Total().AllocCount; }
  static int64_t TotalPoolCount() { return Total().PoolCount; }
  static int64_t TotalDropCount() { return Total().DropCount; }
  // The totals, and a copy of the counts of each element type, taken at one moment.
  static Tuple Snapshot(Statistics& by_type);
  // Resets the statistics; touches no pool.
  static void ClearPool();

  // For the pools only.
  static void RecordAlloc(const std::type_info& type) { Record(type, {1, 0, 0}); }
  static void RecordInPool(const std::type_info& type) { Record(type, {0, 1, 0}); }
  static void RecordOutPool(const std::type_info& type) { Record(type, {0, -1, 0}); }
  static void RecordDropPool(const std::type_info& type) { Record(type, {0, 0, 1}); }

  virtual ~ObjectPool() = default;
  // Gives back a loan whose type the caller does not know; one of another pool fails with InvalidCastError.
  virtual void ReleaseObject(LoanBase& loan) = 0;
  // Drops every resting element.
  virtual void Clear() = 0;

 private:
  static Tuple Total();
  static void Record(const std::type_info& type, const Tuple& change) {
    if (EnableStatistics) AddRecord(type, change);
  }
  static void AddRecord(const std::type_info& type, const Tuple& change);
};

template <class T>
class AbstractObjectPool;

template <class T>
using ObjectPoolOnCreate = std::function<T(AbstractObjectPool<T>&)>;
template <class T>
using ObjectPoolOnGet = std::function<void(AbstractObjectPool<T>&, T&)>;
template <class T>
using ObjectPoolOnRelease = std::function<void(AbstractObjectPool<T>&, T&)>;

// A pool of T. Each callback may be absent; without `create` elements are made by default construction.
// Elements out on loan survive the pool; they then end with their loan, without `on_release`.
template <class T>
class AbstractObjectPool : public ObjectPool<> {
 public:
  AbstractObjectPool(const AbstractObjectPool&) = delete;
  AbstractObjectPool& operator=(const AbstractObjectPool&) = delete;
  ~AbstractObjectPool() override { state_->Close(); }

  Loan<T> Get() {
    Loan<T> loan(state_->Get(
        [](const void* pool) -> PoolElement* {
          return new
              typename Loan<T>::Element([pool] { return static_cast<const AbstractObjectPool*>(pool)->CreateNew(); });
        },
        this));
    if (m_ActionOnGet) m_ActionOnGet(*this, *loan);
    return loan;
  }
  // The same as disposing the loan, but a loan that was given back already is reported.
  void Release(Loan<T>& loan) { state_->Return(loan); }
  void ReleaseObject(LoanBase& loan) override { state_->Return(loan); }
  void Clear() override { state_->Clear(); }
  int32_t StackCount() const { return state_->Count(); }

  T CreateNew() const {
    if constexpr (std::default_initializable<T>) {
      if (!m_ActionOnCreate) return T();
    }
    return m_ActionOnCreate(const_cast<AbstractObjectPool&>(*this));
  }

 protected:
  AbstractObjectPool(bool shared, ObjectPoolOnCreate<T> create, ObjectPoolOnGet<T> on_get,
                     ObjectPoolOnRelease<T> on_release)
      : m_ActionOnCreate(std::move(create)), m_ActionOnGet(std::move(on_get)) {
    PoolState::OnRelease release;
    if (on_release) {
      release = [this, on_release = std::move(on_release)](PoolElement& element) {
        on_release(*this, static_cast<typename Loan<T>::Element&>(element).value);
      };
    }
    state_ = New<PoolState>(shared, std::move(release));
  }

 private:
  const ObjectPoolOnCreate<T> m_ActionOnCreate;
  const ObjectPoolOnGet<T> m_ActionOnGet;
  std::shared_ptr<PoolState> state_;
};

// Serves any thread. The callbacks run on the calling thread, outside every lock.
template <class T>
class ObjectPool : public AbstractObjectPool<T> {
 public:
  explicit ObjectPool(ObjectPoolOnCreate<T> create = nullptr, ObjectPoolOnGet<T> on_get = nullptr,
                      ObjectPoolOnRelease<T> on_release = nullptr)
      : AbstractObjectPool<T>(true, std::move(create), std::move(on_get), std::move(on_release)) {}
};

// For one owning thread: no lock, no switches, no statistics. The element released last is handed out first.
template <class T>
class SingleThreadObjectPool : public AbstractObjectPool<T> {
 public:
  explicit SingleThreadObjectPool(ObjectPoolOnCreate<T> create = nullptr, ObjectPoolOnGet<T> on_get = nullptr,
                                  ObjectPoolOnRelease<T> on_release = nullptr)
      : AbstractObjectPool<T>(false, std::move(create), std::move(on_get), std::move(on_release)) {}
  // Drops the resting elements; the pool stays usable.
  void Dispose() { this->Clear(); }
};

}  // namespace QuarnCore
