/*
 * Moves, turns, scales and measures transforms for scripts, and starts animations with a callback.
 * The setters for one axis read the whole vector, replace one component and write it back through
 * the setters for three values, so reading and writing must use the same `local` choice. Movement,
 * distance and the check for what lies ahead work on world positions.
 */
#include "client/scripting/lua2kwend.h"
#include "engine/frame/frame_time.h"
#include "engine/motion/clip_player.h"
#include "engine/view/camera.h"

namespace QuarnCore::Client {

using Engine::Vector3;

void Lua2Kwend::SetPosition(const Place& transform, float x, float y, float z, bool local) {
  local ? transform->SetLocalPosition({x, y, z}) : transform->SetPosition({x, y, z});
}

void Lua2Kwend::SetRotation(const Place& transform, float x, float y, float z, bool local) {
  local ? transform->SetLocalAngles({x, y, z}) : transform->SetAngles({x, y, z});
}

void Lua2Kwend::SetPos(const Place& transform, float Vector3::*axis, float value, bool local) {
  Vector3 position = local ? transform->LocalPosition() : transform->Position();
  // Position (1, 2, 3) with axis Y and value 9 becomes (1, 9, 3).
  position.*axis = value;
  SetPosition(transform, position.X, position.Y, position.Z, local);
}

void Lua2Kwend::Rotate(const Place& transform, float Vector3::*axis, float angle, bool local) {
  Vector3 angles = local ? transform->LocalAngles() : transform->Angles();
  angles.*axis = angle;
  SetRotation(transform, angles.X, angles.Y, angles.Z, local);
}

void Lua2Kwend::MoveToTarget(const Place& curTrans, const Place& target, float speed) {
  const Vector3 from = curTrans->Position(), to = target->Position();
  curTrans->LookAt(to);
  // The factor of the frame's seconds makes `speed` a distance per second: 5 in a frame of 0.02 s
  // is a step of 0.1, whatever the frame rate.
  curTrans->SetPosition(from + Engine::DirectionOf(to - from) * speed * Engine::FrameTime::Seconds());
}

float Lua2Kwend::GetSqrDistance(const Place& t1, const Place& t2) {
  // Left squared, which saves the root: to test for a range of 5, a script compares with 25.
  return Vector3::DistanceSquared(t1->Position(), t2->Position());
}

bool Lua2Kwend::AtForward(const Place& ori, const Place& target) {
  const Vector3 forward = ori->Forward(), way = target->Position() - ori->Position();
  // The dot product is positive for less than 90 degrees off the forward direction; exactly
  // sideways counts as not ahead. At the same place it would be 0, so that case is answered first
  // by the tiny product of lengths.
  return forward.Length() * way.Length() < 1e-15f || Vector3::Dot(forward, way) > 0;
}

void Lua2Kwend::SetScaleRatio(const Place& transform, float ratio) {
  transform->SetLocalScale(Vector3(ratio));
}

void Lua2Kwend::WorldToScreenPoint(const Engine::Camera& camera, const Place& transform, float& retX, float& retY) {
  const Vector3 point = camera.WorldToScreen(transform->Position());
  retX = point.X;
  retY = point.Y;
}

void Lua2Kwend::SetAnimationWithCompleteCallback(Engine::ClipPlayer& player, int32_t trackIndex,
                                                 std::string_view animationName, bool isLoop,
                                                 std::function<void()> func) {
  // `Play` comes first because the subscription belongs to the playback it returns, not to the
  // player.
  player.Play(trackIndex, animationName, isLoop)->OnComplete.Subscribe(std::move(func));
}

}  // namespace QuarnCore::Client
