#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "core/collections/array.h"
#include "files/resource_loader.h"

namespace QuarnCore {
class Type;
struct Module;
}  // namespace QuarnCore

namespace QuarnCore::IO {

// An optional service that packs and unpacks bytes natively. It is kept here for whoever wants one.
class INative {
 public:
  virtual ~INative() = default;
  virtual Ref<ByteArray> Decompressor(const Ref<ByteArray>& data) = 0;
  virtual Ref<ByteArray> Compress(const Ref<ByteArray>& data) = 0;
};

// Reads the game's data by path, wherever it lies. A path may begin with a scheme ("file://", "http://" ...), which the
// installed loader gives its meaning. The loader is set at start-up, before other threads read; until then one for the
// working directory serves.
struct Resource {
  static constexpr char DEFAULT_SPLIT = '/';
  static constexpr std::string_view DEFAULT_SPLIT1 = "/";
  static constexpr std::string_view DEFAULT_SPLIT2 = "//";

  static void SetLoader(Ref<IResourceLoader> loader);
  static const Ref<IResourceLoader>& CurrentLoader();
  static void SetNative(Ref<INative> native);
  static const Ref<INative>& CurrentNative();
  static std::string PathRoot();
  static void SetPathRoot(const std::string& root);

  static bool ExistData(const std::string& path);
  static bool TryOpenStream(const std::string& path, OpenStream& stream);
  // Null when the resource is missing; so are the next two.
  static Ref<ByteArray> LoadData(const std::string& path);
  static OpenStream LoadDataAsStream(const std::string& path);
  static Text LoadAllText(const std::string& path);
  // Raises an IOError when the directory is missing.
  static Ref<Array<std::string>> ListFiles(const std::string& path);
  static LoadTask LoadDataAsync(const std::string& path);
  // Calls back once, on the thread that ends the load. The bytes are null when nothing was found or the load failed.
  static void LoadDataAsync(const std::string& path, std::function<void(const Ref<ByteArray>&)> callback);

  // A copy of the bytes that were built into a program module under a name that ends with this one, or null.
  static Ref<ByteArray> LoadFromAssembly(const Module& module, std::string_view name);
  static Text LoadTextFromAssembly(const Module& module, std::string_view name);
  // The same for the module that declares the type.
  static Ref<ByteArray> LoadFromAssembly(const Type& type, std::string_view name);
  static Text LoadTextFromAssembly(const Type& type, std::string_view name);

  // With slashes only, without doubled ones and "." segments, and with each ".." taken together with the segment before
  // it. The "//" of a scheme of up to seven letters stays. This makes no path safe: see JoinInside.
  static std::string FormatPath(std::string path);
  // Everything before the last segment; empty when there is none.
  static std::string ParentPath(std::string_view path);
};

}  // namespace QuarnCore::IO
