#include "io/io_util.h"

#include <algorithm>
#include <mutex>

#include "core/text/utf16.h"
#include "io/io_stream_object_pool.h"
#include "reflection/access/reflection_util.h"

namespace QuarnCore::IO::IOUtil {

namespace {

std::vector<uint8_t> LowBytes(std::string_view text) {
  std::vector<uint8_t> bytes;
  for (const char16_t unit : Utf16::ToUnits(text)) bytes.push_back(static_cast<uint8_t>(unit));
  return bytes;
}

struct Resource {
  const Module* module;
  std::string name;
  std::span<const uint8_t> data;
};
struct Resources {
  std::mutex lock;
  std::vector<Resource> all;

  static Resources& Get() {
    static Resources resources;
    return resources;
  }
};

}  // namespace

// ---- File heads ----

const ByteSegment& ZERO_BYTES() {
  static const ByteSegment empty{New<ByteArray>(0), 0, 0};
  return empty;
}

void SaveFileHead(IOutputStream& output, std::string_view head) {
  for (const char16_t unit : Utf16::ToUnits(head)) output.PutUnicode(unit);
}

bool TryLoadFileHead(IInputStream& input, std::string_view head) {
  bool same = true;
  for (const char16_t unit : Utf16::ToUnits(head)) same &= input.GetUnicode() == unit;
  return same;
}

void SaveFileHead(IOutputStream& output, std::span<const uint8_t> head) {
  output.PutRawData(head);
}

bool TryLoadFileHead(IInputStream& input, std::span<const uint8_t> head) {
  Ref<ByteArray> readed;
  return TryValidateFileHead(input, head, readed);
}

bool TryValidateFileHead(IInputStream& input, std::span<const uint8_t> head_start, Ref<ByteArray>& readed) {
  readed = GetFileHead(input, static_cast<int32_t>(head_start.size()));
  return std::ranges::equal(*readed, head_start);
}

Ref<ByteArray> GetFileHead(IInputStream& input, int32_t bytes) {
  auto head = New<ByteArray>(bytes);
  input.GetRawData(head, 0, bytes);
  return head;
}

void SaveFileHeadASCII(IOutputStream& output, std::string_view headASCII) {
  output.PutRawData(LowBytes(headASCII));
}

bool TryLoadFileHeadASCII(IInputStream& input, std::string_view headASCII) {
  std::string readed;
  return TryValidateFileHeadASCII(input, headASCII, readed);
}

bool TryValidateFileHeadASCII(IInputStream& input, std::string_view head_start, std::string& readed) {
  readed = GetFileHeadASCII(input, static_cast<int32_t>(Utf16::Length(head_start)));
  return readed == head_start;
}

std::string GetFileHeadASCII(IInputStream& input, int32_t bytes) {
  const auto head = GetFileHead(input, bytes);
  return Utf16::FromUnits(std::u16string(head->begin(), head->end()));
}

bool TryPickFileHead(IInputStream& input, std::span<const uint8_t> head) {
  const int64_t position = input.Position();
  try {
    const bool found = TryLoadFileHead(input, head);
    input.SetPosition(position);
    return found;
  } catch (...) {
    input.SetPosition(position);
    throw;
  }
}

bool TryPickFileHeadASCII(IInputStream& input, std::string_view headASCII) {
  return TryPickFileHead(input, LowBytes(headASCII));
}

// ---- Whole streams ----

Ref<ByteArray> ReadToEnd(Stream& src) {
  MemoryStream all;
  ReadToEnd(src, all);
  return all.ToArray();
}

void ReadToEnd(Stream& src, Stream& dst) {
  uint8_t piece[16384];
  while (const int32_t count = src.Read(piece)) dst.Write(std::span(piece).first(count));
}

std::string ReadAllText(Stream& input, const TextEncoding& encoding) {
  const auto bytes = ReadToEnd(input);
  return encoding.GetString({bytes->begin(), static_cast<size_t>(bytes->Length())});
}

bool ReadTo(Stream& input, Stream& output, int64_t total_bytes, const std::function<bool(int32_t)>& progress,
            int32_t buffer_size) {
  if (buffer_size < 1) throw ArgumentOutOfRangeError("buffer_size");
  std::vector<uint8_t> buffer(static_cast<size_t>(buffer_size));
  for (int64_t copied = 0; copied < total_bytes;) {
    if (!progress(0)) return false;
    const auto due = static_cast<size_t>(std::min<int64_t>(buffer_size, total_bytes - copied));
    const int32_t count = input.Read(std::span(buffer).first(due));
    if (!progress(count)) return false;
    if (count <= 0) FailAtEnd();
    output.Write(std::span(buffer).first(count));
    copied += count;
  }
  output.Flush();
  return true;
}

// ---- Objects ----

Ref<ByteArray> ObjectToBin(const IExternalizableFactory& decode, const Ref<IExternalizable>& ext) {
  auto output = IOStreamObjectPool::AllocOutputAutoRelease(&decode);
  output->PutExt(ext);
  return output->Buffer()->ToArray();
}

Ref<IExternalizable> BinToObjectAny(const IExternalizableFactory& decode, const Ref<ByteArray>& data) {
  if (!data || data->Length() == 0) return nullptr;
  MemoryStream stream(data);
  return IOStreamObjectPool::AllocInputAutoRelease(&decode, stream)->GetExtAny();
}

void GetAllSubTypes(const ISerializerFactory& codec, const Type& base_type, std::vector<const TypeCodec*>& sub_types) {
  for (const TypeCodec* each : codec.AllTypes()) {
    if (&each->MessageType != &base_type && base_type.Accepts(each->MessageType)) sub_types.push_back(each);
  }
}

void ValidateBodySizeAction::Dispose() const {
  const int64_t readed = stream_.Position() - pos1_;
  if (readed != expect_) {
    throw Exception("Validate BodySize Error : expect:" + std::to_string(expect_) +
                    " != readed:" + std::to_string(readed));
  }
}

// ---- Bytes that are part of the program ----

void AddResource(const Module& module, std::string_view name, std::span<const uint8_t> data) {
  Resources& resources = Resources::Get();
  std::lock_guard guard(resources.lock);
  resources.all.push_back({&module, std::string(name), data});
}

Ref<ByteArray> LoadFromAssembly(const Module& module, std::string_view resource) {
  std::string ending(resource);
  std::ranges::replace(ending, '/', '.');
  Resources& resources = Resources::Get();
  std::lock_guard guard(resources.lock);
  for (const Resource& each : resources.all) {
    if (each.module == &module && each.name.ends_with(ending)) return New<ByteArray>(each.data);
  }
  return nullptr;
}

Ref<ByteArray> LoadFromAssembly(const Type& type, std::string_view resource) {
  for (const Module* module : Reflection::ReflectionUtil::CurrentAssembies()) {
    for (auto each : module->Types) {
      if (&each() == &type) return LoadFromAssembly(*module, resource);
    }
  }
  return nullptr;
}

}  // namespace QuarnCore::IO::IOUtil
