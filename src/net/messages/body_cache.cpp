#include "net/messages/body_cache.h"

namespace QuarnCore::SandrelClient {

bool BodyCache::IsEnabled() const {
  std::lock_guard guard(lock_);
  return enabled_;
}

void BodyCache::SetEnabled(bool enabled) {
  Bodies dropped;  // destroyed outside the lock, as everywhere here
  std::lock_guard guard(lock_);
  enabled_ = enabled;
  if (!enabled) std::swap(dropped, bodies_);
}

void BodyCache::Put(const Ref<IO::ISerializable>& body) {
  Ref<IO::ISerializable> replaced;
  std::lock_guard guard(lock_);
  if (!enabled_) return;
  const Type* type = &body->RuntimeType();
  if (Ref<IO::ISerializable>* present = bodies_.Find(type)) {
    replaced = std::exchange(*present, body);
  } else {
    bodies_.Add(type, body);
  }
}

Ref<IO::ISerializable> BodyCache::Get(const Type& type) const {
  std::lock_guard guard(lock_);
  return bodies_.Get(&type);
}

void BodyCache::Clear() {
  Bodies dropped;
  std::lock_guard guard(lock_);
  std::swap(dropped, bodies_);
}

}  // namespace QuarnCore::SandrelClient
