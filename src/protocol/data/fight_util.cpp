/*
 * Translates a fight mode into the tower it belongs to and into the formation whose team fights
 * it. Both lookups go through one table, so a tower has the same row for either answer.
 */
#include "protocol/data/fight_util.h"

#include "protocol/client/enums.h"
#include "protocol/data/enums.h"

namespace Tabrine::Core::Data {
namespace {

using Formation = Protocol::Client::SyncClientFormationType;

struct Tower {
  FightType fight;
  TowerType tower;
  Formation team;
};

// A new tower needs just a row here. FightType_GuangZhu, for example, gives TowerType_GuangZhu
// from one lookup and TowerTeam2 from the other.
constexpr Tower kTowers[] = {
    {FightType::FightType_Tower, TowerType::TowerType_WangZuo, Formation::TowerTeam1},
    {FightType::FightType_GuangZhu, TowerType::TowerType_GuangZhu, Formation::TowerTeam2},
    {FightType::FightType_LieCi, TowerType::TowerType_LieCi, Formation::TowerTeam3},
    {FightType::FightType_CangCui, TowerType::TowerType_CangCui, Formation::TowerTeam4},
    {FightType::FightType_QianHai, TowerType::TowerType_QianHai, Formation::TowerTeam5},
    {FightType::FightType_YueSheng, TowerType::TowerType_YueSheng, Formation::TowerTeam6},
    {FightType::FightType_JiYuan, TowerType::TowerType_JiYuan, Formation::TowerTeam7},
};

// The pointer refers to the static table, so it stays valid; null means the fight is outside the
// towers.
const Tower* FindTower(int32_t fight) {
  for (const Tower& tower : kTowers) {
    if (static_cast<int32_t>(tower.fight) == fight) return &tower;
  }
  return nullptr;
}

}  // namespace

int32_t FightUtil::GetTowerIDByFightMod(int32_t fightMod) {
  const Tower* tower = FindTower(fightMod);
  return tower ? static_cast<int32_t>(tower->tower) : 0;
}

int32_t FightUtil::GetFormationTypeByFightType(int32_t fightMode) {
  // Towers are settled first, which is why the switch has no cases for them.
  if (const Tower* tower = FindTower(fightMode)) return static_cast<int32_t>(tower->team);
  switch (static_cast<FightType>(fightMode)) {
    case FightType::FightType_Maze:
      return static_cast<int32_t>(Formation::MazeTeam);
    case FightType::FightType_Coy:
      return static_cast<int32_t>(Formation::TopOfTime);
    case FightType::FightType_QiJing:
      return static_cast<int32_t>(Formation::QiJing);
    default:
      // Unlisted numbers come back unchanged, even those that match no FightType.
      return fightMode;
  }
}

}  // namespace Tabrine::Core::Data
