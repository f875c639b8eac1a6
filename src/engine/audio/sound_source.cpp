/*
 * Tracks how far each enabled sound source has played: enabling adds it to a roster, Play resets
 * its time, and AdvanceAll moves the playing ones on.
 */
#include "engine/audio/sound_source.h"

#include <cmath>

#include "engine/scene/roster.h"
#include "reflection/type.h"

namespace QuarnCore::Engine {

QUARN_DESCRIBE(SoundSource) {
  d.Class("QuarnCore.Engine.SoundSource", Base<Component>);
  QUARN_FIELD(Sound);
  QUARN_FIELD(Loops);
  QUARN_FIELD(Volume);
}

QUARN_DESCRIBE(SoundListener) {
  d.Class("QuarnCore.Engine.SoundListener", Base<Component>);
}

void SoundSource::OnEnable() {
  Roster<SoundSource>::Join(this);
}

void SoundSource::OnDisable() {
  Roster<SoundSource>::Leave(this);
  Stop();
}

void SoundSource::Play() {
  began_ = {};
  time_ = 0;
  playing_ = IsRunning() && Alive(Sound);
}

void SoundSource::AdvanceAll() {
  for (SoundSource* source : Roster<SoundSource>::All()) {
    // Storing the answer makes a destroyed clip stop the source for good, and guards the use of
    // Sound below.
    source->playing_ = source->IsPlaying();
    if (!source->playing_) continue;
    const double length = source->Sound->Seconds();
    source->time_ += source->began_.UnscaledSeconds();
    if (source->time_ < length) continue;
    source->playing_ = source->Loops;
    // A loop keeps the overshoot: 2.3 seconds into a 2-second clip becomes 0.3. A length of 0 must
    // not reach fmod, which would give NaN.
    source->time_ = source->Loops && length > 0 ? std::fmod(source->time_, length) : 0;
  }
}

}  // namespace QuarnCore::Engine
