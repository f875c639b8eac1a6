/*
 * Keeps a bar over a unit in step with its HP and MP, and draws a row of buff icons. Init binds
 * the unit and builds the bar, and OnUpdate then refreshes visibility, values and rotation. When
 * HP reaches 0, UpdateBar takes the bar down but remembers the unit in fallen_, from which
 * OnUpdate calls Init again once there is HP. The icon row works separately on cur_buff and
 * curBuffMap, and cur_buff must be set before FillBuffList is called.
 */
#include "client/battle/hud/head_bar_ui.h"

#include "client/battle/hud/hud_panel.h"
#include "core/text/strict_numbers.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"
#include "engine/ui/widgets/controls.h"
#include "engine/ui/widgets/labels.h"
#include "engine/ui/widgets/list.h"
#include "engine/view/camera.h"
#include "reflection/type.h"
#include "zone/mirror/unit/layer_unit.h"

namespace QuarnCore::Client::Battles {

namespace Ui = Engine::Ui;

QUARN_DESCRIBE(HeadBarUI) {
  d.Class("View.BattleView.HeadBarUI", Base<Engine::Component>);
  QUARN_FIELD(maxIconNum);
  QUARN_FIELD(minFlickerTime);
  QUARN_FIELD(flickerGap);
}

namespace {

double PercentOf(int32_t value, int32_t total) {
  // 100.0 makes this floating-point arithmetic, so 1 of 3 gives about 33.3 and large values do not
  // overflow.
  return total == 0 ? 0 : value * 100.0 / total;
}

}  // namespace

void BuffIconData::SetLevel(int32_t layers) {
  layerNum = layers;
  if (buffCountNode) buffCountNode->SetContent(std::to_string(layers));
}

// ---- The bars ----

void HeadBarUI::Init(Ref<LayerUnit> shown) {
  // The unit arrives by value, so clearing fallen_ on the next line does not lose it when OnUpdate
  // passes fallen_ itself.
  unit = std::move(shown);
  fallen_ = nullptr;
  if (!IsHudPackageLoaded()) return;

  const Ref<Ui::Group> bar = AddHudPanel(*Owner(), "HeadBar", 0);
  const auto player = HudChild<Ui::Bar>(*bar, "playerhpbar");
  const auto enemy = HudChild<Ui::Bar>(*bar, "enemyhpbar");
  enemy->Visible = IsEnemy();
  player->Visible = !IsEnemy();
  cur_hp = IsEnemy() ? enemy : player;
  cur_mp = bar->Find<Ui::Bar>("angerbar");
  cur_shield = bar->Find<Ui::Bar>("shieldbar");
  _headBar = bar;
  // Needs _headBar to be set already. A unit that starts without HP loses its bar again right
  // here.
  UpdateBar();
}

bool HeadBarUI::IsEnemy() const {
  return unit->Force() != kHeroForce;
}

void HeadBarUI::SetHeadBarVisible(bool visible) {
  if (_headBar) _headBar->Visible = visible;
}

void HeadBarUI::FollowSetting() {
  try {
    SetHeadBarVisible(GameSetting("battleShowHp"));
    lacksSetting = false;
  } catch (const std::exception&) {
    // Only the first failure in a row is passed on, which also ends that update early. Later ones
    // are swallowed until a read succeeds and resets the flag.
    if (!std::exchange(lacksSetting, true)) throw;
  }
}

void HeadBarUI::OnUpdate() {
  if (fallen_ && fallen_->HP() > 0) Init(fallen_);
  if (!_headBar) return;
  FollowSetting();
  UpdateBar();
  // Tested again because UpdateBar may just have taken the bar down.
  if (_headBar && Alive(sceneCamera)) GetTransform()->SetRotation(sceneCamera->GetTransform()->Rotation());
}

void HeadBarUI::UpdateBar() {
  if (!_headBar) return;
  if (cur_mp) cur_mp->Value = PercentOf(unit->MP(), unit->MaxMP());
  cur_hp->Value = PercentOf(unit->HP(), unit->MaxHP());
  if (cur_hp->Value != 0) return;
  // Dispose clears both unit and fallen_, so the unit is held here and stored only afterwards.
  const Ref<LayerUnit> fallen = unit;
  Dispose();
  fallen_ = fallen;
}

void HeadBarUI::Dispose() {
  for (int32_t index = 0; index < curBuffMap.Count(); ++index) {
    curBuffMap[index]->Dispose();
    if (const auto button = GetItemByTitle(index)) button->Alpha = 1;
  }
  // The renderer holds this object's address, so the list must not keep it.
  if (cur_buff) cur_buff->ItemRenderer = nullptr;
  unit = fallen_ = nullptr;
  // Has to come before the exchange, since without _headBar it does nothing.
  SetHeadBarVisible(false);
  if (const auto bar = std::exchange(_headBar, nullptr)) bar->Dispose();
}

// ---- The icons ----

void HeadBarUI::FillBuffList() {
  cur_buff->ItemRenderer = [this](int32_t index, const Ref<Ui::Widget>&) { RenderListItem(index); };
  RefreshIcon();
}

void HeadBarUI::RefreshIcon() {
  // Asks for the full number of buttons, however many icons there are; RenderListItem hides the
  // surplus. With 3 icons and 8 buttons, 3 to 7 are hidden.
  cur_buff->SetItemCount(maxIconNum);
}

void HeadBarUI::RenderListItem(int32_t index) {
  const Ref<Ui::Button> button = GetItemByTitle(index);
  if (!button) return;
  button->Visible = index < curBuffMap.Count();
  if (!button->Visible) return;

  BuffIconData& icon = *curBuffMap[index];
  button->Alpha = 1;
  button->SetIcon(icon.buffIcon);
  // Looked up at each rendering, because an icon may have moved to another button. SetLevel then
  // writes the unchanged count to the new label.
  icon.buffCountNode = button->Find<Ui::Label>("buffCount");
  icon.SetLevel(icon.layerNum);
}

Ref<Ui::Button> HeadBarUI::GetItemByTitle(int32_t titleIndex) const {
  if (!cur_buff) return nullptr;
  for (const Ref<Ui::Widget>& item : cur_buff->Children()) {
    const auto button = As<Ui::Button>(item);
    int32_t title = 0;
    // Goes by the title, not by the place in the list, and skips buttons whose title is not a
    // number.
    if (button && ReadNumber(button->Title(), title) == NumberReading::Done && title == titleIndex) return button;
  }
  return nullptr;
}

bool HeadBarUI::ReplaceDataByMutex(const Ref<BuffIconData>& icon) {
  // A group or priority of 0 keeps the icon out of any replacement.
  if (icon->mutexGroupId == 0 || icon->mutexPriority == 0) return false;
  // The loop variable is a reference, so the assignment below changes the list itself. Priority 2
  // replaces 1, but not another 2.
  for (Ref<BuffIconData>& shown : curBuffMap) {
    if (shown->mutexGroupId == icon->mutexGroupId && shown->mutexPriority < icon->mutexPriority) {
      shown = icon;
      return true;
    }
  }
  return false;
}

float HeadBarUI::GetLeftTimer(int32_t index) const {
  if (index >= curBuffMap.Count()) return 0;
  // With a flickerGap of 3, 500 ms left give 500 / 3000, about 0.17, and anything from 1000 ms up
  // gives a third.
  return static_cast<float>(std::min(1000, curBuffMap[index]->lifeTime)) / (static_cast<float>(flickerGap) * 1000);
}

}  // namespace QuarnCore::Client::Battles
