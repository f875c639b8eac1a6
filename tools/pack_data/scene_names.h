#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "reflection/type.h"
#include "tools/pack_data/mistakes.h"

// What scenes call their objects and events, and where they name them. A battle passes over a name that it doesn't
// find, keeps only the last event of a name, and loses objects when two share a name or one has none.
class SceneNames {
 public:
  using Type = QuarnCore::Type;

  explicit SceneNames(Mistakes& mistakes) : mistakes_(mistakes) {}

  // Without a name, it is null.
  void AddObject(const Type& type, const std::string* name, const std::string& place);
  void AddEvent(const std::string& name, const std::string& place);
  // Of a unit that joins a battle later, also by the events of a unit. It is null when only the battle can tell.
  void AddNewcomer(const std::string* name);
  // `type` is null for an event.
  void Use(const Type* type, const std::string& name, const std::string& place) {
    uses_.push_back({type, name, place});
  }

  // Behind a scene, it tells of the names that nothing there has; those of units wait for CheckNewcomers. Other sources
  // name what is in scenes that are not known.
  void EndSource(bool isScene);
  // Behind the last source.
  void CheckNewcomers() const;

 private:
  struct Named {
    const Type* type;
    std::string name, place;
  };

  using Table = std::map<std::string, Named>;

  void Add(Table& table, const char* kind, const Named& named);
  bool Holds(const Named& use) const;
  void TellMissing(const Named& use) const;

  Mistakes& mistakes_;
  Table objects_, events_;
  std::vector<Named> uses_, absent_units_;
  std::set<std::string> newcomers_{"ACTOR", "Clone"};  // the player, and clones that are given no name
  bool hasUnknownNewcomers_ = false;
};
