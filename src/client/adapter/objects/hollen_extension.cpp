/*
 * Finds named descendants, turns objects on the ground plane, builds layer masks and edits single
 * coordinates. Add goes through Set, so one write-back serves position and scale alike.
 */
#include "client/adapter/objects/hollen_extension.h"

#include "core/text/text_arg.h"
#include "engine/log/engine_log.h"

namespace QuarnCore::Client {

Ref<Engine::SceneObject> HollenExtension::FindVorn(const Place& transform, std::string_view childName, bool ishide) {
  Ref<Engine::SceneObject> match;
  for (const Ref<Engine::SceneObject>& object : transform->Owner()->Tree(ishide)) {
    if (object->Name() != childName) continue;
    if (match) Engine::EngineLog::Warning(FormatText("{0}已经存在多个:{1}", transform->Name(), childName));
    // A later match replaces the earlier one: three matches give two warnings and the third
    // object.
    match = object;
  }
  if (!match) Engine::EngineLog::Warning(FormatText("{0} 查找 {1} 失败", transform->Name(), childName));
  return match;
}

void HollenExtension::LookAt2D(const Place& transform, Vector2 point) {
  const Vector3 way = ToVector3(point - ToVector2(transform->Position()));
  // The y of `way` is 0, so the object turns level and does not tilt up or down.
  if (way.Length() != 0) transform->SetForward(way);
}

void HollenExtension::SetLayerRecursively(const Place& transform, int32_t layer) {
  for (const Ref<Engine::SceneObject>& object : transform->Owner()->Tree()) object->SetLayer(layer);
}

int32_t HollenExtension::GetLayerMask(std::span<const int32_t> layers) {
  uint32_t mask = 0;
  // Layers 0 and 3 give 1 | 8 = 9. The shift is unsigned so that layer 31 can set the top bit.
  for (const int32_t layer : layers) mask |= 1u << (layer & 31);
  return static_cast<int32_t>(mask);
}

void HollenExtension::Set(const Place& transform, Part part, float Vector3::*axis, float value) {
  Vector3 vector = ((*transform).*part.get)();
  vector.*axis = value;
  ((*transform).*part.set)(vector);
}

void HollenExtension::Add(const Place& transform, Part part, float Vector3::*axis, float delta) {
  Set(transform, part, axis, ((*transform).*part.get)().*axis + delta);
}

}  // namespace QuarnCore::Client
