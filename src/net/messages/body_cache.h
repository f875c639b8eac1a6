#pragma once

#include <mutex>

#include "core/collections/hash_map.h"
#include "io/serializable.h"

namespace QuarnCore::SandrelClient {

// The last decoded body of each exact type. Any thread.
class BodyCache {
 public:
  bool IsEnabled() const;
  // Off: it empties itself and keeps nothing.
  void SetEnabled(bool enabled);
  void Put(const Ref<IO::ISerializable>& body);
  Ref<IO::ISerializable> Get(const Type& type) const;
  void Clear();

 private:
  using Bodies = HashMap<const Type*, Ref<IO::ISerializable>>;

  mutable std::mutex lock_;
  bool enabled_ = true;
  Bodies bodies_;
};

}  // namespace QuarnCore::SandrelClient
