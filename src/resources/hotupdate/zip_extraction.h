#pragma once

#include <cstdint>
#include <string>

#include "resources/hotupdate/thread_helper.h"

// An update package is a zip file that is extracted into the parent of the local root. Its entries below "ab/", or
// "resource/" which stands for the same, are the files of the cache; a "delete_file.log" at its top names those to go.
//
// The "version.json" of the cache is its word that its files are those of one release. It leaves before the first of
// them is replaced and comes back last, so whoever finds it listed and missing has found a mixture (see CacheIsWhole in
// asset_util.h). Each start finishes such a cache, or deletes it.
namespace AssetMgr::AssetUtil {

// Any thread. The files take their places when all of them are written, or one by one on a disk without room for that.
// When it can't take them all, that is an IOError, and nothing has changed. The paths below "ab/" join the file list,
// and what the package's own list names is deleted; a line of it that leads out of the local root is logged and
// skipped. A package without a version leaves the cache the one that it has. After an error, new files that are not
// listed are deleted. An entry that leads out of `outPath` is an ArgumentError, and then nothing is written; a missing
// zip is only logged.
void DecompressZip(const std::string& zipPath, const std::string& outPath, const std::string& fileList);

// The same on the background worker, with the local file list. A missing zip is an error here. One that has been put in
// place shrinks to a stub, and is passed over from then on: later packages have replaced some of its files.
void DecompressZipAsync(const std::string& zipPath, const std::string& outPath, ThreadAction::Completion onComplete);
// Whether only the stub of a package is left, since it is in the cache.
bool IsInstalled(const std::string& zipPath);
// Whether the worker still has such a job. Main thread.
bool IsExtracting();

// Deletes the cache, with the packages and the plan in it, if it is no whole release; for when nothing can finish it.
// Then the installed release plays, and counts as new. False when nothing was to be done, and while a package is being
// extracted. Main thread.
bool EmptyUnlessWhole();

// Any thread. Whether the disk below a folder has so many bytes left; one that does not tell has enough.
bool HasFreeBytes(const std::string& folder, int64_t bytes);
// An IOError when it hasn't.
void RequireFreeBytes(const std::string& folder, int64_t bytes);

// Where packages are extracted: the parent of the local root.
std::string ExtractionFolder();
// Deletes the half-written files of extractions that were killed. They take up room that the next one may need; a
// failure to do so is only logged.
void DeleteHalfExtractedFiles();

}  // namespace AssetMgr::AssetUtil
