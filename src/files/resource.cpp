#include "files/resource.h"

#include <filesystem>

#include "core/text/encoding.h"
#include "core/text/text_utils.h"
#include "core/text/utf16.h"
#include "core/threading/task_ext.h"
#include "files/default_resource_loader.h"
#include "io/io_util.h"

namespace QuarnCore::IO {

namespace {

// For the working directory. All default loaders share their root, and one that was set before the first use stays.
Ref<IResourceLoader> FirstLoader() {
  const auto loader = New<DefaultResourceLoader>();
  std::error_code removed;
  if (loader->PathRoot().empty()) loader->SetPathRoot(std::filesystem::current_path(removed).string());
  return loader;
}

struct Facade {
  Ref<IResourceLoader> mCurLoader = FirstLoader();
  Ref<INative> mCurNative;
};

Facade& Current() {
  static Facade& facade = *new Facade;  // background loads may still run when the process ends
  return facade;
}

// A copy, so that a loader that is replaced meanwhile finishes its call.
Ref<IResourceLoader> Loader() {
  return Current().mCurLoader;
}

constexpr std::string_view kSplit = "\\/";

Text Decode(const Ref<ByteArray>& data) {
  if (!data) return std::nullopt;
  return CUtils::DecodeUTF8(std::span<const uint8_t>(data->begin(), data->end()));
}

// Takes each segment together with the "/../" behind it, except where that segment is itself "..".
void CollapseParents(std::string& path) {
  constexpr std::string_view kParent = "/../";
  for (size_t at = path.find(kParent); at != std::string::npos;) {
    size_t from = at + kParent.size();
    if (at > 0 && path[at - 1] != '.') {
      const size_t before = path.rfind('/', at - 1);
      if (before == std::string::npos) {
        path.erase(0, at + kParent.size());
        from = 0;
      } else {
        path.erase(before, at + kParent.size() - 1 - before);
        from = before;
      }
    }
    at = path.find(kParent, from);
  }
}

}  // namespace

void Resource::SetLoader(Ref<IResourceLoader> loader) {
  Current().mCurLoader = std::move(loader);
}
const Ref<IResourceLoader>& Resource::CurrentLoader() {
  return Current().mCurLoader;
}
void Resource::SetNative(Ref<INative> native) {
  Current().mCurNative = std::move(native);
}
const Ref<INative>& Resource::CurrentNative() {
  return Current().mCurNative;
}
std::string Resource::PathRoot() {
  return Loader()->PathRoot();
}
void Resource::SetPathRoot(const std::string& root) {
  Loader()->SetPathRoot(root);
}

bool Resource::ExistData(const std::string& path) {
  return Loader()->ExistData(path);
}

bool Resource::TryOpenStream(const std::string& path, OpenStream& stream) {
  return Loader()->TryOpenStream(path, stream);
}

Ref<ByteArray> Resource::LoadData(const std::string& path) {
  Ref<ByteArray> data;
  return Loader()->TryLoadData(path, data) ? data : nullptr;
}

OpenStream Resource::LoadDataAsStream(const std::string& path) {
  OpenStream stream;
  return Loader()->TryOpenStream(path, stream) ? std::move(stream) : nullptr;
}

Text Resource::LoadAllText(const std::string& path) {
  return Decode(LoadData(path));
}

Ref<Array<std::string>> Resource::ListFiles(const std::string& path) {
  Ref<Array<std::string>> names;
  if (!Loader()->TryListFiles(path, names)) throw IOError("目录不存在:" + path);
  return names;
}

LoadTask Resource::LoadDataAsync(const std::string& path) {
  return Loader()->LoadDataAsync(path);
}

void Resource::LoadDataAsync(const std::string& path, std::function<void(const Ref<ByteArray>&)> callback) {
  Threading::TaskExt::ContinueWithCallback(
      LoadDataAsync(path),
      [callback = std::move(callback)](const Ref<ByteArray>& data, const std::exception_ptr&) { callback(data); });
}

Ref<ByteArray> Resource::LoadFromAssembly(const Module& module, std::string_view name) {
  return IOUtil::LoadFromAssembly(module, name);
}
Text Resource::LoadTextFromAssembly(const Module& module, std::string_view name) {
  return Decode(LoadFromAssembly(module, name));
}
Ref<ByteArray> Resource::LoadFromAssembly(const Type& type, std::string_view name) {
  return IOUtil::LoadFromAssembly(type, name);
}
Text Resource::LoadTextFromAssembly(const Type& type, std::string_view name) {
  return Decode(LoadFromAssembly(type, name));
}

std::string Resource::FormatPath(std::string path) {
  constexpr size_t kSchemeEnd = 10;
  path = CUtils::ReplaceAll(std::move(path), '\\', '/');
  std::string scheme;
  const size_t mark = path.find("://");
  if (mark != std::string::npos && Utf16::UnitAtByte(path, mark) + 3 <= kSchemeEnd) {
    scheme = path.substr(0, mark + 3);
    path.erase(0, mark + 3);
  }
  path = CUtils::ReplaceAll(std::move(path), "//", "/");
  path = CUtils::ReplaceAll(std::move(path), "/./", "/");
  if (path.starts_with("./")) path.erase(0, 1);
  CollapseParents(path);
  return scheme + path;
}

std::string Resource::ParentPath(std::string_view path) {
  size_t at = path.find_last_of(kSplit);
  while (at != std::string_view::npos && at + 1 == path.size()) {
    path = path.substr(0, at);
    at = path.find_last_of(kSplit);
  }
  return at == std::string_view::npos ? std::string() : std::string(path.substr(0, at));
}

}  // namespace QuarnCore::IO
