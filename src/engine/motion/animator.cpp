#include "engine/motion/animator.h"

#include <zlib.h>

#include "engine/scene/roster.h"
#include "reflection/type.h"

namespace QuarnCore::Engine {

QUARN_DESCRIBE(AnimatorController) {
  d.Class("QuarnCore.Engine.AnimatorController", Base<Object>);
  QUARN_FIELD(Clips);
}

QUARN_DESCRIBE(Animator) {
  d.Class("QuarnCore.Engine.Animator", Base<Component>);
  QUARN_FIELD(Controller);
  QUARN_FIELD(Speed);
}

void Animator::OnEnable() {
  Roster<Animator>::Join(this);
  if (layers_.empty() && Controller && Controller->Clips && Controller->Clips->Count() > 0) {
    layers_.push_back({(*Controller->Clips)[0]});
  }
}

void Animator::OnDisable() {
  Roster<Animator>::Leave(this);
}

void Animator::Play(std::string_view state, int32_t layer, float normalizedTime) {
  const Ref<Clip> clip = Controller ? FindClip(Controller->Clips, state) : nullptr;
  if (!clip) throw ArgumentError("No such state : " + std::string(state));
  if (layer < 0 || layer >= LayerCount) throw ArgumentOutOfRangeError("No such layer : " + std::to_string(layer));
  const auto index = static_cast<size_t>(layer);
  if (index >= layers_.size()) layers_.resize(index + 1);
  layers_[index] = {clip, normalizedTime};
}

const Animator::Layer* Animator::Find(int32_t layer) const {
  const auto index = static_cast<size_t>(layer);
  return index < layers_.size() && layers_[index].state ? &layers_[index] : nullptr;
}

int32_t Animator::StateHash(int32_t layer) const {
  const Layer* found = Find(layer);
  return found ? HashOf(found->state->Name, layer) : 0;
}

float Animator::NormalizedTime(int32_t layer) const {
  const Layer* found = Find(layer);
  return found ? static_cast<float>(found->rounds) : 0;
}

int32_t Animator::HashOf(std::string_view state, int32_t layer) {
  const std::string path = std::to_string(layer) + "/" + std::string(state);
  return static_cast<int32_t>(crc32_z(0, reinterpret_cast<const Bytef*>(path.data()), path.size()));
}

void Animator::AdvanceAll() {
  for (Animator* animator : Roster<Animator>::All()) {
    if (!animator->HasStarted()) continue;
    for (Layer& layer : animator->layers_) {
      if (!layer.state || !(layer.state->Seconds > 0)) continue;
      layer.rounds += double{layer.began.Seconds() * animator->Speed} / layer.state->Seconds;
    }
  }
}

}  // namespace QuarnCore::Engine
