#pragma once

#include <mutex>
#include <string>
#include <vector>

namespace QuarnCore {

// Base of a named store that lasts as long as the process, so that any thread may record into it until the very end.
template <class Store>
class LastingStore {
 public:
  std::string name;

  static Store& Add(std::string name) {
    Store& store = *new Store;
    store.name = std::move(name);
    const std::lock_guard guard(all_lock_);
    List().push_back(&store);
    return store;
  }
  // In the order they were added.
  static std::vector<Store*> All() {
    const std::lock_guard guard(all_lock_);
    return List();
  }

 private:
  static std::vector<Store*>& List() {
    static auto& all = *new std::vector<Store*>;
    return all;
  }
  static inline std::mutex all_lock_;
};

}  // namespace QuarnCore
