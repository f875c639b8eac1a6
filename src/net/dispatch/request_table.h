#pragma once

#include <mutex>

#include "core/collections/hash_map.h"
#include "core/errors.h"
#include "core/pools/collection_pool.h"

namespace QuarnCore::Net {

// The requests that wait for their responses, by id. Any thread. Whoever takes a request out completes it, outside the
// table's lock, so each is completed once.
template <class Id, class Request>
class RequestTable {
 public:
  using List = AutoReleaseList<Request>;

  // An id that waits already is a DuplicateKeyError.
  void Add(Id id, Request request) {
    const std::lock_guard guard(lock_);
    if (closed_) throw InvalidOperationError("The connector is disposed");
    requests_.Add(id, std::move(request));
  }

  bool TryTake(Id id, Request& request) {
    const std::lock_guard guard(lock_);
    return requests_.TryRemove(id, request);
  }

  // In the order of the table. `due` is asked under the lock.
  template <class Due>
  List TakeIf(Due due) {
    auto taken = CollectionObjectPool<Request>::AllocList();
    auto ids = CollectionObjectPool<Id>::AllocList();
    const std::lock_guard guard(lock_);
    for (const auto& entry : requests_) {
      if (due(entry.Value)) ids->Add(entry.Key);
    }
    for (const Id id : *ids) taken->Add(requests_.RemoveByKey(id));
    return taken;
  }

  List TakeAll() {
    auto taken = CollectionObjectPool<Request>::AllocList();
    const std::lock_guard guard(lock_);
    for (auto& entry : requests_) taken->Add(std::move(entry.Value));
    requests_.Clear();
    return taken;
  }

  // From now on requests are refused with an InvalidOperationError.
  void Close() {
    const std::lock_guard guard(lock_);
    closed_ = true;
  }

  int32_t Count() const {
    const std::lock_guard guard(lock_);
    return requests_.Count();
  }

 private:
  mutable std::mutex lock_;
  bool closed_ = false;
  HashMap<Id, Request> requests_;
};

}  // namespace QuarnCore::Net
