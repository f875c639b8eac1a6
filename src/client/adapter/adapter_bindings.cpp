/*
 * Registers the engine helper, the two logs and the object tools as classes that Lua scripts can
 * call. `BindAdapter` is the way in and runs the three binders in turn. Functions that fit are
 * bound by their address; lambdas and templates stand between where a script may leave out an
 * argument, pass a varying number of them, or hand over a function that must not be null. The
 * names in quotes are what scripts look up, so changing one breaks the scripts that use it.
 */
#include "client/adapter/hollen_helper.h"
#include "client/adapter/log/game_log.h"
#include "client/adapter/objects/vorn_tools.h"
#include "client/bindings/script_classes.h"
#include "client/scripting/script_call.h"
#include "engine/canvas/canvas.h"
#include "engine/log/debugger.h"
#include "engine/motion/animator.h"
#include "engine/view/camera.h"
#include "lua/binder.h"

namespace QuarnCore::Client {
namespace {

using Hollen3D::Debugger;
using Hollen3D::HollenHelper;

// A message and its arguments as scripts pass them.
template <void (*kWrite)(const TextArg&, std::span<const TextArg>)>
void WriteGameLog(const Any& msg, const Lua::Rest& args) {
  // The values are gathered in a temporary vector, which lives until the write has returned. The
  // span that is passed must not be kept beyond that.
  kWrite(msg, std::vector<TextArg>(args.begin(), args.end()));
}

// Both parameters can be given the same function name, as in `Log, Log`: each parameter's type
// picks the overload that fits it.
template <void (*kPlain)(std::string_view), void (*kFormatted)(std::string_view, std::span<const TextArg>)>
void WriteDebugLog(const Any& msg, const Lua::Rest& args) {
  // Only a message with arguments is treated as a format. One without them goes to the plain
  // overload as it is.
  args.empty() ? kPlain(msg.ToString()) : kFormatted(msg.ToString(), std::vector<TextArg>(args.begin(), args.end()));
}

// A script's routine is a function that is called once a frame for as long as it answers true.
Engine::Routine RepeatWhileTrue(std::function<bool()> step) {
  while (step()) co_await Engine::Wait::NextFrame();
}

template <class Action>
Action RequiredAction(Action action) {
  // Checked when the script makes the call, so a missing function fails there and not later, when
  // the delay is over and the caller is gone. Returning the action lets the check stand inside an
  // argument list.
  RequireArgument(action, "callback");
  return action;
}

// clang-format off
void BindDelays(Lua::ClassBinder<HollenHelper>& helper) {
  using Action = std::function<void()>;
  using ActionOn = std::function<void(const Any&)>;
  // Each delay has two forms under one name, with and without an object that is handed to the
  // function. The delays take that object before the function, `MainThreadInvoke` after it.
  // `StartCoroutine` turns the script's function into a routine, which ends without waiting a
  // frame if the first answer is false.
  helper.Static("WaitForSeconds", [](float sec, Action cb) { HollenHelper::WaitForSeconds(sec, RequiredAction(cb)); })
      .Static("WaitForSeconds", [](float sec, Any obj, ActionOn cb) { HollenHelper::WaitForSeconds(sec, obj, RequiredAction(cb)); })
      .Static("WaitForEndOfFrame", [](Action cb) { HollenHelper::WaitForEndOfFrame(RequiredAction(cb)); })
      .Static("WaitForEndOfFrame", [](Any obj, ActionOn cb) { HollenHelper::WaitForEndOfFrame(obj, RequiredAction(cb)); })
      .Static("StartCoroutine", [](std::function<bool()> step) { return HollenHelper::StartCoroutine(RepeatWhileTrue(RequiredAction(step))); })
      .Static("StopCoroutine", &HollenHelper::StopCoroutine)
      .Static("MainThreadInvoke", [](Action act) { HollenHelper::MainThreadInvoke(RequiredAction(act)); })
      .Static("MainThreadInvoke", [](ActionOn act, Any state) { HollenHelper::MainThreadInvoke(RequiredAction(act), state); });
}

void BindHollenHelper(Lua::Binder& binder) {
  using Helper = HollenHelper;
  using Vorn = const Ref<Engine::SceneObject>&;
  using Place = const Ref<Engine::Transform>&;
  // What `StartCoroutine` returns to a script, which can ask it whether the routine has ended.
  binder.Struct<Engine::Routine>("QuarnCore.Engine.Routine").Property("IsDone", &Engine::Routine::IsDone);
  auto helper = binder.Class<Helper>("QuarnCore.Hollen3D.HollenHelper");
  BindDelays(helper);
  // `DisableParent` is given a getter only, so scripts cannot set it here. The lambdas further
  // down fill in what a script may omit, such as a delay of 0 for `Destroy`, or choose between
  // overloads, as for `SetLocalPositionZ` on a transform or an object. Global components are added
  // to the object that owns the helper's own component.
  helper.StaticProperty("DisableParent", &Helper::DisableParent)
      .Static("GenIntID", &Helper::GenIntID)
      .Static("GenUIntID", &Helper::GenUIntID)
      .Static("AddGlobalComponent", [](const Type* type) { return Helper::HelperComponent()->Owner()->Add(Required(type)); })
      .Static("GetOrAddGlobalComponent", [](const Type* type) { return Helper::HelperComponent()->Owner()->GetOrAdd(Required(type)); })
      .Static("IsObjectExists", &Helper::IsObjectExists)
      .Static("Destroy", [](const Ref<Engine::EngineObject>& o, std::optional<float> t) { Helper::Destroy(o, t.value_or(0)); })
      .Static("DestroyImmediate", &Helper::DestroyImmediate)
      .Static("GetOrAddComponent", [](Vorn go, const Type* type) { return go->GetOrAdd(Required(type)); })
      .Static("GetOrAddComponent", [](Engine::Component& it, const Type* type) { return it.Owner()->GetOrAdd(Required(type)); })
      .Static("FindRecursive", [](Place it, std::string_view name, std::optional<Hollen3D::NameComparison> comparison) {
        // Without a third argument the name has to match by the `Exact` comparison.
        return Helper::FindRecursive(it, name, comparison.value_or(Hollen3D::NameComparison::Exact));
      })
      .Static("GetChildAtOrDefault", &Helper::GetChildAtOrDefault)
      .Static("GetChildren", &Helper::GetChildren)
      .Static("GetPath", &Helper::GetPath)
      .Static("GetStringPath", &Helper::GetStringPath)
      .Static("SetLocalPositionZ", [](Place it, float z) { Helper::SetLocalPositionZ(it, z); })
      .Static("SetLocalPositionZ", [](Vorn it, float z) { Helper::SetLocalPositionZ(it, z); })
      .Static("GetParentLocalPositionZ", &Helper::GetParentLocalPositionZ)
      .Static("SetLayer", &Helper::SetLayer)
      .Static("SetSortingOrder", &Helper::SetSortingOrder)
      .Static("GetAllRenderCameras", &Helper::GetAllRenderCameras)
      .Static("GetFirstRenderCamera", &Helper::GetFirstRenderCamera)
      .Static("GetWorldRect", &Helper::GetWorldRect)
      .Static("RectOverlaps", &Helper::RectOverlaps)
      .Static("LogicRad2Quaternion", &Helper::LogicRad2Quaternion)
      .Static("Quaternion2LogicRad", &Helper::Quaternion2LogicRad)
      .Static("GetAnimationTime", &Helper::GetAnimationTime)
      .Static("SetAnimatorFloat", &Helper::SetAnimatorFloat)
      .Static("GetCurrentPlayLayerAnimatorTime", &Helper::GetCurrentPlayLayerAnimatorTime)
      .Static("GetCurrentPlayLayerAnimatorNameHash", &Helper::GetCurrentPlayLayerAnimatorNameHash);
}

void BindLogs(Lua::Binder& binder) {
  using Level = Debugger::LogType;
  // `LogLevel` and `IsDebugBuild` need lambdas because they are read with `load` and are not plain
  // fields. The three writing functions share `WriteDebugLog`, so a script may pass a message
  // alone or with arguments. `LogException` takes an exception or a text, which is wrapped in a
  // new one.
  binder.Class<Debugger>("QuarnCore.Hollen3D.Debugger")
      .StaticProperty("LogLevel", [] { return Debugger::LogLevel.load(); }, [](Level level) { Debugger::LogLevel = level; })
      .StaticProperty("IsDebugBuild", [] { return Debugger::IsDebugBuild.load(); }, [](bool on) { Debugger::IsDebugBuild = on; })
      .StaticProperty("UseDebug", &Debugger::UseDebug, &Debugger::SetUseDebug)
      .Static("Log", &WriteDebugLog<&Debugger::Log, &Debugger::Log>)
      .Static("LogWarning", &WriteDebugLog<&Debugger::LogWarning, &Debugger::LogWarning>)
      .Static("LogError", &WriteDebugLog<&Debugger::LogError, &Debugger::LogError>)
      .Static("LogException", [](std::string message) { Debugger::LogException(Exception(std::move(message))); })
      .Static("LogException", [](const Exception& error) { Debugger::LogException(error); })
      .Static("FormatString", &Debugger::FormatString);
  // Bound as a class of integer constants, unlike `ELogLevel` below, which is registered as an
  // enum. `LOG_WARING` is spelled as in C++, and scripts have to write it the same way.
  binder.Class<Level>("QuarnCore.Hollen3D.Debugger+LogType")
      .Constant("ALL", static_cast<int32_t>(Level::ALL))
      .Constant("LOG", static_cast<int32_t>(Level::LOG))
      .Constant("LOG_WARING", static_cast<int32_t>(Level::LOG_WARING))
      .Constant("LOG_ERROR", static_cast<int32_t>(Level::LOG_ERROR))
      .Constant("NONE", static_cast<int32_t>(Level::NONE));
  binder.Enum<ELogLevel>();
  // `Log`, `Warning` and `Error` go through `WriteGameLog`, which turns the script's loose
  // arguments into the span they take. The rest are bound directly.
  binder.Class<GameLog>("GameLog")
      .StaticField("debugLevel", &GameLog::debugLevel)
      .Static("Init", &GameLog::Init)
      .Static("GetLogLevel", &GameLog::GetLogLevel)
      .Static("EnableLog", &GameLog::EnableLog)
      .Static("DisableLog", &GameLog::DisableLog)
      .Static("Log", &WriteGameLog<&GameLog::Log>)
      .Static("Warning", &WriteGameLog<&GameLog::Warning>)
      .Static("Error", &WriteGameLog<&GameLog::Error>)
      .Static("WriteLogToFile", &GameLog::WriteLogToFile);
}
// clang-format on

void BindVornTools(Lua::Binder& binder) {
  // Bound by address without wrappers, so scripts pass just the parameters that the C++ functions
  // declare. An overload added to one of them would make its address ambiguous here, and a default
  // argument would not reach the scripts; either would call for a lambda, as in
  // `BindHollenHelper`.
  binder.Class<VornTools>("VornTools")
      .Static("GetPosition", &VornTools::GetPosition)
      .Static("SetPosition", &VornTools::SetPosition)
      .Static("GetLocalPosition", &VornTools::GetLocalPosition)
      .Static("SetLocalPosition", &VornTools::SetLocalPosition)
      .Static("GetEulerAngles", &VornTools::GetEulerAngles)
      .Static("SetEulerAngles", &VornTools::SetEulerAngles)
      .Static("GetLocalEulerAngles", &VornTools::GetLocalEulerAngles)
      .Static("SetLocalEulerAngles", &VornTools::SetLocalEulerAngles)
      .Static("GetForward", &VornTools::GetForward)
      .Static("SetForward", &VornTools::SetForward)
      .Static("GetLocalScale", &VornTools::GetLocalScale)
      .Static("SetLocalScale", &VornTools::SetLocalScale)
      .Static("GetRotation", &VornTools::GetRotation)
      .Static("SetRotation", &VornTools::SetRotation)
      .Static("GetLocalRotation", &VornTools::GetLocalRotation)
      .Static("SetLocalRotation", &VornTools::SetLocalRotation)
      .Static("SetParent", &VornTools::SetParent)
      .Static("TransformTranslateWorld", &VornTools::TransformTranslateWorld)
      .Static("TransformTranslateSelf", &VornTools::TransformTranslateSelf);
}

}  // namespace

// Each binder registers classes of its own and shares nothing with the others but the binder
// object. A new adapter class needs its call here to be visible to scripts.
void BindAdapter(Lua::Binder& binder) {
  BindHollenHelper(binder);
  BindLogs(binder);
  BindVornTools(binder);
}

}  // namespace QuarnCore::Client
