#pragma once

#include <string>

#include "client/battle/vocabulary.h"
#include "core/collections/array_list.h"
#include "reflection/described.h"

namespace QuarnCore::Engine::Ui {
class Bar;
class Button;
class Group;
class Label;
class List;
}  // namespace QuarnCore::Engine::Ui

namespace QuarnCore::Client::Battles {

struct BuffIconData {
  int32_t templateId = 0;
  int32_t sendId = 0;
  int32_t layerNum = 0;  // how often the buff is stacked
  bool canOverlying = false;
  int32_t mutexGroupId = 0;
  int32_t mutexPriority = 0;
  bool isBattleShow = false;
  std::string buffIcon;
  int32_t lifeTime = 0;  // milliseconds left
  bool isEquip = false;
  bool hasBuLing = false;  // it flickers
  Ref<Engine::Ui::Label> buffCountNode;

  void SetLevel(int32_t layers);
  void Reset() { hasBuLing = false; }
  void Dispose() { buffCountNode = nullptr, Reset(); }
};

// The component "HeadBar" over a unit, with the bars "playerhpbar", "enemyhpbar", "angerbar" and "shieldbar". It shows
// while the game setting "battleShowHp" is on, and goes when the unit has no HP left, until it is reborn.
class HeadBarUI final : public Engine::Component {
 public:
  // Without the HUD's package the unit has no bar.
  void Init(Ref<LayerUnit> shown);
  // It turns as that camera does.
  void SetCamera(Ref<Camera> camera) { sceneCamera = std::move(camera); }
  void SetHeadBarVisible(bool visible);
  bool IsEnemy() const;
  void UpdateBar();
  void Dispose();

  // ---- The row of buff icons, for whoever gives it a list and icons ----

  // Its buttons bear their index as their title.
  Ref<Engine::Ui::List> cur_buff;
  ArrayList<Ref<BuffIconData>> curBuffMap;
  int32_t maxIconNum = 8;
  int32_t minFlickerTime = 3000;
  int32_t flickerGap = 3;

  void FillBuffList();
  void RefreshIcon();
  void RenderListItem(int32_t index);
  Ref<Engine::Ui::Button> GetItemByTitle(int32_t titleIndex) const;
  // The icon takes the place of the first of its group that has a lower priority; false when there is none.
  bool ReplaceDataByMutex(const Ref<BuffIconData>& icon);
  // Its last second, as a share of the flicker's period.
  float GetLeftTimer(int32_t index) const;

  QUARN_DESCRIBED(HeadBarUI);

 private:
  void OnUpdate() override;
  void OnDestroy() override { Dispose(); }
  void FollowSetting();

  Ref<LayerUnit> unit;
  Ref<LayerUnit> fallen_;  // the unit while it has no HP, and so no bar
  Ref<Camera> sceneCamera;
  Ref<Engine::Ui::Group> _headBar;
  Ref<Engine::Ui::Bar> cur_hp;
  Ref<Engine::Ui::Bar> cur_mp;
  Ref<Engine::Ui::Bar> cur_shield;  // no value feeds it
  bool lacksSetting = false;        // an error that is told once, not in every frame
};

}  // namespace QuarnCore::Client::Battles
