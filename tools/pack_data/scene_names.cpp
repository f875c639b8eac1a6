/*
 * Gathers the names of one source at a time and compares uses with them when the source ends, so
 * that a name may be used above the object that has it. Uses of units that the scene lacks are
 * kept until CheckNewcomers, as a unit may join under that name through another source. A single
 * newcomer with an unknown name silences that last check.
 */
#include "tools/pack_data/scene_names.h"

#include <utility>

#include "core/text/text_arg.h"
#include "zone/data/scene/scene_objects.h"

using namespace QuarnCore;
using GameData::Zone::ZoneEditor::UnitData;

void SceneNames::AddObject(const Type& type, const std::string* name, const std::string& place) {
  if (!name) return mistakes_.Tell(place, "An object of a scene needs a Name");
  Add(objects_, "objects", {&type, *name, place});
}

void SceneNames::AddEvent(const std::string& name, const std::string& place) {
  Add(events_, "events", {nullptr, name, place});
}

void SceneNames::Add(Table& table, const char* kind, const Named& named) {
  // The first entry stays, so each later one is told with the place of the first.
  const auto [first, isNew] = table.emplace(named.name, named);
  if (isNew) return;
  mistakes_.Tell(named.place, FormatText("The scene has two {0} with the name \"{1}\", also at {2}", kind, named.name,
                                         first->second.place));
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
  return object != objects_.end() && use.type->Accepts(*object->second.type);
}

void SceneNames::EndSource(bool isScene) {
  // Taken out whatever the source is, so that the next one starts with no uses.
  for (const Named& use : std::exchange(uses_, {})) {
    if (!isScene || Holds(use)) continue;
    if (use.type == &TypeOf<UnitData>()) {
      absent_units_.push_back(use);
    } else {
      TellMissing(use);
    }
  }
  objects_.clear();
  events_.clear();
}

void SceneNames::CheckNewcomers() const {
  for (const Named& unit : absent_units_) {
    if (!hasUnknownNewcomers_ && !newcomers_.contains(unit.name)) TellMissing(unit);
  }
}

void SceneNames::TellMissing(const Named& use) const {
  const std::string kind(use.type ? use.type->Name() : "event");
  mistakes_.Tell(use.place, "The scene has no " + kind + " with the name \"" + use.name + "\"");
}
