#include "tools/pack_data/scene_names.h"

#include "zone/data/scene/scene_objects.h"

using namespace QuarnCore;
using GameData::Zone::ZoneEditor::UnitData;

void SceneNames::AddObject(const Type& type, const std::string* name, const std::string& place) {
  if (!name) return mistakes_.Tell(place, "An object of a scene needs a Name");
  const auto [first, isNew] = objects_.emplace(*name, Named{&type, *name, place});
  if (isNew) return;
  mistakes_.Tell(place, "The scene has two objects with the name \"" + *name + "\", also at " + first->second.place);
}

void SceneNames::AddNewcomer(const std::string* name) {
  if (name) {
    newcomers_.insert(*name);
  } else {
    hasUnknownNewcomers_ = true;
  }
}

bool SceneNames::Holds(const Named& use) const {
  if (!use.type) return events_.contains(use.name);
  const auto object = objects_.find(use.name);
  if (object != objects_.end() && use.type->Accepts(*object->second.type)) return true;
  return use.type == &TypeOf<UnitData>() && (hasUnknownNewcomers_ || newcomers_.contains(use.name));
}

void SceneNames::CheckUses() const {
  for (const Named& use : uses_) {
    if (Holds(use)) continue;
    const std::string kind(use.type ? use.type->Name() : "event");
    mistakes_.Tell(use.place, "The scene has no " + kind + " with the name \"" + use.name + "\"");
  }
}
