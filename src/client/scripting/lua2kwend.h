#pragma once

#include <functional>
#include <string>
#include <vector>

#include "client/config/build_params.h"
#include "client/scripting/script_call.h"
#include "client/ui/pavo_ui.h"
#include "core/collections/text_map.h"
#include "engine/scene/transform.h"

namespace QuarnCore::Engine {
class Camera;
class ClipPlayer;
namespace Ui {
class Label;
class TextBox;
}  // namespace Ui
}  // namespace QuarnCore::Engine

namespace QuarnCore::Client {

// The operations of the scripts' facade "GameFramework.Lua2Kwend" that do more than hand over to a manager; the others
// stand in its binding alone. Errors reach the calling script.
struct Lua2Kwend {
  using Place = Ref<Engine::Transform>;
  using OnPosted = std::function<void(const std::string& content)>;

  // "dev_mg3_a7 App:1.2.3 Res:15".
  static std::string GetGameVersionMessage();

  // ---- Windows and widgets ----

  // Those above the layer LOW, except those whose page name is "mainHud" or "topMoney".
  static void CloaeAllDLGUI();
  static void ChangeLang(const std::string& langCode);
  // The package's items "1f600" to "1f637" stand for those code points.
  static void SetTextEmoji(Engine::Ui::Label& text, const std::string& pkgName);
  // The name is a hexadecimal code point, or a FormatError.
  static void InputReplaceSelection(Engine::Ui::TextBox& input, std::string_view emojiName);

  // ---- Assets and data ----

  static std::string LoadStreamData(const std::string& path);
  // A copy of the first asset of a bundle file below the game editor's root.
  static Ref<Engine::SceneObject> GetGoByABName(const std::string& abName);
  static void AddSensitiveWords(const Ref<Lua::Table>& words, const Text& skipList);
  // Signed as the account service wants it. A failure is "error:" and the transport's text.
  static void RequestPost(const std::string& path, const Ref<TextMap>& paramDic, OnPosted onComplete);

  // ---- Developers' displays ----

  static void OpenFps();
  static void CloseFps();
  static void OpenLog();
  static void CloseLog();

  // ---- Transforms and animation (lua2kwend_scene.cpp). Angles are degrees; `local` is relative to the parent ----

  static void SetPosition(const Place& transform, float x, float y, float z, bool local);
  static void SetRotation(const Place& transform, float x, float y, float z, bool local);
  // One coordinate or angle; the other two stay.
  static void SetPos(const Place& transform, float Engine::Vector3::*axis, float value, bool local);
  static void Rotate(const Place& transform, float Engine::Vector3::*axis, float angle, bool local);
  // Faces the target and goes this frame's way towards it.
  static void MoveToTarget(const Place& curTrans, const Place& target, float speed);
  static float GetSqrDistance(const Place& t1, const Place& t2);
  // Also for a target at the same place.
  static bool AtForward(const Place& ori, const Place& target);
  static void SetScaleRatio(const Place& transform, float ratio);
  static void WorldToScreenPoint(const Engine::Camera& camera, const Place& transform, float& retX, float& retY);
  // `func` is called at the end of each round.
  static void SetAnimationWithCompleteCallback(Engine::ClipPlayer& player, int32_t trackIndex,
                                               std::string_view animationName, bool isLoop, std::function<void()> func);
};

}  // namespace QuarnCore::Client
