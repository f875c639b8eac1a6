#include "engine/motion/clip_player.h"

#include "engine/frame/frame_time.h"
#include "engine/log/engine_log.h"
#include "engine/scene/roster.h"
#include "reflection/type.h"

namespace QuarnCore::Engine {

QUARN_DESCRIBE(Playback) {
  d.Class("QuarnCore.Engine.Playback", Base<Object>);
}

QUARN_DESCRIBE(ClipPlayer) {
  d.Class("QuarnCore.Engine.ClipPlayer", Base<Component>);
  QUARN_FIELD(Clips);
  QUARN_FIELD(TimeScale);
  QUARN_FIELD(Tint);
  QUARN_FIELD(FirstClip);
  QUARN_FIELD(FirstClipLoops);
}

void ClipPlayer::OnCreate() {
  if (!FirstClip.empty()) Play(0, FirstClip, FirstClipLoops);
}

void ClipPlayer::OnEnable() {
  Roster<ClipPlayer>::Join(this);
}

void ClipPlayer::OnDisable() {
  Roster<ClipPlayer>::Leave(this);
}

void ClipPlayer::OnDestroy() {
  OnEvent.Clear();
  for (size_t track = 0; track < tracks_.size(); ++track) Stop(static_cast<int32_t>(track));
}

Ref<Playback> ClipPlayer::Play(int32_t track, std::string_view clip, bool loop) {
  const Ref<Clip> found = FindClip(Clips, clip);
  if (!found) throw ArgumentError("No such clip : " + std::string(clip));
  auto playback = New<Playback>(found, track, loop);
  Put(track, playback);
  return playback;
}

Ref<Playback> ClipPlayer::Playing(int32_t track) const {
  return static_cast<size_t>(track) < tracks_.size() ? tracks_[static_cast<size_t>(track)] : nullptr;
}

void ClipPlayer::Put(int32_t track, Ref<Playback> playback) {
  if (track < 0 || track >= TrackCount) throw ArgumentOutOfRangeError("No such track : " + std::to_string(track));
  const auto index = static_cast<size_t>(track);
  if (index >= tracks_.size()) tracks_.resize(index + 1);
  if (const Ref<Playback> replaced = std::exchange(tracks_[index], std::move(playback))) {
    replaced->ended_ = true;
    replaced->OnComplete.Clear();
  }
}

// A handler that replaces the playback, or stops the player, ends the step.
void ClipPlayer::Advance(const Ref<Playback>& playback) {
  constexpr double kRounding = 1e-6;
  constexpr int kMostRoundsAFrame = 1000;
  Playback& play = *playback;
  const Clip& clip = *play.Played;
  const auto goesOn = [&] { return !play.ended_ && IsRunning(); };

  play.time_ += play.began_.Seconds() * TimeScale;
  for (int round = 0; round < kMostRoundsAFrame; ++round) {
    while (goesOn() && clip.Events && play.nextEvent_ < clip.Events->Count()) {
      const Ref<ClipEvent> event = (*clip.Events)[play.nextEvent_];
      if (event->Time > play.time_ + kRounding) break;
      ++play.nextEvent_;
      Guarded([&] { OnEvent(playback, event); });
    }
    if (!goesOn() || play.time_ + kRounding < clip.Seconds) return;

    const bool hasLength = clip.Seconds > 0;
    play.ended_ = !play.Loops;
    play.time_ = play.Loops && hasLength ? play.time_ - clip.Seconds : clip.Seconds;
    play.nextEvent_ = 0;
    Guarded([&] { play.OnComplete(); });
    if (!hasLength) return;
  }
}

void ClipPlayer::AdvanceAll() {
  Roster<ClipPlayer>::ForEach([](ClipPlayer& player) {
    if (!player.HasStarted() || !(FrameTime::Seconds() * player.TimeScale > 0)) return;
    for (size_t track = 0; track < player.tracks_.size(); ++track) {
      const Ref<Playback> playback = player.tracks_[track];
      if (playback && !playback->ended_) Guarded([&] { player.Advance(playback); });
    }
  });
}

}  // namespace QuarnCore::Engine
