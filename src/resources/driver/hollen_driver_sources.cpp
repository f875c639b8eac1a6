// The sources that the driver adds to those of the default loader.

#include "core/text/text_arg.h"
#include "engine/assets/packaged_resources.h"
#include "engine/frame_loop.h"
#include "engine/log/engine_log.h"
#include "engine/platform/www_helper.h"
#include "engine/web/web_request.h"
#include "io/files/cfiles.h"
#include "io/files/file_stream.h"
#include "reflection/type.h"
#include "resources/assets/asset_util.h"
#include "resources/driver/hollen_driver.h"

namespace QuarnCore::Hollen3D::Impl {

namespace {

using Bytes = Ref<IO::ByteArray>;
using Hollen3D_Android::WWWHelper;

void TellLoaded(const char* source, const std::string& path, int64_t size) {
  // Returns before the text is formatted, so loads cost nothing extra while IsDebug is off.
  if (!HollenDriver::IsDebug) return;
  Engine::EngineLog::Info(FormatText("Load Data From {0} : {1} -> {2} (bytes)", source, path, size));
}

Bytes Told(const char* source, const std::string& path, Bytes bytes) {
  if (bytes) TellLoaded(source, path, bytes->Length());
  return bytes;
}

// Wraps bytes that are already loaded in full. The caller's stream is left as it was when there
// are none.
bool OpenBytes(const Bytes& bytes, IO::OpenStream& stream) {
  if (bytes) stream = std::make_unique<IO::MemoryStream>(bytes);
  return bytes != nullptr;
}

// Ends the source with `take` once the engine has done its part, or with nothing when the engine goes first.
void EndWhenDone(const Threading::TaskCompletionSource<Bytes>& source, const Ref<Engine::Pending>& pending,
                 const std::function<Bytes()>& take) {
  // Polls the request: each round is a new pool job that either ends the source or schedules the
  // next round, so the rounds do not nest. The lambda holds copies of the source, the request and
  // the function, which keeps them alive between rounds.
  Threading::RunOnPoolAfter(1, [=] {
    // Asked before the frame loop, so a request that finished in time still gives its bytes after
    // the engine has gone.
    if (pending->IsDone()) {
      source.TryRun(take);
    } else if (Engine::FrameLoop::Exists()) {
      EndWhenDone(source, pending, take);
    } else {
      // Without this the task would stay open for good, and whoever waits for it would hang.
      source.TrySetResult(nullptr);
    }
  });
}

IO::LoadTask WhenDone(const Ref<Engine::Pending>& pending, const std::function<Bytes()>& take) {
  const Threading::TaskCompletionSource<Bytes> source;
  EndWhenDone(source, pending, take);
  return source.GetTask();
}

// Without the extension and the slashes in front.
Text ResourceName(const std::string& path) {
  // Only the last point counts: "/ui/main.menu.bytes" gives "ui/main.menu". No point at all gives
  // no name, and the loads below then return null.
  const size_t point = path.rfind('.');
  if (point == std::string::npos) return std::nullopt;
  // The search always finds something, since the point itself is not a slash. For "//.txt" it
  // gives 2, and the name is empty.
  return path.substr(0, point).erase(0, path.find_first_not_of('/'));
}

Bytes BytesOfResource(const std::string& path, const Ref<Engine::TextFile>& text) {
  // A copy: the engine hands its own bytes to everybody who asks.
  return Told("Hollen Resources", path, text && text->Bytes() ? New<IO::ByteArray>(*text->Bytes()) : nullptr);
}

Bytes BytesOfAnswer(const Engine::WebRequest& request) {
  // The body of a failed request is dropped, so an error answer is not delivered as the resource.
  return request.Failed() ? nullptr : request.Bytes();
}

std::string InTestDirectory(const std::string& path) {
  return IO::CFiles::FullPath(HollenDriver::TestDataPath() + "/" + path);
}

bool TryTestFile(const std::string& fullPath, FunctionRef<int64_t()> read) {
  try {
    // The argument is evaluated before TellLoaded looks at IsDebug, so the read happens whether or
    // not it is logged. It returns the size for that log line.
    TellLoaded("Test Path", fullPath, read());
    return true;
  } catch (const std::exception& error) {
    Engine::EngineLog::Error(error.what());
    Engine::EngineLog::Error("Load Data From Test Path : " + fullPath + " -> (bytes)");
    return false;
  }
}

Bytes BytesOfTestFile(const std::string& fullPath) {
  Bytes bytes;
  // When the read throws, the assignment does not take place and the result stays null.
  TryTestFile(fullPath, [&] { return (bytes = IO::CFiles::ReadAllBytes(fullPath))->Length(); });
  return bytes;
}

}  // namespace

// ---- Packaged resources ----

Ref<Engine::EngineObject> HollenDriver::LoadObjectFromResources(const std::string& path) {
  const Text name = ResourceName(path);
  // Errors of the load reach the caller here, unlike in the two functions that follow.
  return name ? Engine::PackagedResources::Load(*name) : nullptr;
}

Ref<Engine::EngineObject> HollenDriver::LoadFromResources(const std::string& path, const Type& type) {
  try {
    const Text name = ResourceName(path);
    return name ? Engine::PackagedResources::Load(*name, type) : nullptr;
  } catch (const std::exception&) {
    return nullptr;
  }
}

Ref<Engine::LoadRequest> HollenDriver::LoadFromResourcesAsync(const std::string& path, const Type& type) {
  try {
    const Text name = ResourceName(path);
    return name ? Engine::PackagedResources::LoadAsync(*name, type) : nullptr;
  } catch (const std::exception&) {
    return nullptr;
  }
}

bool HollenDriver::_TryLoadFromResources(const std::string& path, Bytes& data) {
  // The output is assigned in either case, so it becomes null when the resource is not found.
  return (data = BytesOfResource(path, LoadFromResources<Engine::TextFile>(path))) != nullptr;
}

bool HollenDriver::_TryOpenFromResources(const std::string& path, IO::OpenStream& stream) {
  Bytes data;
  return _TryLoadFromResources(path, data) && OpenBytes(data, stream);
}

IO::LoadTask HollenDriver::_TryLoadFromResourcesAsync(const std::string& path) {
  const Ref<Engine::LoadRequest> request = LoadFromResourcesAsync<Engine::TextFile>(path);
  // There is no request when the path has no extension or the load could not be started.
  if (!request) return IO::LoadTask::FromResult(nullptr);
  // The bytes are taken in a pool job once the request is done; the lambda holds the request until
  // then.
  return WhenDone(request, [path, request] { return BytesOfResource(path, request->Result<Engine::TextFile>()); });
}

// ---- The Android package ----

bool HollenDriver::_TryExistDataFromJAR(const std::string& path) {
  return WWWHelper::isFileExists(path);
}

bool HollenDriver::_TryLoadFromJAR(const std::string& path, Bytes& data) {
  return (data = Told("JAR", path, WWWHelper::getJavaData(path))) != nullptr;
}

bool HollenDriver::_TryOpenFromJAR(const std::string& path, IO::OpenStream& stream) {
  Bytes data;
  return _TryLoadFromJAR(path, data) && OpenBytes(data, stream);
}

IO::LoadTask HollenDriver::_TryLoadFromJARAsync(const std::string& path) {
  // A finished empty task lets LoadDataAsync see at once that nothing is there, and log it.
  if (!_TryExistDataFromJAR(path)) return IO::LoadTask::FromResult(nullptr);
  return IO::LoadTask::Run([path] { return Told("JAR", path, WWWHelper::getJavaData(path)); });
}

// ---- The web ----

bool HollenDriver::_TryLoadFromHttp(const std::string& url, Bytes& data) {
  return (data = BytesOfAnswer(*AssetMgr::AssetUtil::Fetch(url))) != nullptr;
}

bool HollenDriver::_TryOpenFromHttp(const std::string& url, IO::OpenStream& stream) {
  Bytes data;
  return _TryLoadFromHttp(url, data) && OpenBytes(data, stream);
}

IO::LoadTask HollenDriver::_TryLoadFromHttpAsync(const std::string& url) {
  // Sent at once from the calling thread. Only the taking of the answer is left to the pool.
  const Ref<Engine::WebRequest> request = Engine::WebRequest::Get(url)->Send();
  return WhenDone(request, [request] { return BytesOfAnswer(*request); });
}

// ---- The test directory ----

bool HollenDriver::_TryExistDataFromTestPath(const std::string& path) {
  try {
    // The empty path is ruled out first, because InTestDirectory would then turn "a.txt" into
    // "/a.txt" at the root of the file system.
    return !TestDataPath().empty() && IO::CFiles::DirectoryExists(TestDataPath()) &&
           IO::CFiles::FileExists(InTestDirectory(path));
  } catch (const std::exception& error) {
    // An error is asserted and counts as not there, so LocateForLoading goes on to the next
    // source.
    Assert(false, "ExitDataFromTestPath Error:" + (error.what() + path));
    return false;
  }
}

bool HollenDriver::_TryLoadFromTest(const std::string& path, Bytes& data) {
  // Checked here as well as in LocateForLoading, since this method can be called by itself. A
  // missing file leaves the output untouched.
  return _TryExistDataFromTestPath(path) && (data = BytesOfTestFile(InTestDirectory(path)));
}

bool HollenDriver::_TryOpenFromTest(const std::string& path, IO::OpenStream& stream) {
  if (!_TryExistDataFromTestPath(path)) return false;
  const std::string fullPath = InTestDirectory(path);
  return TryTestFile(fullPath, [&] {
    // Opens the file without reading it whole, unlike the resource, package and web versions. If
    // opening throws, the caller's stream is not replaced.
    return (stream = std::make_unique<IO::FileStream>(fullPath, IO::FileStream::Access::Read))->Length();
  });
}

IO::LoadTask HollenDriver::_TryLoadFromTestAsync(const std::string& path) {
  if (!_TryExistDataFromTestPath(path)) return IO::LoadTask::FromResult(nullptr);
  // The full path is formed before the task starts, so a later SetTestDataPath does not redirect
  // this read.
  return IO::LoadTask::Run([fullPath = InTestDirectory(path)] { return BytesOfTestFile(fullPath); });
}

}  // namespace QuarnCore::Hollen3D::Impl
