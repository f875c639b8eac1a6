#pragma once

#include "trigger/runtime/value_name_space.h"

namespace QuarnCore::GameData::EventTrigger {

// The namespace of all zones: their families of values, and the members of the constants, the templates, and the
// classes of zones, units, items and the game's own properties.
class ZoneEventNameSpace final : public QuarnCore::EventTrigger::ValueNameSpace {
 public:
  // Made for the first executor. It knows the classes that the registry of types has at that moment.
  static const ZoneEventNameSpace& Instance();

 private:
  ZoneEventNameSpace();
};

}  // namespace QuarnCore::GameData::EventTrigger
