#pragma once

#include "zone/data/scene/scene_data.h"

namespace QuarnCore::GameData::Zone::ZoneEditor {

// Two unequal elements of one name. A is the one that was met later.
struct SceneData::CombineConflictInfo {
  Ref<SceneData> SceneA;
  Ref<SceneData> SceneB;
  Any DataA;
  Any DataB;
  std::string XmlA;
  std::string XmlB;
};

class SceneData::CombineDataException : public Exception {
 public:
  explicit CombineDataException(ArrayList<CombineConflictInfo> conflicts)
      : Exception("名字重复！！！"), Conflicts(std::move(conflicts)) {}

  ArrayList<CombineConflictInfo> Conflicts;  // all of them, in the order they were found
};

}  // namespace QuarnCore::GameData::Zone::ZoneEditor
