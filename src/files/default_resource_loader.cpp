/*
 * Finds resources in the file system, in an archive source or in an HTTP source. Each public
 * lookup gives Find a function that tries one source; Find chooses by the path's prefix or,
 * without one, tries file system, archive and finally the root. The root and both sources belong
 * to the whole process, so setting them through one loader changes them for the others too. Errors
 * during a search are logged and come back as not found.
 */
#include "files/default_resource_loader.h"

#include <vector>

#include "core/collections/array.h"
#include "core/log/logger.h"
#include "core/text/text_utils.h"
#include "io/files/cfiles.h"
#include "io/files/file_stream.h"

namespace QuarnCore::IO {

namespace {

struct Shared {
  std::string mRoot;
  Ref<IResourceSource> mMPQ;
  Ref<IResourceSource> mHttp;
};

Shared& Common() {
  static Shared& shared = *new Shared;  // background loads may still run when the process ends
  return shared;
}

// Runs a request and logs its error.
bool TryHttp(Log::Logger& log, const std::function<bool(IResourceSource& http)>& request) {
  // Its own reference keeps the source alive for the request, even when SetHttp replaces it
  // meanwhile. Without a source the answer is false.
  const Ref<IResourceSource> http = Common().mHttp;
  // Caught here and not left to Find, because an asynchronous request runs after Find has
  // returned.
  try {
    return http && request(*http);
  } catch (const std::exception& error) {
    log.Error(error.what(), error);
    return false;
  }
}

// A finished task with a null result, which stands for "not found".
LoadTask Nothing() {
  return LoadTask::FromResult(nullptr);
}

}  // namespace

DefaultResourceLoader::DefaultResourceLoader(Ref<Log::Logger> logger) : log(std::move(logger)) {}
DefaultResourceLoader::DefaultResourceLoader()
    : DefaultResourceLoader(Log::LoggerFactory::GetLogger("DefaultResourceLoader")) {}
// Changes the root for the loaders that exist already, not just for the new one.
DefaultResourceLoader::DefaultResourceLoader(const std::string& root) : DefaultResourceLoader() {
  SetRoot(root);
}
DefaultResourceLoader::DefaultResourceLoader(Ref<IResourceSource> fs) : DefaultResourceLoader() {
  // A root of nothing but the prefix makes Find's last attempt look for the unchanged path in the
  // archive.
  SetRoot(std::string(PREFIX_MPQ));
  SetMPQ(std::move(fs));
}

void DefaultResourceLoader::SetRoot(const std::string& root) {
  Common().mRoot = root;
}
void DefaultResourceLoader::SetMPQ(Ref<IResourceSource> fs) {
  Common().mMPQ = std::move(fs);
}
void DefaultResourceLoader::SetHttp(Ref<IResourceSource> http) {
  Common().mHttp = std::move(http);
}
std::string DefaultResourceLoader::PathRoot() const {
  return Common().mRoot;
}
void DefaultResourceLoader::SetPathRoot(const std::string& root) {
  SetRoot(root);
}

// Takes the file or archive prefix off `path`, since those sources get the bare path. An HTTP
// address stays whole, because its source needs the full URL. With None the path is unchanged.
DefaultResourceLoader::Source DefaultResourceLoader::Locate(std::string& path, bool ignore_case, bool http) {
  const auto starts = [&](std::string_view prefix) {
    return ignore_case ? CUtils::StringStartWithIgnoreCase(path, prefix) : path.starts_with(prefix);
  };
  if (starts(PREFIX_FILE)) {
    path.erase(0, PREFIX_FILE.size());
    return Source::FileSystem;
  }
  if (starts(PREFIX_MPQ)) {
    path.erase(0, PREFIX_MPQ.size());
    return Source::Archive;
  }
  // With `http` false an address gives None, and Find then treats it like a path without a prefix.
  return http && (starts(PREFIX_HTTP) || starts(PREFIX_HTTPS)) ? Source::Http : Source::None;
}

// `attempt` says whether it found something, and the first true ends the search. It never gets
// Source::None, so callers may take what is neither file system nor archive for HTTP.
bool DefaultResourceLoader::Find(const std::string& path, Prefixes prefixes,
                                 const std::function<bool(Source source, const std::string& path)>& attempt) {
  std::string place = path;
  try {
    const Source named = Locate(place, prefixes.path_ignores_case, prefixes.http);
    // A prefix settles the source: a miss there doesn't lead on to the others or to the root.
    if (named != Source::None) return attempt(named, place);
    // The file system goes first, so a loose file hides one of the same path in the archive.
    if (attempt(Source::FileSystem, place) || attempt(Source::Archive, place)) return true;
    std::string root = PathRoot();
    const Source rooted = Locate(root, prefixes.root_ignores_case, prefixes.http);
    // A root without a known prefix names no source, so there is nowhere left to look.
    if (rooted == Source::None) return false;
    // Joined without a separator, so the root has to bring its own. With PREFIX_FILE and "data/"
    // as the root, "a.txt" is looked for as "data/a.txt"; with "data" it would be "dataa.txt".
    place = root + path;
    return attempt(rooted, place);
  } catch (const std::exception& error) {
    // `place` is the path tried last, already without its prefix. The error also ends the search,
    // so sources that come later aren't asked.
    log->Error("LoadData From : " + place);
    log->Error(error.what(), error);
    return false;
  }
}

bool DefaultResourceLoader::ExistData(const std::string& path) {
  // Prefixes must match in letter case here and in TryOpenStream, while the loading calls ignore
  // it. One in another case is therefore tried as part of a plain path.
  return Find(path, {false, false}, [this](Source source, const std::string& place) {
    return source == Source::FileSystem ? _TryExistWithFileSystem(place)
           : source == Source::Archive  ? _TryExistWithMPQ(place)
                                        : _TryExistWithHttp(place);
  });
}

bool DefaultResourceLoader::TryOpenStream(const std::string& path, OpenStream& stream) {
  return Find(path, {false, false}, [&](Source source, const std::string& place) {
    return source == Source::FileSystem ? _TryOpenFromFileSystem(place, stream)
           : source == Source::Archive  ? _TryOpenFromMPQ(place, stream)
                                        : _TryOpenFromHttp(place, stream);
  });
}

bool DefaultResourceLoader::TryLoadData(const std::string& path, Ref<ByteArray>& data) {
  return Find(path, {true, true}, [&](Source source, const std::string& place) {
    return source == Source::FileSystem ? _TryLoadFromFileSystem(place, data)
           : source == Source::Archive  ? _TryLoadFromMPQ(place, data)
                                        : _TryLoadFromHttp(place, data);
  });
}

LoadTask DefaultResourceLoader::LoadDataAsync(const std::string& path) {
  // Stays the result when no source has the path or when Find catches an error, so the caller gets
  // a task in those cases too.
  LoadTask task = Nothing();
  Find(path, {true, true}, [&](Source source, const std::string& place) {
    // Whether a task will find anything must be known before it has run.
    if (source == Source::FileSystem ? !_TryExistWithFileSystem(place)
                                     : source == Source::Archive && !_TryExistWithMPQ(place)) {
      return false;
    }
    // An HTTP address gets here without a check, so it counts as found, and its task may still
    // give null.
    task = source == Source::FileSystem ? _TryLoadFromFileSystemAsync(place)
           : source == Source::Archive  ? _TryLoadFromMPQAsync(place)
                                        : _TryLoadFromHttpAsync(place);
    return true;
  });
  return task;
}

bool DefaultResourceLoader::TryListFiles(const std::string& path, Ref<Array<std::string>>& names) {
  // HTTP is switched off for listing, which leaves the archive as the only other source in this
  // choice.
  return Find(path, {true, false, false}, [&](Source source, const std::string& place) {
    return source == Source::FileSystem ? _TryListFileSystem(place, names) : _TryListMPQ(place, names);
  });
}

bool DefaultResourceLoader::_TryExistWithFileSystem(const std::string& path) {
  return CFiles::FileExists(path);
}

bool DefaultResourceLoader::_TryLoadFromFileSystem(const std::string& path, Ref<ByteArray>& data) {
  // Tested first so that a missing file is a plain false, with which Find goes on; an exception
  // would end its search.
  if (!CFiles::FileExists(path)) return false;
  data = CFiles::ReadAllBytes(path);
  return true;
}

LoadTask DefaultResourceLoader::_TryLoadFromFileSystemAsync(const std::string& path) {
  // The task has its own copy of the path, as it may run after the caller's string is gone. An
  // error while reading arises in the task, outside Find's try.
  return CFiles::FileExists(path) ? LoadTask::Run([path] { return CFiles::ReadAllBytes(path); }) : Nothing();
}

bool DefaultResourceLoader::_TryOpenFromFileSystem(const std::string& path, OpenStream& stream) {
  if (!CFiles::FileExists(path)) return false;
  stream = std::make_unique<FileStream>(path, FileStream::Access::Read);
  return true;
}

bool DefaultResourceLoader::_TryListFileSystem(const std::string& path, Ref<Array<std::string>>& names) {
  if (!CFiles::DirectoryExists(path)) return false;
  std::vector<std::string> found = CFiles::ListAllFiles(path, CFiles::FileExists, false);
  // Only the names go back, so a caller has to put the directory in front again to load one.
  for (std::string& file : found) file = CFiles::FileName(file);
  names = New<Array<std::string>>(found);
  return true;
}

bool DefaultResourceLoader::_TryExistWithMPQ(const std::string& path) {
  // A reference of its own keeps the archive alive through the call, even when SetMPQ replaces it.
  // Without an archive the answer is false, and Find goes on.
  const Ref<IResourceSource> fs = Common().mMPQ;
  return fs && fs->Exist(path);
}
bool DefaultResourceLoader::_TryLoadFromMPQ(const std::string& path, Ref<ByteArray>& data) {
  const Ref<IResourceSource> fs = Common().mMPQ;
  return fs && fs->TryLoad(path, data);
}
bool DefaultResourceLoader::_TryOpenFromMPQ(const std::string& path, OpenStream& stream) {
  const Ref<IResourceSource> fs = Common().mMPQ;
  return fs && fs->TryOpen(path, stream);
}
bool DefaultResourceLoader::_TryListMPQ(const std::string& path, Ref<Array<std::string>>& names) {
  const Ref<IResourceSource> fs = Common().mMPQ;
  return fs && fs->TryList(path, names);
}
LoadTask DefaultResourceLoader::_TryLoadFromMPQAsync(const std::string& path) {
  const Ref<IResourceSource> fs = Common().mMPQ;
  if (!fs || !fs->Exist(path)) return Nothing();
  // Holds the source as it is now, so a later SetMPQ doesn't change where this load reads.
  return LoadTask::Run([fs, path] {
    Ref<ByteArray> data;
    // A failed load gives null, whatever it may have left in `data`.
    return fs->TryLoad(path, data) ? data : nullptr;
  });
}

bool DefaultResourceLoader::_TryExistWithHttp(const std::string& url) {
  return TryHttp(*log, [&](IResourceSource& http) { return http.Exist(url); });
}
bool DefaultResourceLoader::_TryLoadFromHttp(const std::string& url, Ref<ByteArray>& data) {
  return TryHttp(*log, [&](IResourceSource& http) { return http.TryLoad(url, data); });
}
bool DefaultResourceLoader::_TryOpenFromHttp(const std::string& url, OpenStream& stream) {
  return TryHttp(*log, [&](IResourceSource& http) { return http.TryOpen(url, stream); });
}
LoadTask DefaultResourceLoader::_TryLoadFromHttpAsync(const std::string& url) {
  // Holds the logger itself and not the loader, which may be gone by then. The HTTP source is
  // looked up only when the task runs, so a SetHttp before that still counts.
  return LoadTask::Run([log = log, url] {
    Ref<ByteArray> data;
    return TryHttp(*log, [&](IResourceSource& http) { return http.TryLoad(url, data); }) ? data : nullptr;
  });
}

}  // namespace QuarnCore::IO
