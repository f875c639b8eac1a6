#include "protocol/orm/maze.h"

#include "protocol/orm/hero.h"

namespace Tabrine::Core::ORM {

Ref<ArrayList<Ref<BagHeroData>>> MazeGridInfo::GetBagHeros(int32_t index) const {
  const auto& teams = *Heros;
  return index >= 0 && index < teams.Count() ? teams[index] : nullptr;
}

Ref<MazeGridInfo> MazeGridInfo::ClientData() const {
  auto grid = New<MazeGridInfo>();
  grid->Events = Events;
  return grid;
}

// Grids that hold teams and aren't to be shown go as their events alone; all others, and the list of lifted bad luck,
// are shared with this run.
Ref<MazeData> MazeData::ClientData(const std::set<int32_t>& showGrids) const {
  auto data = New<MazeData>(*this);
  data->LastEnterZhuZaiTime = 0;
  data->GridInfos = New<HashMap<int32_t, Ref<MazeGridInfo>>>();
  for (const auto& grid : *GridInfos) {
    const MazeGridInfo& info = *grid.Value;
    const bool whole = showGrids.contains(grid.Key) || info.Heros->Count() == 0;
    data->GridInfos->Add(grid.Key, whole ? grid.Value : info.ClientData());
  }
  return data;
}

}  // namespace Tabrine::Core::ORM
