#pragma once

#include "engine/assets/asset.h"

namespace QuarnCore::Engine {

// An Ogg Vorbis file, of which only the length matters here.
class SoundClip final : public FileAsset {
 public:
  // A FormatError for bytes that are no such file.
  explicit SoundClip(Ref<ByteArray> ogg);

  float Seconds() const { return seconds_; }

  QUARN_DESCRIBED(SoundClip);

 private:
  float seconds_;
};

}  // namespace QuarnCore::Engine
