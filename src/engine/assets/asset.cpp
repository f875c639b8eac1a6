/*
 * Keeps a registry of the living assets, so that their memory can be summed by class, and converts
 * between bytes and text. The constructor and destructor of Asset add and remove the object under
 * one lock, and LoadedBytes walks the same set. The helpers at the end either copy into a new
 * array or give a view of one that exists.
 */
#include "engine/assets/asset.h"

#include <algorithm>
#include <mutex>
#include <unordered_set>

#include "core/numbers/numbers.h"
#include "core/text/encoding.h"
#include "core/text/text_bytes.h"
#include "reflection/type.h"

namespace QuarnCore::Engine {

QUARN_DESCRIBE(Asset) {
  d.Class("QuarnCore.Engine.Asset", Base<EngineObject>);
}

QUARN_DESCRIBE(FileAsset) {
  d.Class("QuarnCore.Engine.FileAsset", Base<Asset>);
}

QUARN_DESCRIBE(TextFile) {
  d.Class("QuarnCore.Engine.TextFile", Base<FileAsset>);
}

QUARN_DESCRIBE(Font) {
  d.Class("QuarnCore.Engine.Font", Base<FileAsset>);
}

namespace {

struct LivingAssets {
  std::mutex lock;
  std::unordered_set<const Asset*> all;
};

LivingAssets& Living() {
  static auto& living = *new LivingAssets;  // static variables may hold assets
  return living;
}

}  // namespace

Asset::Asset() {
  const std::lock_guard guard(Living().lock);
  Living().all.insert(this);
}

Asset::~Asset() {
  const std::lock_guard guard(Living().lock);
  Living().all.erase(this);
}

int64_t Asset::LoadedBytes(const Type& kind) {
  std::vector<Ref<const EngineObject>> held;  // leaves out those that another thread is making or freeing
  {
    // The destructor takes this mutex too, and it is not recursive. As `held` outlives the block,
    // a last reference is let go only after the unlock.
    const std::lock_guard guard(Living().lock);
    for (const Asset* asset : Living().all) held.push_back(asset->weak_from_this().lock());
  }
  int64_t bytes = 0;
  for (const auto& asset : held) {
    if (Alive(asset) && kind.Accepts(asset->RuntimeType())) bytes += static_cast<const Asset&>(*asset).ByteCount();
  }
  return bytes;
}

TextFile::TextFile(std::string_view text) : FileAsset(ToBytes(text)) {}

// Empty once the asset is destroyed, since Dismantle drops the bytes.
std::string TextFile::Content() const {
  return Bytes() ? CUtils::DecodeUTF8(AsSpan(*Bytes())) : std::string();
}

Ref<ByteArray> ToBytes(std::span<const uint8_t> bytes) {
  // Checked before the cast, as the array counts in int32_t.
  if (bytes.size() > INT32_MAX) throw OverflowError("Too many bytes for an array");
  auto array = New<ByteArray>(static_cast<int32_t>(bytes.size()));
  std::copy(bytes.begin(), bytes.end(), array->begin());
  return array;
}

Ref<ByteArray> ToBytes(std::string_view text) {
  return ToBytes(BytesOfText(text));
}

std::string_view AsText(const ByteArray& bytes) {
  return TextOfBytes(bytes);
}

// A view of the array's own memory, so the array must outlive it.
std::span<const uint8_t> AsSpan(const ByteArray& bytes) {
  return {bytes.begin(), bytes.end()};
}

}  // namespace QuarnCore::Engine
