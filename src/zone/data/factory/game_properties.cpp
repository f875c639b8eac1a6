/*
 * Describes to reflection the abstract bases from which a game derives its constants and its
 * additions to the records. None of them has a message id here; a concrete class such as
 * SimpleUnitProperties brings its own.
 */
#include "zone/data/factory/game_properties.h"

#include "io/codec/streamed.h"

namespace QuarnCore::GameData {

QUARN_DESCRIBE(ICommonConfig) {
  // Derives from Object and carries the Data mark itself, whereas the nine bases below are records
  // derived from Zone::FuncRecord.
  d.Class("QuarnCore.GameData.ICommonConfig", Base<Object>, Mark::Abstract, Mark::Data);
}

// Objects of this kind come from ZoneDataFactory::CreateUnitProperties; with the simple factory
// they are SimpleUnitProperties.
QUARN_DESCRIBE_RECORD(IUnitProperties) {
  d.Class("QuarnCore.GameData.IUnitProperties", Base<Zone::FuncRecord>, Mark::Abstract);
}
QUARN_DESCRIBE_RECORD(IAttackProperties) {
  d.Class("QuarnCore.GameData.IAttackProperties", Base<Zone::FuncRecord>, Mark::Abstract);
}
QUARN_DESCRIBE_RECORD(IBuffProperties) {
  d.Class("QuarnCore.GameData.IBuffProperties", Base<Zone::FuncRecord>, Mark::Abstract);
}
QUARN_DESCRIBE_RECORD(IItemProperties) {
  d.Class("QuarnCore.GameData.IItemProperties", Base<Zone::FuncRecord>, Mark::Abstract);
}
QUARN_DESCRIBE_RECORD(ISkillProperties) {
  d.Class("QuarnCore.GameData.ISkillProperties", Base<Zone::FuncRecord>, Mark::Abstract);
}
QUARN_DESCRIBE_RECORD(ISpellProperties) {
  d.Class("QuarnCore.GameData.ISpellProperties", Base<Zone::FuncRecord>, Mark::Abstract);
}
QUARN_DESCRIBE_RECORD(ISceneProperties) {
  d.Class("QuarnCore.GameData.ISceneProperties", Base<Zone::FuncRecord>, Mark::Abstract);
}
QUARN_DESCRIBE_RECORD(IAuraProperties) {
  d.Class("QuarnCore.GameData.IAuraProperties", Base<Zone::FuncRecord>, Mark::Abstract);
}
QUARN_DESCRIBE_RECORD(IEffectProperties) {
  d.Class("QuarnCore.GameData.IEffectProperties", Base<Zone::FuncRecord>, Mark::Abstract);
}

}  // namespace QuarnCore::GameData
