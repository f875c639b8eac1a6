#pragma once

#include <span>
#include <string>

#include "core/collections/array.h"
#include "engine/scene/engine_object.h"

namespace QuarnCore::Engine {

using ByteArray = Array<uint8_t>;

// Content that lies outside the scene. It needs no engine, and lives until it is destroyed or nobody holds it.
// A described class derived from this one is a data asset, which a ".asset" file fills.
class Asset : public EngineObject {
 public:
  ~Asset() override;

  // What its content takes in memory; 0 once it is destroyed.
  virtual int64_t ByteCount() const { return 0; }
  // The sum over all assets of a class and those derived from it.
  static int64_t LoadedBytes(const Type& kind);

  QUARN_DESCRIBED(Asset);

 protected:
  Asset();
};

// An asset that keeps the bytes of its file.
class FileAsset : public Asset {
 public:
  // The very bytes it was made from; none once it is destroyed.
  const Ref<ByteArray>& Bytes() const { return bytes_; }
  int64_t ByteCount() const override { return bytes_ ? bytes_->Length() : 0; }

  QUARN_DESCRIBED(FileAsset);

 protected:
  explicit FileAsset(Ref<ByteArray> bytes) : bytes_(std::move(bytes)) {}
  void Dismantle() override { bytes_ = nullptr; }

 private:
  Ref<ByteArray> bytes_;
};

// Any file that is no other kind of asset.
class TextFile : public FileAsset {
 public:
  explicit TextFile(Ref<ByteArray> bytes) : FileAsset(std::move(bytes)) {}
  explicit TextFile(std::string_view text);

  // The bytes read as UTF-8, without a byte-order mark.
  std::string Content() const;

  QUARN_DESCRIBED(TextFile);
};

// A font file, which is read only when a picture is drawn.
class Font final : public FileAsset {
 public:
  explicit Font(Ref<ByteArray> bytes) : FileAsset(std::move(bytes)) {}

  QUARN_DESCRIBED(Font);
};

// Between bytes and text, as they stand.
Ref<ByteArray> ToBytes(std::string_view text);
Ref<ByteArray> ToBytes(std::span<const uint8_t> bytes);
std::string_view AsText(const ByteArray& bytes);
std::span<const uint8_t> AsSpan(const ByteArray& bytes);

}  // namespace QuarnCore::Engine
