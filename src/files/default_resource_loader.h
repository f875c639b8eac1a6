#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "files/resource_loader.h"

namespace QuarnCore::Log {
class Logger;
}

namespace QuarnCore::IO {

// A source that a folder above this one plugs into the default loader: a package archive, or HTTP. It gives false for
// what is missing; its errors are logged by the loader. It is called from any thread.
class IResourceSource {
 public:
  virtual ~IResourceSource() = default;
  virtual bool Exist(const std::string& path) = 0;
  virtual bool TryLoad(const std::string& path, Ref<ByteArray>& data) = 0;
  virtual bool TryOpen(const std::string& path, OpenStream& stream) = 0;
  virtual bool TryList(const std::string& path, Ref<Array<std::string>>& names) = 0;
};

// Reads from the file system, an attached package archive and HTTP. A path names its source by a prefix; one without is
// tried as a file, in the archive, and then directly behind the root, if that has a prefix itself: such a root ends
// with '/'. The root and the sources are shared by all default loaders of the process.
class DefaultResourceLoader : public IResourceLoader {
 public:
  static constexpr std::string_view PREFIX_FILE = "file://";
  static constexpr std::string_view PREFIX_MPQ = "mpq://";
  static constexpr std::string_view PREFIX_HTTP = "http://";
  static constexpr std::string_view PREFIX_HTTPS = "https://";
  static constexpr std::string_view PREFIX_RES = "res://";

  DefaultResourceLoader();
  explicit DefaultResourceLoader(const std::string& root);
  // Makes the archive the place of all relative paths.
  explicit DefaultResourceLoader(Ref<IResourceSource> fs);

  static void SetRoot(const std::string& root);
  static void SetMPQ(Ref<IResourceSource> fs);
  static void SetHttp(Ref<IResourceSource> http);

  std::string PathRoot() const override;
  void SetPathRoot(const std::string& root) override;
  bool ExistData(const std::string& path) override;
  bool TryOpenStream(const std::string& path, OpenStream& stream) override;
  bool TryLoadData(const std::string& path, Ref<ByteArray>& data) override;
  LoadTask LoadDataAsync(const std::string& path) override;
  bool TryListFiles(const std::string& path, Ref<Array<std::string>>& names) override;

  // Each source by itself, with the path as that source takes it: without a prefix, or a whole URL.
  virtual bool _TryLoadFromFileSystem(const std::string& path, Ref<ByteArray>& data);
  virtual LoadTask _TryLoadFromFileSystemAsync(const std::string& path);
  virtual bool _TryOpenFromFileSystem(const std::string& path, OpenStream& stream);
  virtual bool _TryListFileSystem(const std::string& path, Ref<Array<std::string>>& names);
  virtual bool _TryExistWithFileSystem(const std::string& path);
  virtual bool _TryLoadFromHttp(const std::string& url, Ref<ByteArray>& data);
  virtual LoadTask _TryLoadFromHttpAsync(const std::string& url);
  virtual bool _TryOpenFromHttp(const std::string& url, OpenStream& stream);
  virtual bool _TryExistWithHttp(const std::string& url);
  virtual bool _TryLoadFromMPQ(const std::string& path, Ref<ByteArray>& data);
  virtual LoadTask _TryLoadFromMPQAsync(const std::string& path);
  virtual bool _TryOpenFromMPQ(const std::string& path, OpenStream& stream);
  virtual bool _TryExistWithMPQ(const std::string& path);
  virtual bool _TryListMPQ(const std::string& path, Ref<Array<std::string>>& names);

 protected:
  // For classes derived from this one: a logger under their own name.
  explicit DefaultResourceLoader(Ref<Log::Logger> logger);

  const Ref<Log::Logger> log;

 private:
  enum class Source { None, FileSystem, Archive, Http };
  // How an operation reads prefixes.
  struct Prefixes {
    bool path_ignores_case;
    bool root_ignores_case;
    bool http = true;
  };
  static Source Locate(std::string& path, bool ignore_case, bool http);
  // Calls `attempt` with each place where the path may lead until one gives true. Logs every error.
  bool Find(const std::string& path, Prefixes prefixes,
            const std::function<bool(Source source, const std::string& path)>& attempt);
};

}  // namespace QuarnCore::IO
