#pragma once

#include <memory>
#include <string>

#include "core/streams/memory_stream.h"
#include "core/threading/task.h"

namespace QuarnCore::IO {

// Whoever opens a stream owns it.
using OpenStream = std::unique_ptr<Stream>;
// The whole content of a resource, or null when it was not found.
using LoadTask = Threading::Task<Ref<ByteArray>>;

// What stands behind `Resource`. A loader may be called from any thread, and reports what is missing by false, or by a
// task with a null result, never by an error.
class IResourceLoader {
 public:
  virtual ~IResourceLoader() = default;

  // The root against which the loader may resolve relative paths.
  virtual std::string PathRoot() const = 0;
  virtual void SetPathRoot(const std::string& root) = 0;
  virtual bool ExistData(const std::string& path) = 0;
  virtual bool TryOpenStream(const std::string& path, OpenStream& stream) = 0;
  virtual bool TryLoadData(const std::string& path, Ref<ByteArray>& data) = 0;
  virtual LoadTask LoadDataAsync(const std::string& path) = 0;
  // The names of the files directly in a directory.
  virtual bool TryListFiles(const std::string& path, Ref<Array<std::string>>& names) = 0;
};

}  // namespace QuarnCore::IO
