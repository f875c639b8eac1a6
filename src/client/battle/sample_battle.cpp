/*
 * Runs a single battle straight from the program's arguments. Creation reads the resource path and
 * map and loads the templates, the start builds the scene, a local host and a pooled view on them,
 * and each frame then drives the view. Battle stays null until the start has succeeded, which is
 * why the later steps test it.
 */
#include "client/battle/sample_battle.h"

#include "client/battle/battle_mgr.h"
#include "client/battle/view/hollen_battle.h"
#include "core/text/text_utils.h"
#include "engine/platform/application.h"
#include "engine/scene/scene_object.h"
#include "files/properties.h"
#include "reflection/type.h"
#include "zone/data/loader/editor_templates.h"
#include "zone/host/runtime/battle_local.h"

namespace QuarnCore::Client::Battles {

QUARN_DESCRIBE(SampleBattle) {
  d.Class("Code.BattleView.SampleBattle", Base<Engine::Component>);
  QUARN_FIELD(SceneID);
  QUARN_FIELD(SceneRoot);
  QUARN_FIELD(UnitRoot);
  QUARN_FIELD(CameraRoot);
}

namespace {

Properties CustomArguments() {
  constexpr std::string_view kMarker = "-CustomArgs:";
  const std::vector<std::string>& arguments = Engine::Application::Settings().Arguments;
  // The marker may stand anywhere in the argument; what precedes it is ignored.
  const size_t at = arguments.size() > 1 ? arguments[1].find(kMarker) : std::string::npos;
  if (at == std::string::npos)
    throw ArgumentError("The test battle needs the argument -CustomArgs:ResPath=..;MapID=..");
  // From "-CustomArgs:ResPath=/data/game;MapID=10001" this leaves "ResPath=/data/game" and
  // "MapID=10001", which are then parted at "=".
  const auto pairs = CUtils::Split(std::string_view(arguments[1]).substr(at + kMarker.size()), ';');
  return Properties::ParseArgs(std::vector<std::string>(pairs.begin(), pairs.end()), "=");
}

}  // namespace

void SampleBattle::OnCreate() {
  const Properties arguments = CustomArguments();
  const std::string root = "file://" + arguments.Get("ResPath").value_or("");
  mapID_ = arguments.GetAsInt("MapID");
  Templates = LoadGameData(root + "/..", root);
}

void SampleBattle::OnStart() {
  constexpr int32_t kTestActor = 200;
  if (!Templates) return;
  const auto scene = Templates->LoadScene(mapID_, true, false, true);
  const auto host = New<Game3D::Host::BattleLocalPlaySingle>(Templates, scene, kActorForce, kTestActor);
  Battle = ObjectPool<HollenBattle>::Get();
  Battle->Init(UnitRoot, SceneRoot, host, "");
}

void SampleBattle::OnUpdate() {
  if (Battle) Battle->Update(frameMS_.Next(Engine::FrameTime::Seconds()));
}

void SampleBattle::OnDestroy() {
  if (const auto view = std::exchange(Battle, nullptr)) view->Dispose();
}

}  // namespace QuarnCore::Client::Battles
