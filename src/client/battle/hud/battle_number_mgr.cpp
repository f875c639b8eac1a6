/*
 * Shows floating words over the battle, each a scene object with a panel of its own, and keeps new
 * words from covering older ones. Init loads the table that Play takes a word's pictures and
 * animation from, so it has to run first. Play lists the word in Nums and lifts it clear of the
 * others there, and OnUpdate counts the listed words down and destroys those whose time is up.
 */
#include "client/battle/hud/battle_number_mgr.h"

#include <algorithm>
#include <cmath>

#include "client/battle/hud/hud_panel.h"
#include "core/numbers/numbers.h"
#include "core/text/strict_numbers.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"
#include "engine/ui/transition.h"
#include "engine/ui/widgets/labels.h"
#include "engine/ui/world_panel.h"
#include "reflection/type.h"

namespace QuarnCore::Client::Battles {

QUARN_DESCRIBE(BattleNumberMgr) {
  d.Class("View.BattleView.BattleNumberMgr", Base<Engine::Component>);
  QUARN_FIELD(isPause);
  QUARN_FIELD(toogle);
}

namespace {

constexpr float kWordSeconds = 1.5f;

std::string WordPicture(const std::string& name) {
  // An empty name gives no picture, so an empty table cell simply leaves its part out of the word.
  return name.empty() ? "" : "<img src ='ui://battleMain_res/" + name + "'/>";
}

std::string WordText(const TableRow& row, bool isEnemy, int32_t num) {
  // Puts the side before the column's name: "Prefix_CN" is read from "enemyPrefix_CN" or
  // "selfPrefix_CN".
  const auto ofSide = [&](const char* column) {
    return row.Get(std::string(isEnemy ? "enemy" : "self") + column).ToString();
  };
  const bool showsNumber = WholeNumberIn(row.Get("Type")) == 1;
  return WordPicture(ofSide("Prefix_CN")) +
         (showsNumber ? BattleNumberMgr::MakeNumText(num, ofSide("NumPrefix")) : WordPicture(ofSide("Word_CN"))) +
         WordPicture(ofSide("Suffix_CN"));
}

// Of its text, below the manager.
Vector3 MiddleOf(const BattleNumberMgr::NumNuit& word) {
  // The label's position is in pixels and grows downwards, while the scene's Y grows upwards,
  // hence the division and the minus.
  const Vector2 moved = word.text->Position / Engine::Ui::WorldPanel::PixelsAUnit;
  return word.go->GetTransform()->LocalPosition() + Vector3(moved.X, -moved.Y, 0);
}

}  // namespace

void BattleNumberMgr::Init() {
  if (!resTable) {
    resTable = New<HashMap<BattleWordType, Ref<TableRow>>>();
    for (const Ref<TableRow>& row : AllRows("battleWord.xlsx/battleWord.lua")) {
      resTable->Put(static_cast<BattleWordType>(ParseNumber<int32_t>(row->At("ID").ToString())), row);
    }
  }
  // Emplacing ends an earlier subscription, so a second Init does not leave two. The handler holds
  // this object's address, which is why OnDestroy drops it.
  onEnterBattle_.emplace("Event.Battle.EnterBattle", [this](const Any&) { SetToogle(); });
}

void BattleNumberMgr::SetToogle() {
  toogle = GameSetting("battleShowText");
}

std::string BattleNumberMgr::MakeNumText(int32_t num, const std::string& imgPrefix) {
  const bool scaled = num >= 10000 || num <= -10000;
  // 12345 becomes 1 and is shown as "+1K"; 25000 is 2.5, which rounds to 2.
  if (scaled) num = TruncateToInt(std::nearbyint(static_cast<float>(num) / 10000));  // halves to even

  std::string text;
  // A negative number brings its own minus, and 0 gets no sign.
  for (const char sign : (num > 0 ? "+" : "") + std::to_string(num) + (scaled ? "K" : "")) {
    text += WordPicture(imgPrefix + sign);
  }
  return text;
}

void BattleNumberMgr::Play(BattleWordType type, const Vector3& position, bool isEnemy, int32_t num) {
  if (!toogle || !IsHudPackageLoaded()) return;
  const Ref<TableRow> found = resTable->Get(type);
  // Thrown before anything is created, so an unknown type leaves no word behind.
  if (!found)
    throw KeyNotFoundError("battleWord.xlsx/battleWord.lua has no row " + std::to_string(static_cast<int32_t>(type)));
  const TableRow& row = *found;

  // It is listed first, so that one whose component is faulty goes in time like any other.
  NumNuit& word = Nums.emplace_back(SceneObject::Create("Word", GetTransform()), nullptr, nullptr, kWordSeconds);
  word.go->GetTransform()->SetPosition(position);
  const auto component = AddHudPanel(*word.go, "jumpWord", 1);
  word.text = HudChild<Engine::Ui::RichLabel>(*component, "content");
  word.text->SetContent(WordText(row, isEnemy, num));
  word.anim = component->TransitionNamed(row.Get("Anim").ToString());
  if (word.anim) word.anim->Play();
  // The content has to be set by now, because the lift is measured by the label's height.
  LiftAboveOthers(word);
}

void BattleNumberMgr::LiftAboveOthers(const NumNuit& word) {
  const float height = word.text->PictureHeight() / Engine::Ui::WorldPanel::PixelsAUnit;
  const auto isHidden = [&](const NumNuit& other) {
    // Passes over the word itself, words whose setup failed before they got a label, and words
    // that have faded out.
    if (&other == &word || !other.text || other.text->Alpha <= 0) return false;
    const Vector3 apart = MiddleOf(word) - MiddleOf(other);
    // Two words collide only when they are close on both axes. The factor leaves room for
    // rounding, as a lifted word ends up exactly one height above the other.
    return std::max(std::abs(apart.X), std::abs(apart.Y)) < height * 0.99f;
  };
  Engine::Transform& place = *word.go->GetTransform();
  // A lift can carry the word into another one, so the search is repeated, but at most once for
  // each listed word, which guarantees an end.
  for (size_t count = Nums.size(); count > 0; --count) {
    const auto other = std::ranges::find_if(Nums, isHidden);
    if (other == Nums.end()) return;
    // Puts the word's middle one height above the other's: with height 0.5 and middles at 1.8 and
    // 2, it rises by 0.7 to 2.5.
    place.SetLocalPosition(place.LocalPosition() + Vector3::UnitY * (height + MiddleOf(*other).Y - MiddleOf(word).Y));
  }
}

void BattleNumberMgr::OnUpdate() {
  // Runs before the countdown, so a word whose time runs out in this update is removed in the next
  // one that is not paused.
  std::erase_if(Nums, [&](const NumNuit& word) {
    if (isPause || word.timer > 0) return false;
    Engine::Destroy(word.go);
    return true;
  });
  for (NumNuit& word : Nums) {
    // Set in each update, so Pause only has to change the flag, and words added during a pause are
    // halted too.
    if (word.anim) word.anim->Paused = isPause;
    if (!isPause) word.timer -= word.began.Seconds();
  }
}

void BattleNumberMgr::Clear() {
  for (const NumNuit& word : Nums) Engine::Destroy(word.go);
  Nums.clear();
  isPause = false;
}

}  // namespace QuarnCore::Client::Battles
