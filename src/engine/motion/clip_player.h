#pragma once

#include <vector>

#include "core/event.h"
#include "engine/assets/color.h"
#include "engine/frame/frame_time.h"
#include "engine/motion/clip.h"
#include "engine/scene/component.h"

namespace QuarnCore::Engine {

// One play of a clip on a track. It stays on the track, also after its end, until another takes its place.
class Playback : public Object {
 public:
  Playback(Ref<Clip> clip, int32_t track, bool loops) : Played(std::move(clip)), Track(track), Loops(loops) {}

  const Ref<Clip> Played;
  const int32_t Track;
  const bool Loops;
  // At the end of each round.
  Event<> OnComplete;

  // Into the current round.
  float Time() const { return static_cast<float>(time_); }
  bool HasEnded() const { return ended_; }

  QUARN_DESCRIBED(Playback);

 private:
  friend class ClipPlayer;

  Beginning began_;
  double time_ = 0;
  int32_t nextEvent_ = 0;
  bool ended_ = false;
};

// Stands for a skeletal animation: it plays clips on numbered tracks, in game time and while it runs.
class ClipPlayer final : public Component {
 public:
  static constexpr int32_t TrackCount = 32;

  Ref<ClipList> Clips = New<ClipList>();
  float TimeScale = 1;
  Color Tint = Color::White;
  // Played on track 0 at its creation, unless empty.
  std::string FirstClip;
  bool FirstClipLoops = true;
  Event<Ref<Playback>, Ref<ClipEvent>> OnEvent;

  // From the clip's start. An ArgumentError for a clip or a track that is not there.
  Ref<Playback> Play(int32_t track, std::string_view clip, bool loop);
  // None for an empty track.
  Ref<Playback> Playing(int32_t track) const;
  void Stop(int32_t track) { Put(track, nullptr); }

  // ---- For the frame ----
  static void AdvanceAll();

  QUARN_DESCRIBED(ClipPlayer);

 private:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override;
  void Put(int32_t track, Ref<Playback> playback);
  void Advance(const Ref<Playback>& playback);

  std::vector<Ref<Playback>> tracks_;
};

}  // namespace QuarnCore::Engine
