// Which source a path leads to.

#include "engine/log/engine_log.h"
#include "engine/platform/application.h"
#include "resources/driver/hollen_driver.h"

namespace QuarnCore::Hollen3D::Impl {

namespace {

bool TakePrefix(std::string& path, std::string_view prefix) {
  if (prefix.empty() || !path.starts_with(prefix)) return false;
  path.erase(0, prefix.size());
  return true;
}

// A source that fails has not found the resource.
bool Found(const std::string& path, FunctionRef<bool()> read) {
  // Stays false when the read throws, so an exception and a plain false end the same way.
  bool found = false;
  Engine::Guarded([&] { found = read(); });
  if (!found && HollenDriver::IsDebug) {
    // The query is cut off, so "a/b?k=1" is logged as "a/b". Without a question mark, find gives
    // npos and substr keeps the whole path.
    Engine::EngineLog::Warning("Can Not Read Resource : " + path.substr(0, path.find('?')));
  }
  return found;
}

}  // namespace

HollenDriver::Source HollenDriver::Locate(std::string& path) {
  if (TakePrefix(path, PREFIX_MPQ)) return Source::Archive;
  if (TakePrefix(path, PREFIX_FILE)) return Source::File;
  if (TakePrefix(path, PREFIX_RES)) return Source::Resources;
  if (TakePrefix(path, PREFIX_JAR)) return Source::Jar;
  // The prefix stays on here, since the request needs the whole URL.
  if (path.starts_with(PREFIX_HTTP) || path.starts_with(PREFIX_HTTPS)) return Source::Http;
  if (IsAndroid() && TakePrefix(path, Engine::Application::Settings().StreamingFolder)) return Source::Jar;
  return Source::None;
}

// The result is never None. An unprefixed path goes to the first of test directory, archive and
// file system that has it, so a file in the test directory hides the same path elsewhere. Packaged
// resources come last and are not checked, so a path found nowhere fails there.
HollenDriver::Source HollenDriver::LocateForLoading(std::string& path) {
  if (const Source named = Locate(path); named != Source::None) return named;
  if (_TryExistDataFromTestPath(path)) return Source::Test;
  if (HasFileSystem() && mDefaultLoader._TryExistWithMPQ(path)) return Source::Archive;
  return mDefaultLoader._TryExistWithFileSystem(path) ? Source::File : Source::Resources;
}

bool HollenDriver::ExistData(const std::string& path) {
  std::string place = path;
  bool exists = false;
  Engine::Guarded([&] {
    switch (Ref<IO::ByteArray> data; Locate(place)) {
      case Source::Archive:
        return exists = mDefaultLoader._TryExistWithMPQ(place);
      case Source::File:
        return exists = mDefaultLoader._TryExistWithFileSystem(place);
      case Source::Resources:
        // Existence is found out by loading the whole resource, so this costs as much as a read.
        return exists = _TryLoadFromResources(place, data);
      case Source::Jar:
        return exists = _TryExistDataFromJAR(place);
      case Source::Http:
        return exists = _TryExistDataFromHttp(place);
      default:
        // Packaged resources are not asked for an unprefixed path. The answer can therefore be
        // false for a path that TryLoadData still reads from them; the resource prefix makes this
        // method check them.
        return exists = mDefaultLoader._TryExistWithMPQ(place) || _TryExistDataFromTestPath(place) ||
                        mDefaultLoader._TryExistWithFileSystem(place);
    }
  });
  return exists;
}

bool HollenDriver::TryOpenStream(const std::string& path, IO::OpenStream& stream) {
  return Found(path, [&] {
    // Works on a copy, because locating cuts the prefix off while Found still logs the path as the
    // caller gave it.
    switch (std::string place = path; LocateForLoading(place)) {
      case Source::Archive:
        return mDefaultLoader._TryOpenFromMPQ(place, stream);
      case Source::File:
        return mDefaultLoader._TryOpenFromFileSystem(place, stream);
      case Source::Jar:
        return _TryOpenFromJAR(place, stream);
      case Source::Http:
        return _TryOpenFromHttp(place, stream);
      case Source::Test:
        return _TryOpenFromTest(place, stream);
      default:
        return _TryOpenFromResources(place, stream);
    }
  });
}

bool HollenDriver::TryLoadData(const std::string& path, Ref<IO::ByteArray>& data) {
  return Found(path, [&] {
    switch (std::string place = path; LocateForLoading(place)) {
      case Source::Archive:
        return mDefaultLoader._TryLoadFromMPQ(place, data);
      case Source::File:
        return mDefaultLoader._TryLoadFromFileSystem(place, data);
      case Source::Jar:
        return _TryLoadFromJAR(place, data);
      case Source::Http:
        return _TryLoadFromHttp(place, data);
      case Source::Test:
        return _TryLoadFromTest(place, data);
      default:
        return _TryLoadFromResources(place, data);
    }
  });
}

IO::LoadTask HollenDriver::LoadDataAsync(const std::string& path) {
  const auto start = [&] {
    // Locating runs on the calling thread, including the existence checks for an unprefixed path.
    // Only the reading is left to the task.
    switch (std::string place = path; LocateForLoading(place)) {
      case Source::Archive:
        return mDefaultLoader._TryLoadFromMPQAsync(place);
      case Source::File:
        return mDefaultLoader._TryLoadFromFileSystemAsync(place);
      case Source::Jar:
        return _TryLoadFromJARAsync(place);
      case Source::Http:
        return _TryLoadFromHttpAsync(place);
      case Source::Test:
        return _TryLoadFromTestAsync(place);
      default:
        return _TryLoadFromResourcesAsync(place);
    }
  };
  // If the start throws, this finished task with a null result is what the caller gets, instead of
  // the exception.
  IO::LoadTask task = IO::LoadTask::FromResult(nullptr);
  Found(path, [&] {
    task = start();
    // A task still under way counts as found, so the warning covers only a start that threw or a
    // task that has already ended with null. Result is read only after the status shows
    // completion.
    return task.Status() != Threading::TaskStatus::RanToCompletion || task.Result();
  });
  return task;
}

bool HollenDriver::TryListFiles(const std::string& path, Ref<Array<std::string>>& names) {
  return mDefaultLoader.TryListFiles(path, names);
}

}  // namespace QuarnCore::Hollen3D::Impl
