#pragma once

#include <cstdint>
#include <string>

#include "resources/assets/local_file_list.h"
#include "resources/hotupdate/thread_helper.h"

// An update package is a zip file that is extracted into the parent of the local root. Its entries below "ab/", or
// "resource/" which stands for the same, are the files of the cache; a "delete_file.log" at its top names those to go.
namespace AssetMgr::AssetUtil {

// Any thread. The files take their places when all of them are written, or one by one on a disk without room for that,
// and the paths below "ab/" are added to the file list. After an error, those that are not on it are deleted. An entry
// that leads out of `outPath` is an ArgumentError, and then nothing is written; a missing zip is only logged.
void DecompressZip(const std::string& zipPath, const std::string& outPath, const std::string& fileList);

// The same on the background worker, with the local file list. A missing zip is an error here.
void DecompressZipAsync(const std::string& zipPath, const std::string& outPath, ThreadAction::Completion onComplete);

// Any thread. What the disk below a folder has left; unlimited when the system does not tell.
int64_t FreeBytes(const std::string& folder);

// Where packages are extracted: the parent of the local root.
std::string ExtractionFolder();
// Deletes the half-written files of extractions that were killed. They take up room that the next one may need; a
// failure to do so is only logged.
void DeleteHalfExtractedFiles();

// Deletes the files that the delete list names, takes them off the local file list, and removes the delete list. A line
// that leads out of the local root is logged and skipped.
void ApplyDeleteList();

}  // namespace AssetMgr::AssetUtil
