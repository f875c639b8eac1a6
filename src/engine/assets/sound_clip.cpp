/*
 * Measures an Ogg Vorbis sound held in memory. The constructor hands the bytes to the base class,
 * then libvorbisfile reads them through the callbacks of OggInMemory, which share one position.
 * Only the total time is kept beside the bytes.
 */
#include "engine/assets/sound_clip.h"

#define OV_EXCLUDE_STATIC_CALLBACKS
#include <vorbis/vorbisfile.h>

#include <algorithm>

#include "reflection/type.h"

namespace QuarnCore::Engine {

QUARN_DESCRIBE(SoundClip) {
  d.Class("QuarnCore.Engine.SoundClip", Base<FileAsset>);
}

namespace {

// The bytes, as the decoder wants to see a file.
struct OggInMemory {
  std::span<const uint8_t> bytes;
  size_t position = 0;

  static size_t Read(void* into, size_t size, size_t count, void* self) {
    auto& ogg = *static_cast<OggInMemory*>(self);
    const size_t items = std::min(count, (ogg.bytes.size() - ogg.position) / size);
    std::copy_n(ogg.bytes.data() + ogg.position, items * size, static_cast<uint8_t*>(into));
    ogg.position += items * size;
    return items;
  }
  static int Seek(void* self, ogg_int64_t offset, int whence) {
    auto& ogg = *static_cast<OggInMemory*>(self);
    const size_t from = whence == SEEK_SET ? 0 : whence == SEEK_CUR ? ogg.position : ogg.bytes.size();
    // A negative offset wraps around and still adds up: from 10, -4 gives 6, while -20 gives a
    // huge number that the next check turns down.
    const size_t to = from + static_cast<size_t>(offset);
    if (to > ogg.bytes.size()) return -1;
    ogg.position = to;
    return 0;
  }
  static long Tell(void* self) { return static_cast<long>(static_cast<OggInMemory*>(self)->position); }
};

float LengthOfOgg(std::span<const uint8_t> bytes) {
  OggInMemory ogg{bytes};
  OggVorbis_File file;
  if (ov_open_callbacks(&ogg, &file, nullptr, 0, {OggInMemory::Read, OggInMemory::Seek, nullptr, OggInMemory::Tell})) {
    throw FormatError("No Ogg Vorbis sound");
  }
  // The library answers with a negative code when it cannot tell the length; that becomes 0 below.
  const double seconds = ov_time_total(&file, -1);
  ov_clear(&file);
  return static_cast<float>(std::max(seconds, 0.0));
}

}  // namespace

// The base class is initialised first, so Bytes() is set by now, while `ogg` has been moved from.
SoundClip::SoundClip(Ref<ByteArray> ogg) : FileAsset(std::move(ogg)), seconds_(LengthOfOgg(AsSpan(*Bytes()))) {}

}  // namespace QuarnCore::Engine
