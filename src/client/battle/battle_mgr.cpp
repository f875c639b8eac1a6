/*
 * Takes the client from one battle to the next. The handlers set up in Subscribe read their
 * payloads and hand the change to InTurn or Leave, which run one job at a time. A new battle goes
 * through Enter, which ends the old one, loads the scene, lets a BattleZone fill it and start the
 * simulation, and gives that simulation to a pooled HollenBattle view. OnUpdate then steps the
 * view whenever the zone permits. CurZone and CurBattle belong together: many methods test one and
 * use the other.
 */
#include "client/battle/battle_mgr.h"

#include "client/battle/guaji_scene.h"
#include "client/battle/hud/battle_number_mgr.h"
#include "client/battle/view/hollen_battle.h"
#include "client/battle/view/hollen_battle_unit.h"
#include "client/battle/view/placement.h"
#include "client/config/data_path_helper.h"
#include "client/scripting/script_values.h"
#include "client/scripting/util.h"
#include "client/ui/pavo_ui_manager.h"
#include "core/text/strict_numbers.h"
#include "engine/frame/frame_time.h"
#include "engine/log/engine_log.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"
#include "engine/view/camera.h"
#include "reflection/access/reflection_util.h"
#include "zone/data/factory/zone_data_factory.h"
#include "zone/data/loader/editor_templates.h"
#include "zone/host/runtime/battle_local.h"
#include "zone/host/runtime/zone_host_factory.h"
#include "zone/host/runtime/zone_host_types.h"
#include "zone/mirror/slave_factory.h"

