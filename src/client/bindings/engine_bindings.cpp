/*
 * Registers the engine's types with a script binder, under the quoted names. BindEngineValues
 * covers plain values, BindScene runs the three binders for objects, motion and assets, and
 * BindApplication covers what surrounds the scene. Members are handed over as pointers where their
 * signature suits scripts, and wrapped in lambdas where an overload must be picked, a default
 * filled in, a class looked up or a settings field read. The functions keep no state of their own
 * and share just the binder passed in.
 */
#include "client/bindings/script_classes.h"
#include "engine/assets/packaged_resources.h"
#include "engine/assets/texture.h"
#include "engine/audio/sound_source.h"
#include "engine/frame/frame_time.h"
#include "engine/frame_loop.h"
#include "engine/motion/animator.h"
#include "engine/motion/clip_player.h"
#include "engine/motion/particles.h"
#include "engine/motion/tween.h"
#include "engine/platform/device.h"
#include "engine/platform/preferences.h"
#include "engine/scene/scene.h"
#include "engine/scene/transform.h"
#include "engine/view/camera.h"
#include "lua/binder.h"

namespace QuarnCore::Client {
namespace {

using namespace Engine;

// Shared by Vector2 and Vector3, which offer the same operations. The binder is returned so that
// the caller can add the constructor, whose number of floats differs.
template <class Vector>
auto BindVector(Lua::Binder& binder) {
  using Given = const Vector&;
  // Lua hands a metamethod its operands in the order they are written, so `v * 2` arrives as
  // vector and number but `2 * v` as number and vector; that is why `__mul` is bound twice.
  // `__div` is bound for a vector divided by a number alone.
  return binder.Described<Vector>()
      .StaticField("Zero", &Vector::Zero)
      .StaticField("One", &Vector::One)
      .Static("Distance", [](Given a, Given b) { return Vector::Distance(a, b); })
      .Static("Dot", [](Given a, Given b) { return Vector::Dot(a, b); })
      .Static("Lerp", [](Given a, Given b, float amount) { return Vector::Lerp(a, b, amount); })
      .Property("Length", &Vector::Length)
      .Method("__add", [](Given a, Given b) { return a + b; })
      .Method("__sub", [](Given a, Given b) { return a - b; })
      .Method("__mul", [](Given a, float factor) { return a * factor; })
      .Method("__mul", [](float factor, Given a) { return a * factor; })
      .Method("__div", [](Given a, float divisor) { return a / divisor; })
      .Method("__unm", [](Given a) { return -a; })
      .Method("__tostring", &Vector::ToString);
}

// Turns a component's name from a script into its type. An unknown name throws here, with the name
// in the message, so callers get a reference and need no null check.
const Type& ComponentClass(std::string_view className) {
  if (const Type* type = SceneObject::FindClass(className)) return *type;
  throw ArgumentError("No such component: " + std::string(className));
}

// Copies a vector of references into a new ArrayList. Adding to that list or removing from it
// leaves `all` as it was, but the objects in it are shared.
template <class T>
Ref<ArrayList<Ref<T>>> ListOf(const std::vector<Ref<T>>& all) {
  return New<ArrayList<Ref<T>>>(all);
}

// clang-format off
void BindObjects(Lua::Binder& binder) {
  // The delay may be left out: `it:Destroy()` passes 0 seconds, `it:Destroy(1.5)` passes 1.5.
  binder.Class<EngineObject>("QuarnCore.Engine.EngineObject")
      .Property("Id", &EngineObject::Id)
      .Property("Name", &EngineObject::Name, &EngineObject::SetName)
      .Property("IsDestroyed", &EngineObject::IsDestroyed)
      .Method("Destroy", [](const Ref<EngineObject>& it, std::optional<float> seconds) { Destroy(it, seconds.value_or(0)); })
      .Method("DestroyNow", &DestroyNow)
      .Method("__tostring", &EngineObject::ToString);
  // `Add`, `Get` and `GetOrAdd` come twice, for a class table and for a name. A type goes through
  // Required first. With a name, `Get` and `GetOrAdd` look the type up with ComponentClass and so
  // throw on an unknown one, while `Add` leaves the name to SceneObject itself. `Roots` builds a
  // new list at each read, so a script that loops over it should read it once.
  binder.Class<SceneObject>("QuarnCore.Engine.SceneObject")
      .Static("Create", &SceneObject::Create)
      .Static("Find", &SceneObject::Find)
      .StaticProperty("Roots", [] { return ListOf(Scene::Current().Roots()); })
      .Method("Copy", &SceneObject::Copy)
      .Property("Transform", &SceneObject::GetTransform)
      .Property("IsInScene", &SceneObject::IsInScene)
      .Property("Active", &SceneObject::Active, &SceneObject::SetActive)
      .Property("IsActiveInTree", &SceneObject::IsActiveInTree)
      .Property("Layer", &SceneObject::Layer, &SceneObject::SetLayer)
      .Field("SurvivesSceneLoads", &SceneObject::SurvivesSceneLoads)
      .Method("Add", [](SceneObject& it, const Type* type) { return it.Add(Required(type)); })
      .Method("Add", [](SceneObject& it, std::string_view name) { return it.Add(name); })
      .Method("Get", [](SceneObject& it, const Type* type) { return it.Get(Required(type)); })
      .Method("Get", [](SceneObject& it, std::string_view name) { return it.Get(ComponentClass(name)); })
      .Method("GetOrAdd", [](SceneObject& it, const Type* type) { return it.GetOrAdd(Required(type)); })
      .Method("GetOrAdd", [](SceneObject& it, std::string_view name) { return it.GetOrAdd(ComponentClass(name)); })
      .Method("Send", &SceneObject::Send);
  binder.Class<Component>("QuarnCore.Engine.Component")
      .Property("Owner", &Component::Owner)
      .Property("Transform", &Component::GetTransform)
      .Property("Enabled", &Component::Enabled, &Component::SetEnabled)
      .Property("IsRunning", &Component::IsRunning);
  // Parent and Scale are bound with a getter alone: a script changes the parent with SetParent,
  // which must also be told what to keep, and the size with LocalScale.
  binder.Class<Transform>("QuarnCore.Engine.Transform")
      .Property("Parent", &Transform::Parent)
      .Method("SetParent", [](Transform& it, const Ref<Transform>& parent, bool keepLocal) {
        // Scripts give a plain bool in place of the enum: true picks Keep::Local, false
        // Keep::World.
        it.SetParent(parent, keepLocal ? Transform::Keep::Local : Transform::Keep::World);
      })
      .Property("ChildCount", &Transform::ChildCount)
      .Method("Child", &Transform::Child)
      .Method("Find", &Transform::Find)
      .Property("LocalPosition", &Transform::LocalPosition, &Transform::SetLocalPosition)
      .Property("LocalRotation", &Transform::LocalRotation, &Transform::SetLocalRotation)
      .Property("LocalAngles", &Transform::LocalAngles, &Transform::SetLocalAngles)
      .Property("LocalScale", &Transform::LocalScale, &Transform::SetLocalScale)
      .Property("Position", &Transform::Position, &Transform::SetPosition)
      .Property("Rotation", &Transform::Rotation, &Transform::SetRotation)
      .Property("Angles", &Transform::Angles, &Transform::SetAngles)
      .Property("Scale", &Transform::Scale)
      .Property("Forward", &Transform::Forward, &Transform::SetForward)
      .Method("LookAt", [](Transform& it, const Vector3& point) { it.LookAt(point); })
      .Method("PointToWorld", &Transform::PointToWorld)
      .Method("PointToLocal", &Transform::PointToLocal);
  binder.Class<Camera>("QuarnCore.Engine.Camera")
      .AddDescribed(TypeOf<Camera>())
      .StaticProperty("Main", &Camera::Main)
      .Method("WorldToScreen", [](Camera& it, const Vector3& point) { return it.WorldToScreen(point); })
      .Method("ScreenToWorld", [](Camera& it, const Vector3& point) { return it.ScreenToWorld(point); });
}

void BindMotion(Lua::Binder& binder) {
  using Place = const Ref<Transform>&;
  binder.Described<Clip>();
  binder.Described<ClipEvent>();
  binder.Class<Playback>("QuarnCore.Engine.Playback")
      .ReadOnly("Played", &Playback::Played)
      .Property("Time", &Playback::Time)
      .Property("HasEnded", &Playback::HasEnded)
      .Event("OnComplete", &Playback::OnComplete);
  binder.Described<ClipPlayer>()
      .Method("Play", &ClipPlayer::Play)
      .Method("Playing", &ClipPlayer::Playing)
      .Method("Stop", &ClipPlayer::Stop)
      .Event("OnEvent", &ClipPlayer::OnEvent);
  // Without a layer the state plays on layer 0: `it:Play("run")` passes 0, `it:Play("run", 1)`
  // passes 1.
  binder.Described<Animator>()
      .Method("Play", [](Animator& it, std::string_view state, std::optional<int32_t> layer) { it.Play(state, layer.value_or(0)); })
      .Method("NormalizedTime", &Animator::NormalizedTime);
  binder.Described<Particles>()
      .Method("Play", &Particles::Play)
      .Method("Stop", &Particles::Stop)
      .Property("IsPlaying", &Particles::IsPlaying);
  binder.Described<SoundSource>()
      .Method("Play", &SoundSource::Play)
      .Method("Stop", &SoundSource::Stop)
      .Property("IsPlaying", &SoundSource::IsPlaying);
  // The four starters take seconds as a plain number and wrap it with Pace::Over, since Pace
  // itself is not bound here. Their result is passed on, so that a script can go on with Then or
  // Kill.
  binder.Class<Tween>("QuarnCore.Engine.Tween")
      .Static("Move", [](Place it, const Vector3& end, float seconds) { return Tween::Move(it, end, Pace::Over(seconds)); })
      .Static("MoveLocal", [](Place it, const Vector3& end, float seconds) { return Tween::MoveLocal(it, end, Pace::Over(seconds)); })
      .Static("TurnLocal", [](Place it, const Vector3& end, float seconds) { return Tween::TurnLocal(it, end, Pace::Over(seconds)); })
      .Static("Scale", [](Place it, const Vector3& end, float seconds) { return Tween::Scale(it, end, Pace::Over(seconds)); })
      .Static("KillAllOf", &Tween::KillAllOf)
      .Method("Then", &Tween::Then)
      .Method("Kill", &Tween::Kill)
      .Property("IsDone", &Tween::IsDone);
}

void BindAssets(Lua::Binder& binder) {
  binder.Class<FileAsset>("QuarnCore.Engine.FileAsset").Property("Bytes", &FileAsset::Bytes);
  binder.Class<TextFile>("QuarnCore.Engine.TextFile").Property("Content", &TextFile::Content);
  // Bound without members of its own, so that scripts can hold a font and pass it on.
  binder.Class<Font>("QuarnCore.Engine.Font");
  binder.Class<SoundClip>("QuarnCore.Engine.SoundClip").Property("Seconds", &SoundClip::Seconds);
  binder.Class<Texture>("QuarnCore.Engine.Texture")
      .Property("Width", &Texture::Width)
      .Property("Height", &Texture::Height);
  binder.Class<PackagedResources>("QuarnCore.Engine.PackagedResources")
      .Static("Load", [](std::string_view name, const Type* type) {
        // The type is optional. With one, the overload for that type is called; with a null type,
        // the one that goes by name alone.
        return type ? PackagedResources::Load(name, *type) : PackagedResources::Load(name);
      });
}
// clang-format on

}  // namespace

void BindEngineValues(Lua::Binder& binder) {
  using Geometry::RectangleF;
  BindVector<Vector2>(binder).Constructor<float, float>();
  BindVector<Vector3>(binder).Constructor<float, float, float>();
  // Multiplying quaternions is not commutative, so `__mul` keeps the operands in the order the
  // script wrote them.
  binder.Described<Quaternion>()
      .Constructor<float, float, float, float>()
      .StaticField("Identity", &Quaternion::Identity)
      .Static("FromAngles", &Rotations::FromAngles)
      .Method("ToAngles", &Rotations::ToAngles)
      .Method("__mul", [](const Quaternion& a, const Quaternion& b) { return a * b; });
  binder.Described<Color>().Constructor([](float r, float g, float b, std::optional<float> a) {
    // Alpha may be left out and is then 1, fully opaque: the numbers 1, 0, 0 give {1, 0, 0, 1}.
    return Color{r, g, b, a.value_or(1)};
  });
  binder.Struct<RectangleF>("QuarnCore.Geometry.RectangleF")
      .Constructor<float, float, float, float>()
      .Field("X", &RectangleF::X)
      .Field("Y", &RectangleF::Y)
      .Field("Width", &RectangleF::Width)
      .Field("Height", &RectangleF::Height);
}

void BindScene(Lua::Binder& binder) {
  BindObjects(binder);
  BindMotion(binder);
  BindAssets(binder);
}

// clang-format off
void BindApplication(Lua::Binder& binder) {
  using Key = const std::string&;
  binder.Class<FrameTime>("QuarnCore.Engine.FrameTime")
      .StaticProperty("Seconds", &FrameTime::Seconds)
      .StaticProperty("UnscaledSeconds", &FrameTime::UnscaledSeconds)
      .StaticProperty("GameSeconds", &FrameTime::GameSeconds)
      .StaticProperty("RealSeconds", &FrameTime::RealSeconds)
      .StaticProperty("Frame", &FrameTime::Frame)
      .StaticProperty("Scale", &FrameTime::Scale, &FrameTime::SetScale);
  // A missing fallback becomes 0 for GetInt and the empty text for GetText, so a script that must
  // tell an unset key from a stored 0 asks Has first.
  binder.Class<Preferences>("QuarnCore.Engine.Preferences")
      .Static("Has", &Preferences::Has)
      .Static("GetInt", [](Key key, std::optional<int32_t> otherwise) { return Preferences::GetInt(key, otherwise.value_or(0)); })
      .Static("GetText", [](Key key, const Text& otherwise) { return Preferences::GetText(key, otherwise.value_or("")); })
      .Static("SetInt", &Preferences::SetInt)
      .Static("SetText", &Preferences::SetText)
      .Static("Remove", &Preferences::Remove)
      .Static("Clear", &Preferences::Clear);
  // SafeArea is a field of the settings and not a function, so a lambda fetches it anew at each
  // read. Language below is bound the same way.
  binder.Class<Screen>("QuarnCore.Engine.Screen")
      .StaticProperty("Width", &Screen::Width)
      .StaticProperty("Height", &Screen::Height)
      .StaticProperty("SafeArea", [] { return Screen::Settings().SafeArea; });
  binder.Class<Device>("QuarnCore.Engine.Device")
      .StaticProperty("UniqueId", &Device::UniqueId)
      .StaticProperty("Model", &Device::Model)
      .StaticProperty("OperatingSystem", &Device::OperatingSystem)
      .StaticProperty("Language", [] { return Device::Settings().Language; });
  // The settings are read when a script asks, not when the class is bound, so a later change
  // shows. Arguments builds a new list at each read. TargetFrameRate goes to the current frame
  // loop both for reading and for writing, and Quit without a code exits with 0.
  binder.Class<Application>("QuarnCore.Engine.Application")
      .StaticProperty("Version", [] { return Application::Settings().Version; })
      .StaticProperty("DataFolder", [] { return Application::Settings().DataFolder; })
      .StaticProperty("StreamingFolder", [] { return Application::Settings().StreamingFolder; })
      .StaticProperty("PersistentFolder", [] { return Application::Settings().PersistentFolder; })
      .StaticProperty("Arguments", [] { return New<ArrayList<std::string>>(Application::Settings().Arguments); })
      .StaticProperty("TargetFrameRate", [] { return FrameLoop::Current().TargetFrameRate; }, [](int32_t rate) { FrameLoop::Current().TargetFrameRate = rate; })
      .Static("OpenUrl", &Application::OpenUrl)
      .Static("Quit", [](std::optional<int32_t> exitCode) { Application::Quit(exitCode.value_or(0)); });
}
// clang-format on

}  // namespace QuarnCore::Client
