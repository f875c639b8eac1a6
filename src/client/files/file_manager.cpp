#include "client/files/file_manager.h"

#include <unicode/ucnv.h>
#include <unicode/unistr.h>

#include "client/startup/tabrine_main.h"
#include "core/collections/array.h"
#include "core/text/pattern.h"
#include "core/text/text_bytes.h"
#include "io/files/cfiles.h"
#include "io/files/file_stream.h"
#include "resources/driver/hollen_driver.h"

namespace QuarnCore::Client::Tools {
namespace {

std::string DecodeByMark(const Array<uint8_t>& bytes) {
  const auto* data = reinterpret_cast<const char*>(bytes.begin());
  const int32_t size = bytes.Length();
  UErrorCode status = U_ZERO_ERROR;
  int32_t mark = 0;
  const char* form = size > 0 ? ucnv_detectUnicodeSignature(data, size, &mark, &status) : nullptr;
  if (!form || std::string_view(form) == "UTF-7") return CUtils::UTF8.GetString({bytes.begin(), bytes.end()});
  std::string text;
  return icu::UnicodeString(data + mark, size - mark, form).toUTF8String(text);
}

template <class T>
void CallWhenRead(const Threading::Task<T>& task, std::function<void(const T&)> callback) {
  task.OnComplete([task, callback = std::move(callback)] {
    if (callback && !task.Error()) Threading::RunOnPool([task, callback] { callback(task.Result()); });
  });
}

}  // namespace

bool FileManager::IsFileExists(const std::string& path) {
  if (!Hollen3D::Impl::HollenDriver::IsAndroid()) return IO::CFiles::FileExists(path);
  const Ref<TabrineMain> main = TabrineMain::Instance();
  return !main || main->IsFileResType || IO::CFiles::FileExists(path);
}

bool FileManager::IsDirectoryExists(const std::string& path) {
  return IO::CFiles::DirectoryExists(path);
}

int64_t FileManager::GetFileSize(const std::string& path) {
  return IsFileExists(path) ? IO::CFiles::FileLength(path) : 0;
}

Text FileManager::GetExtension(std::string_view path) {
  const size_t separator = path.find_last_of("/\\"), dot = path.rfind('.');
  if (separator == path.npos || dot == path.npos || dot <= separator + 1 || dot + 1 == path.size()) return std::nullopt;
  return std::string(path.substr(dot + 1));
}

std::optional<Texts> FileManager::ReadAllLines(const std::string& path) {
  if (!IsFileExists(path)) return std::nullopt;
  static const Pattern lineEnd("\r\n|\r|\n");
  Texts lines = lineEnd.Split(ReadFileText(path));
  if (lines.back().empty()) lines.pop_back();
  return lines;
}

std::string FileManager::ReadFileText(const std::string& path, bool) {
  return IsFileExists(path) ? DecodeByMark(*IO::CFiles::ReadAllBytes(path)) : "";
}

auto FileManager::ReadFileBytes(const std::string& path) -> Bytes {
  return IO::CFiles::FileExists(path) ? IO::CFiles::ReadAllBytes(path) : nullptr;
}

Threading::Task<std::optional<Texts>> FileManager::ReadAllLinesAsync(std::string path) {
  return Threading::Task<std::optional<Texts>>::Run([path] { return ReadAllLines(path); });
}

Threading::Task<std::string> FileManager::ReadFileTextAsync(std::string path, bool needUtf8) {
  return Threading::Task<std::string>::Run([path, needUtf8] { return ReadFileText(path, needUtf8); });
}

auto FileManager::ReadFileBytesAsync(std::string path) -> Threading::Task<Bytes> {
  return Threading::Task<Bytes>::Run([path] { return ReadFileBytes(path); });
}

void FileManager::ReadAllLinesAsync(std::string path, std::function<void(const std::optional<Texts>&)> callback) {
  CallWhenRead(ReadAllLinesAsync(std::move(path)), std::move(callback));
}

void FileManager::ReadFileTextAsync(std::string path, std::function<void(const std::string&)> callback, bool needUtf8) {
  CallWhenRead(ReadFileTextAsync(std::move(path), needUtf8), std::move(callback));
}

void FileManager::ReadFileBytesAsync(std::string path, std::function<void(const Bytes&)> callback) {
  CallWhenRead(ReadFileBytesAsync(std::move(path)), std::move(callback));
}

void FileManager::CheckFileSavePath(const std::string& path) {
  size_t end = path.rfind('/');
  if (end == path.npos) end = path.rfind('\\');
  if (end == path.npos || end == 0) return;
  const std::string folder = path.substr(0, end);
  if (IO::CFiles::FileExists(folder)) DelFile(folder);
  CheckDirection(folder);
}

void FileManager::CheckDirection(const std::string& path) {
  IO::CFiles::CreateDir(path);
}

void FileManager::SaveFileByCode(const std::string& path, std::string_view content, const TextEncoding& code) {
  SaveBytes(path, BytesOfText(std::string(code.Preamble()) + code.GetBytes(content)));
}

void FileManager::SaveFile(const std::string& path, std::string_view content, bool) {
  SaveFileByCode(path, content, CUtils::UTF8);
}

void FileManager::SaveLine(const std::string& path, std::string_view content) {
  CheckFileSavePath(path);
  IO::FileStream file(path, IO::FileStream::Access::Write);
  file.SetPosition(file.Length());
  file.Write(BytesOfText(CUtils::UTF8.GetBytes(content) + '\n'));
  file.Dispose();
}

void FileManager::SaveAllLines(const std::string& path, const Texts& lines) {
  std::string content;
  for (const std::string& line : lines) content += line + '\n';
  SaveFile(path, content);
}

void FileManager::SaveBytes(const std::string& path, std::span<const uint8_t> bytes) {
  CheckFileSavePath(path);
  IO::CFiles::WriteAllBytes(path, bytes);
}

}  // namespace QuarnCore::Client::Tools
