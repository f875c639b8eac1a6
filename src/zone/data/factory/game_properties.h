#pragma once

#include "zone/data/records/func_record.h"

namespace QuarnCore::GameData {

// The game's own constants, from "config_ext.xml".
struct ICommonConfig : Object {
  QUARN_DESCRIBED(ICommonConfig);
};

// What a game adds to each kind of record, in a class derived from one of these.
struct IUnitProperties : Zone::FuncRecord {
  QUARN_RECORD(IUnitProperties);
};
struct IAttackProperties : Zone::FuncRecord {
  QUARN_RECORD(IAttackProperties);
};
struct IBuffProperties : Zone::FuncRecord {
  QUARN_RECORD(IBuffProperties);
};
struct IItemProperties : Zone::FuncRecord {
  QUARN_RECORD(IItemProperties);
};
struct ISkillProperties : Zone::FuncRecord {
  QUARN_RECORD(ISkillProperties);
};
struct ISpellProperties : Zone::FuncRecord {
  QUARN_RECORD(ISpellProperties);
};
struct ISceneProperties : Zone::FuncRecord {
  QUARN_RECORD(ISceneProperties);
};
struct IAuraProperties : Zone::FuncRecord {
  QUARN_RECORD(IAuraProperties);
};
struct IEffectProperties : Zone::FuncRecord {
  QUARN_RECORD(IEffectProperties);
};

}  // namespace QuarnCore::GameData