namespace QuarnCore::Client::Battles {

QUARN_DESCRIBE(BattleMgr) {
  d.Class("BattleMgr", Base<Engine::Component>);
  QUARN_FIELD(SceneRoot);
  QUARN_FIELD(UnitRoot);
  QUARN_FIELD(UnitRoot_Auto);
  QUARN_FIELD(CameraRoot);
  QUARN_FIELD(BattleCamera);
  QUARN_FIELD(Num);
}

namespace {

// For what the tables and the scripts leave unsaid.
constexpr int32_t kDefaultStageScene = 666666;
constexpr int32_t kDefaultIdleScene = 90002;
constexpr int32_t kDefaultIdleStage = 10101;

// The table holds thousandths, so a Value of 5 gives 0.005. A missing row throws instead of
// falling back to the header's default.
float ConfiguredSpeed(const std::string& name) {
  const std::string table = "gameConfig.xlsx/gameConfig.lua";
  const Ref<TableRow> row = FindRow(table, "Name", name, name);
  if (!row) throw KeyNotFoundError(table + " has no row " + name);
  return ParseNumber<float>(row->At("Value").ToString()) / 1000;
}

// Of the table that names the scene; `type` 0 is the idle battle.
Ref<TableRow> RowOfStage(int32_t type, int32_t stage) {
  // The two tables name their key columns differently, StageId and Id. The result is null when the
  // stage has no row, and InitScene relies on that to choose its defaults.
  return type == 0 ? FindRow(GuaJiZone::kTable, "StageId", stage, "idlereward")
                   : FindRow("Stage.xlsx/stage.lua", "Id", stage, "Stage");
}

// What the template of the manager has to give it.
template <class T>
const Ref<T>& Given(const Ref<T>& part, const char* name) {
  // Enter asks for its parts only after End, so a part missing there leaves no battle instead of
  // the previous one.
  if (!part) throw InvalidOperationError(std::string("The template of BattleMgr gives no ") + name);
  return part;
}

}  // namespace

Ref<Editor::EditorTemplates> LoadGameData(const std::string& editorRoot, const std::string& dataRoot) {
  Reflection::ReflectionUtil::RegistAssembly(Game3D::Host::ZoneHostTypes());
  Game3D::Slave::ZoneSlaveFactory::SetGameEditorRoot(editorRoot);
  Game3D::Host::ZoneHostFactory::SetGameEditorRoot(editorRoot);
  const auto templates = Zone::TemplateManager::DataFactory().CreateEditorTemplates(dataRoot, false);
  templates->LoadAllTemplates();
  return templates;
}

// ---- Its life ----

Ref<BattleMgr> BattleMgr::Instance() {
  // The slot can still hold a manager that has been destroyed, hence the question whether it is
  // alive.
  const Ref<BattleMgr>& manager = Engine::PerEngine<Ref<BattleMgr>>();
  return Alive(manager) ? manager : nullptr;
}

void BattleMgr::OnCreate() {
  Owner()->SurvivesSceneLoads = true;
  if (const Ref<BattleMgr> earlier = Instance()) {
    // If the earlier manager is in the middle of a step, its battle falls silent now and ends
    // after that step.
    earlier->ExitBattle();
    Engine::Destroy(earlier->Owner());  // it listens until this one does
  }
  // The slot is overwritten last, because Instance() above must still find the earlier manager.
  Engine::PerEngine<Ref<BattleMgr>>() = Engine::RefTo(this);
}

void BattleMgr::Init() {
  EnableBattleCamera(false);
  const DataPathHelper& paths = DataPathHelper::Current();
  // Templates has to be there before Subscribe, since an event may lead straight to Enter, which
  // loads its scene from it. InitGuaJi comes last: it can throw for a missing speed row, and by
  // then the subscriptions are made.
  Templates = LoadGameData(paths.GAME_EDITOR_ROOT.value_or(""), paths.GAME_EDITOR_DATA_ROOT.value_or(""));
  Subscribe();
  InitGuaJi();
}

void BattleMgr::OnUpdate() {
  if (!CurBattle) return;
  InTurn([this] {
    // MayStep is more than a question: in a pause it also stops objects that have appeared since
    // the last step, so it is called once for each step.
    CurZone->MayStep() ? CurBattle->Update(frameMS_.Next(Engine::FrameTime::Seconds())) : CurBattle->StandStill();
  });
}

void BattleMgr::OnDestroy() {
  subscriptions_.clear();
  // Jobs asked for earlier are dropped before Leave adds its own. In the other order the disposal
  // itself would be cleared when it has to wait, and with no clearing a waiting Enter could still
  // begin a battle.
  waiting_.clear();
  Leave([this] {
    if (const auto view = std::exchange(CurBattle, nullptr)) view->Dispose();
    CurZone = nullptr;
  });
}

// Runs the work at once, or queues it when called from inside other work. For example, if a script
// answers a step with ExitBattle and then EnterBattle, both wait until the step returns and then
// run in that order.
void BattleMgr::InTurn(std::function<void()> work) {
  if (busy_) return waiting_.push_back(std::move(work));
  busy_ = true;
  const Ref<BattleMgr> self = Engine::RefTo(this);  // a script may destroy it meanwhile
  std::exception_ptr error;
  try {
    work();
  } catch (...) {
    error = std::current_exception();
  }
  // busy_ is still true here, so what these jobs ask for joins the end of the same queue and is
  // also done before the return.
  while (!waiting_.empty()) {
    // The job is moved out and popped before it runs, because it may itself append to the queue
    // or, through OnDestroy, clear it.
    const std::function<void()> next = std::move(waiting_.front());
    waiting_.pop_front();
    Engine::Guarded(next);
  }
  busy_ = false;
  // The error of the first job is kept until the queue is empty and busy_ is reset. Thrown
  // earlier, it would leave busy_ set, and all later work would wait without end.
  if (error) std::rethrow_exception(error);
}

void BattleMgr::Leave(std::function<void()> work) {
  // Only work that has to wait needs this; otherwise the battle ends within the next call.
  if (busy_ && CurBattle) CurBattle->FallSilent();
  InTurn(std::move(work));
}

// ---- The scripts' events. A payload is read at once: its sender may fill it anew. ----

void BattleMgr::Subscribe() {
  const auto on = [this](const char* name, std::function<void(const Any& payload)> handler) {
    subscriptions_.emplace_back(name, std::move(handler));
  };
  on("Event.Battle.EnterBattle", [this](const Any& payload) { OnEnterBattle(payload); });
  on("Event.Battle.ExitBattle", [this](const Any&) { Leave([this] { ReturnToIdle(); }); });
  on("Event.Battle.StartBattle", [this](const Any&) { Leave([this] { EnterAnew(); }); });
  on("Event.Battle.SetPauseBattle", [this](const Any& payload) { OnSetPause(payload); });
  on("Event.View.MainInterfaceView", [this](const Any& payload) {
    Leave([this, enter = FieldOf(payload, "IsEnter").As<bool>()] { enter ? ReturnToIdle() : End(); });
  });
  on("Event.Battle.GuaJiState", [this](const Any& payload) { OnGuaJiState(payload.ToString()); });
}

// A field that is absent keeps its present value, so an event without payload enters the current
// stage and type again.
void BattleMgr::OnEnterBattle(const Any& payload) {
  if (const Any id = payload ? FieldOf(payload, "id") : Any()) {
    // The stage and type are queued too, not set directly: a ReturnToIdle or EnterAnew still
    // waiting would overwrite them before this Enter had its turn.
    InTurn([this, stage = IntegerOf(id)] { BattleStageId = stage; });
  }
  if (const Any fightType = payload ? FieldOf(payload, "fightType") : Any()) {
    InTurn([this, type = IntegerOf(fightType)] { BattleType = static_cast<uint8_t>(type); });
  }
  Leave([this] { Enter(); });
}

void BattleMgr::OnSetPause(const Any& payload) {
  const Any isPause = FieldOf(payload, "isPause");
  if (!isPause) return;
  InTurn([this, pause = isPause.As<bool>()] {
    // Asked inside the job, since the battle may have ended while the job waited.
    if (!CurBattle) return;
    CurZone->PauseUnit(pause);
    CurBattle->PauseZoneEffect(pause);
    if (Alive(Num)) Num->Pause(pause);
  });
}

// ---- The idle scene ----

void BattleMgr::InitGuaJi() {
  _guaJiScene = Alive(SceneRoot) ? SceneRoot->FirstInTree<GuaJiScene>(false) : nullptr;
  if (!_guaJiScene) return;
  // A Value of 5 gives the header's 0.005. The speed is handed over before InitScene is called.
  HeroSpeed = ConfiguredSpeed("IdleHeroWalkSpeed");
  NPCSpeed = ConfiguredSpeed("IdleNpcWalkSpeed");
  _guaJiScene->Speed = HeroSpeed;
  _guaJiScene->InitScene();
}

void BattleMgr::OnGuaJiState(const std::string& text) {
  // A scene that is gone, or was not found at the start, is looked for again here. The search may
  // fail, so the pointer is tested once more.
  if (!Alive(_guaJiScene)) InitGuaJi();
  if (!_guaJiScene) return;
  // "battle" is tested first, so a text with both words pauses the scene.
  if (text.find("battle") != text.npos) {
    _guaJiScene->Pause();
  } else if (text.find("run") != text.npos) {
    _guaJiScene->Resume();
  }
}

// ---- From one battle to the next ----

void BattleMgr::ExitBattle() {
  Leave([this] { End(); });
}

void BattleMgr::ReturnToIdle() {
  // Falls back to kDefaultIdleStage when the script's answer holds no whole number.
  BattleStageId = WholeNumberIn(Util::CallMethod("battleCtrl", "GetStageIdByMod", {1})).value_or(kDefaultIdleStage);
  BattleType = 0;
  Enter();
}

void BattleMgr::EnterAnew() {
  if (!CurBattle) throw InvalidOperationError("No battle has been entered that could start");
  // Both are read before Enter, whose End lets go of the zone and the view.
  BattleStageId = CurZone->StageId;  // a payload that was refused may have changed these two
  BattleType = CurBattle->BattleType;
  Enter();
}

void BattleMgr::Enter() {
  End();  // also when this one can't start
  InitScene();
  const bool idle = BattleType == 0;
  const Ref<SceneObject> units = idle ? Given(UnitRoot_Auto, "UnitRoot_Auto") : Given(UnitRoot, "UnitRoot");
  const Ref<SceneObject> scenery = Given(SceneRoot, "SceneRoot");
  if (!idle) InitCamera();
  const Ref<BattleZone> zone =
      idle ? New<GuaJiZone>(BattleStageId, CurSceneData) : New<BattleZone>(BattleStageId, CurSceneData);
  // StartBattle works on the zone alone. CurZone and CurBattle are set only after it has
  // succeeded, so an error up to here leaves both empty.
  zone->StartBattle(Templates);

  CurZone = zone;
  CurBattle = ObjectPool<HollenBattle>::Get();
  CurBattle->InitBattleType(BattleType);
  CurBattle->Init(units, scenery, zone->CurBattle, _curFileName);
  // Starts the frame clock afresh, so nothing is carried over from the battle before.
  frameMS_ = {};
  HideUI(true, idle);
  EnableBattleCamera(true);
}

void BattleMgr::InitScene() {
  const Ref<TableRow> row = RowOfStage(BattleType, BattleStageId);
  BattleSceneId = BattleType == 0 ? kDefaultIdleScene : kDefaultStageScene;
  if (row) {
    // The default scene serves only a stage without a row. A row whose TemplateId is no whole
    // number gives scene 0, not the default.
    BattleSceneId = WholeNumberIn(row->Get("TemplateId")).value_or(0);
    _curFileName = row->Get("StageBackground").ToString();
  }
  CurSceneData = Templates->LoadScene(BattleSceneId, true, false, true);
  if (!CurSceneData) {
    const std::string reason = row ? "" : ", and the stages' table has no row " + std::to_string(BattleStageId);
    throw InvalidOperationError(FormatText("There is no scene {0}{1}", BattleSceneId, reason));
  }
}

// The camera stays; the stage is moved before it.
void BattleMgr::InitCamera() {
  constexpr float kStageDrop = 3.5f;
  const auto& ground = *CurSceneData->ZoneData();
  // Centres the ground horizontally and lowers it by kStageDrop. A ground 20 wide and 10 high puts
  // the root at x = -10 and y = 5 - 3.5 = 1.5.
  UnitRoot->GetTransform()->SetLocalPosition({static_cast<float>(ground.TotalWidth()) * -0.5f,
                                              static_cast<float>(ground.TotalHeight()) * 0.5f - kStageDrop, 0});
}

// Works without a battle as well, since Enter calls it first every time. The idle scene is cleared
// and built anew on each call.
void BattleMgr::End() {
  EnableBattleCamera(false);
  HideUI(false, false);
  if (Alive(Num)) Num->Clear();
  // CurBattle is emptied before the view is disposed, so whatever asks during Dispose finds no
  // battle.
  if (const auto view = std::exchange(CurBattle, nullptr)) view->Dispose();
  CurZone = nullptr;
  if (!Alive(_guaJiScene)) return;
  _guaJiScene->Clear();
  _guaJiScene->InitScene();
}

bool BattleMgr::IsIdle() const {
  // Goes by the zone's kind, as BattleType may already be that of the next battle while the old
  // one still runs.
  return As<GuaJiZone>(CurZone) != nullptr;
}

void BattleMgr::EnableBattleCamera(bool show) {
  if (Alive(CameraRoot)) CameraRoot->SetActive(show);
}

void BattleMgr::HideUI(bool hide, bool idle) {
  // The idle battle leaves the page as it is; End has already made it visible.
  if (hide && idle) return;
  if (const auto page = PavoUIManager::Instance().FindUI("mainInterface"); page && page->inst)
    page->inst->Visible = !hide;
}

// ---- During a battle ----

void BattleMgr::DoPauseSkill(uint32_t id, int32_t skill) {
  if (CurZone) CurZone->DoPauseSkill(id, skill);
}

void BattleMgr::PlayNum(int32_t num, const Vector3& pos) {
  // The sign is turned for display: damage of 30 is played as -30, and a healing of -25 as 25.
  if (Alive(Num) && CurZone && !IsIdle())
    Num->Play(num < 0 ? BattleWordType::Heal : BattleWordType::NormalDMG, pos, false, -num);
}

void BattleMgr::AutoDropItem(int32_t id, const Vector3& pos) {
  const Vector2 place = FromScreenMiddle(*Given(BattleCamera, "BattleCamera"), pos);
  FireMap<float>("Event.Battle.UnitDropItemEvent", {{"ID", static_cast<float>(id)}, {"X", place.X}, {"Y", place.Y}});
}

Vector3 BattleMgr::OnScreen(const Engine::Transform& transform) const {
  const Vector3 seen = Given(BattleCamera, "BattleCamera")->WorldToScreen(transform.Position());
  // The camera's y counts from the bottom and the result's from the top: on a screen 1080 high,
  // 200 becomes 880.
  return {seen.X, Engine::Screen::Size().Y - seen.Y, 0};
}

Vector3 BattleMgr::GetUnitPos(int32_t unitIndex) const {
  const auto unit = CurBattle ? CurBattle->GetUnit(unitIndex) : nullptr;
  return unit ? OnScreen(*unit->Transform()) : Vector3();
}

Vector3 BattleMgr::GetUnitHeadPos(int32_t unitIndex) const {
  const auto unit = CurBattle ? CurBattle->GetUnit(unitIndex) : nullptr;
  return unit ? OnScreen(*unit->HeadTransform()) : Vector3();
}

Ref<HashMap<int32_t, int32_t>> BattleMgr::GetAllUnits() const {
  return CurBattle ? CurBattle->GetAllUnits() : nullptr;
}

}  // namespace QuarnCore::Client::Battles
