#pragma once

#include "engine/assets/sound_clip.h"
#include "engine/frame/frame_time.h"
#include "engine/scene/component.h"

namespace QuarnCore::Engine {

// Plays a clip for as long as it lasts, whatever the time scale. No sound leaves.
class SoundSource final : public Component {
 public:
  Ref<SoundClip> Sound;
  bool Loops = false;
  float Volume = 1;  // only kept

  // From the beginning; nothing happens without a clip, or while the source doesn't run.
  void Play();
  void Stop() { playing_ = false; }
  // Until the clip ends or is destroyed, or the source is stopped or disabled.
  bool IsPlaying() const { return playing_ && Alive(Sound); }
  float Time() const { return static_cast<float>(time_); }

  // ---- For the frame ----
  static void AdvanceAll();

  QUARN_DESCRIBED(SoundSource);

 private:
  void OnEnable() override;
  void OnDisable() override;

  Beginning began_;
  double time_ = 0;
  bool playing_ = false;
};

// Marks where the ears are.
class SoundListener final : public Component {
 public:
  QUARN_DESCRIBED(SoundListener);
};

}  // namespace QuarnCore::Engine
