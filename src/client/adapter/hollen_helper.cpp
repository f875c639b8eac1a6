/*
 * Offers static shortcuts to the engine, most of which pass straight through to scene objects,
 * cameras or animators. Those for delays, routines and hand-offs share two hidden objects, kept
 * per engine with the ID counters. Their accessors check them on each use and rebuild them through
 * InitHelperVorn, so callers should ask again rather than keep the result.
 */
#include "client/adapter/hollen_helper.h"

#include <cmath>

#include "client/adapter/objects/hollen_extension.h"
#include "core/text/text_utils.h"
#include "engine/assets/asset.h"
#include "engine/canvas/canvas.h"
#include "engine/frame/per_engine.h"
#include "engine/frame_loop.h"
#include "engine/log/engine_log.h"
#include "engine/motion/animator.h"
#include "engine/pictures/renderer.h"
#include "engine/view/camera.h"

namespace QuarnCore::Hollen3D {
namespace {

using Engine::Alive;
using Engine::Rotations;

struct HelperState {
  int32_t sIntNextID = 1;
  uint32_t sUIntNextID = 1;
  Ref<Engine::SceneObject> sCacheNode;
  Ref<HollenTotalComponent> sHelper;
};

HelperState& Helper() {
  return Engine::PerEngine<HelperState>();
}

// One that waits for its destruction would lose what is put on it.
bool Lasts(const Ref<Engine::Component>& component) {
  return component && !component->IsRetired();
}

Ref<Engine::SceneObject> CreateHidden(std::string name) {
  Ref<Engine::SceneObject> object = Engine::SceneObject::Create(std::move(name));
  // Keeps the helper, with the delays and routines running on it, across a change of scene.
  object->SurvivesSceneLoads = true;
  return object;
}

template <class Id>
Id NextId(Id& counter) {
  // Hands out the value before the increment. When an unsigned counter has passed 4294967295, id
  // is 0 and the counter already 1, so the second increment returns 1 and leaves 2.
  const Id id = counter++;
  return id != 0 ? id : counter++;
}

bool ExistsToDestroy(const Ref<Engine::EngineObject>& object) {
  if (!Alive(object)) Engine::EngineLog::Error("Try to destroy a not exists object");
  return Alive(object);
}

// A component is judged by its owner. A scene object that is in no scene counts as a template;
// what is neither component nor scene object counts only if it is an asset.
bool IsAssetOrTemplate(const Ref<Engine::EngineObject>& object) {
  const auto component = As<Engine::Component>(object);
  const auto sceneObject = component ? component->Owner() : As<Engine::SceneObject>(object);
  return sceneObject ? !sceneObject->IsInScene() : As<Engine::Asset>(object) != nullptr;
}

}  // namespace

void HollenHelper::InitHelperVorn() {
  HelperState& state = Helper();
  // Each hidden object is tested by itself, so losing one doesn't replace the other and what hangs
  // on it.
  if (!Lasts(state.sHelper)) state.sHelper = CreateHidden("HollenHelperObject")->Add<HollenTotalComponent>();
  // Lasts takes a component, so the transform answers for the whole object.
  if (!state.sCacheNode || !Lasts(state.sCacheNode->GetTransform())) {
    state.sCacheNode = CreateHidden("_CacheNode_");
    state.sCacheNode->SetActive(false);
  }
}

Ref<HollenTotalComponent> HollenHelper::HelperComponent() {
  if (!Lasts(Helper().sHelper)) InitHelperVorn();
  return Helper().sHelper;
}

Ref<Engine::Transform> HollenHelper::DisableParent() {
  if (!Helper().sCacheNode || !Lasts(Helper().sCacheNode->GetTransform())) InitHelperVorn();
  return Helper().sCacheNode->GetTransform();
}

int32_t HollenHelper::GenIntID() {
  return NextId(Helper().sIntNextID);
}

uint32_t HollenHelper::GenUIntID() {
  return NextId(Helper().sUIntNextID);
}

void HollenHelper::WaitForSeconds(float sec, std::function<void()> cb) {
  // DelayInvoke is filled in by the total component's OnCreate, so it has to have run by the time
  // the helper is returned.
  HelperComponent()->DelayInvoke->Delay(sec, std::move(cb));
}

Engine::Routine HollenHelper::StartCoroutine(Engine::Routine routine) {
  return HelperComponent()->DelayInvoke->StartRoutine(std::move(routine));
}

void HollenHelper::MainThreadInvoke(std::function<void()> act) {
  if (Engine::FrameLoop::IsMainThread()) HelperComponent();
  HollenMainThreadDispatcher::Enqueue(std::move(act));
}

void HollenHelper::MainThreadInvoke(std::function<void(const Any&)> act, Any state) {
  if (Engine::FrameLoop::IsMainThread()) HelperComponent();
  HollenMainThreadDispatcher::Enqueue(std::move(act), std::move(state));
}

void HollenHelper::Destroy(const Ref<Engine::EngineObject>& o, float t) {
  if (ExistsToDestroy(o)) Engine::Destroy(o, t);
}

void HollenHelper::DestroyImmediate(const Ref<Engine::EngineObject>& o, bool allowDestroyingAssets) {
  if (!ExistsToDestroy(o)) return;
  // Tested before anything is destroyed, so a refused call leaves the object as it was.
  if (!allowDestroyingAssets && IsAssetOrTemplate(o)) {
    return Engine::EngineLog::Error("An asset is not destroyed unless that is allowed : " + o->Name());
  }
  Engine::DestroyNow(o);
}

// The starting transform itself is not compared. Below the direct children the search goes by
// branch, not by depth: with A/A1/X and B/X under the start, "X" finds A/A1/X, because A's subtree
// is finished before B's is entered.
Ref<Engine::Transform> HollenHelper::FindRecursive(const Ref<Transform>& transform, std::string_view name,
                                                   NameComparison comparison) {
  const std::vector<Ref<Transform>> children = transform->Children();
  for (const Ref<Transform>& child : children) {
    const std::string_view own = child->Name();
    if (comparison == NameComparison::Exact ? own == name : CUtils::StringEqualsIgnoreCase(own, name)) return child;
  }
  for (const Ref<Transform>& child : children) {
    if (Ref<Transform> found = FindRecursive(child, name, comparison)) return found;
  }
  return nullptr;
}

Ref<Engine::Transform> HollenHelper::GetChildAtOrDefault(const Ref<Transform>& transform, int32_t index) {
  return index < transform->ChildCount() ? transform->Child(index) : nullptr;
}

Ref<Array<Ref<Engine::Transform>>> HollenHelper::GetChildren(const Ref<Transform>& transform) {
  return New<Array<Ref<Transform>>>(transform->Children());
}

Ref<ArrayList<Ref<Engine::Transform>>> HollenHelper::GetPath(const Ref<Transform>& transform) {
  // The recursion reaches the root before anything is added, so each level appends itself behind
  // its ancestors.
  auto path = transform->Parent() ? GetPath(transform->Parent()) : New<ArrayList<Ref<Transform>>>();
  path->Add(transform);
  return path;
}

std::string HollenHelper::GetStringPath(const Ref<Transform>& transform) {
  // For a Button in a Panel under Root this gives "Root/Panel/Button", with no slash in front.
  return transform->Parent() ? GetStringPath(transform->Parent()) + "/" + transform->Name() : transform->Name();
}

void HollenHelper::SetLocalPositionZ(const Ref<Transform>& transform, float posZ) {
  Client::HollenExtension::SetLocalPositionZ(transform, posZ);
}

float HollenHelper::GetParentLocalPositionZ(const Ref<Transform>& transform) {
  float sum = 0;
  // Begins at the parent, so the object's own Z is left out. A parent at 2 under a grandparent at
  // 3 gives 5; scale and rotation are not taken into account.
  for (Ref<Transform> above = transform->Parent(); above; above = above->Parent()) sum += above->LocalPosition().Z;
  return sum;
}

void HollenHelper::SetLayer(const Ref<SceneObject>& go, int32_t layer) {
  Client::HollenExtension::SetLayerRecursively(go->GetTransform(), layer);
}

void HollenHelper::SetSortingOrder(const Ref<SceneObject>& go, int32_t sortingOrder) {
  // One value for the whole tree: differences in order between its renderers are lost.
  for (const auto& renderer : go->AllInTree<Engine::Renderer>()) renderer->SortingOrder = sortingOrder;
}

Ref<Array<Ref<Engine::Camera>>> HollenHelper::GetAllRenderCameras(const Ref<SceneObject>& go) {
  std::vector<Ref<Engine::Camera>> cameras = Engine::Camera::All();
  // Filters a local list and keeps its order, so GetFirstRenderCamera returns the earliest match
  // in Camera::All.
  std::erase_if(cameras, [&](const Ref<Engine::Camera>& camera) { return !go->IsInLayers(camera->LayerMask); });
  return New<Array<Ref<Engine::Camera>>>(cameras);
}

Ref<Engine::Camera> HollenHelper::GetFirstRenderCamera(const Ref<SceneObject>& go) {
  const auto cameras = GetAllRenderCameras(go);
  return cameras->Length() > 0 ? (*cameras)[0] : nullptr;
}

Geometry::RectangleF HollenHelper::GetWorldRect(const Ref<Engine::CanvasRect>& rectTransform) {
  return rectTransform->OnScreen();
}

bool HollenHelper::RectOverlaps(const Ref<Engine::CanvasRect>& a, const Ref<Engine::CanvasRect>& b) {
  const auto shared = Geometry::RectangleF::Intersect(GetWorldRect(a), GetWorldRect(b));
  // Rectangles that merely touch share an edge of width or height 0, and so don't overlap.
  return shared.Width > 0 && shared.Height > 0;
}

Engine::Quaternion HollenHelper::LogicRad2Quaternion(float direct) {
  // Direction 0 becomes 90 degrees about the up axis, and pi/2 becomes 180.
  return Rotations::About(Engine::Vector3::UnitY, direct * Rotations::DegreesPerRadian + 90);
}

float HollenHelper::Quaternion2LogicRad(const Engine::Quaternion& rotation) {
  // Undoes the turn of 90 degrees, but not whole rounds: -pi goes in as -90 degrees, which reads
  // back as 270 and gives pi, the same direction.
  return (Rotations::ToAngles(rotation).Y - 90) / Rotations::DegreesPerRadian;
}

float HollenHelper::GetAnimationTime(const Ref<Engine::Animator>& animator, const Text& stateName) {
  if (!Alive(animator) || !stateName || stateName->empty()) return 0;
  // The name is looked up among the controller's clips, so a state whose clip is named differently
  // yields 0.
  const Ref<Engine::Clip> clip = Engine::FindClip(animator->Controller->Clips, *stateName);
  return clip ? clip->Seconds : 0;
}

void HollenHelper::SetAnimatorFloat(const Ref<Engine::Animator>& animator, std::string name, float normailze) {
  animator->Parameters.Put(std::move(name), normailze);
}

float HollenHelper::GetCurrentPlayLayerAnimatorTime(const Ref<Engine::Animator>& animator, int32_t layer) {
  const float time = animator->NormalizedTime(layer);
  // Uses ceil, not floor, so that a finished round reads 1 and not 0: 2.25 gives 2.25 - 3 + 1 =
  // 0.25, and 2.0 gives 2 - 2 + 1 = 1.
  return time - std::ceil(time) + 1;
}

int32_t HollenHelper::GetCurrentPlayLayerAnimatorNameHash(const Ref<Engine::Animator>& animator, int32_t layer) {
  return animator->StateHash(layer);
}

}  // namespace QuarnCore::Hollen3D
