/*
 * Holds the state that the session classes share: a log, counters of bytes and packages, and a map
 * of attributes. Derived classes raise the counters from their own threads, while the attribute
 * methods each take the same lock for one call. The base is a template parameter, so the same code
 * serves either session interface.
 */
#pragma once

#include <atomic>
#include <mutex>

#include "core/collections/hash_map.h"
#include "core/log/logger.h"
#include "net/framed/net_session.h"

namespace QuarnCore::Net {

// What every kind of session has: counters, attributes and a log. `Interface` is AbstractSession or derives from it.
template <class Interface>
class SessionParts : public Interface {
 public:
  int64_t TotalSentBytes() const override { return mSendBytes; }
  int64_t TotalRecvBytes() const override { return mRecvBytes; }

  Any GetAttribute(const std::string& key) const override {
    const std::lock_guard guard(attributes_lock_);
    return mAttributes.At(key);
  }
  void SetAttribute(const std::string& key, const Any& value) override {
    const std::lock_guard guard(attributes_lock_);
    mAttributes.Put(key, value);
  }
  void RemoveAttribute(const std::string& key) override {
    const std::lock_guard guard(attributes_lock_);
    mAttributes.Remove(key);
  }
  bool ContainsAttribute(const std::string& key) const override {
    const std::lock_guard guard(attributes_lock_);
    return mAttributes.ContainsKey(key);
  }
  std::vector<std::string> GetAttributeKeys() const override {
    const std::lock_guard guard(attributes_lock_);
    // Copied while the lock is held, so the caller walks a snapshot. A key in it may be removed
    // before GetAttribute asks for it, which then throws.
    return {mAttributes.Keys().begin(), mAttributes.Keys().end()};
  }

 protected:
  explicit SessionParts(const char* name) : log(Log::LoggerFactory::GetLogger(name)) {}

  void ClearAttributes() {
    const std::lock_guard guard(attributes_lock_);
    mAttributes.Clear();
  }

  const Ref<Log::Logger> log;
  // Atomic, because several threads add and read without a lock. Values read one after another
  // need not belong to the same moment.
  std::atomic<int64_t> mSendBytes{0};
  std::atomic<int64_t> mRecvBytes{0};
  std::atomic<int64_t> mSendPacks{0};
  std::atomic<int64_t> mRecvPacks{0};

 private:
  mutable std::recursive_mutex attributes_lock_;
  HashMap<std::string, Any> mAttributes;
};

}  // namespace QuarnCore::Net
