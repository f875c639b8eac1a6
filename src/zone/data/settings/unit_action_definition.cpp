/*
 * Describes how a unit's actions map to animation frames, in three nested records: the map holds
 * actions, and an action holds a queue of key frames. The descriptions cover the stored fields,
 * and ToString gives a one-line summary of an action.
 */
#include "zone/data/settings/unit_action_definition.h"

#include "zone/data/records/describe.h"
#include "zone/data/records/field_marks.h"

namespace QuarnCore::GameData::Zone {

using ListOfBodies = IO::WireAs::List<IO::WireAs::NoHead>;

QUARN_DESCRIBE_RECORD(UnitActionDefinitionMap::UnitActionKeyFrame) {
  d.Class("QuarnCore.GameData.Zone.UnitActionDefinitionMap+UnitActionKeyFrame", Base<IO::IExternalizable>,
          DescAttribute("动作帧定义"));
  QUARN_FIELD(ActionName, DescAttribute("动作名"));
  QUARN_FIELD(TimeMS, DescAttribute("播放时间（如果多段动作，则需要指定每段时间）"));
  QUARN_FIELD(Cycle, DescAttribute("是否循环"));
  QUARN_FIELD(CrossFade, OnlyKeptAttribute(), DescAttribute("是否淡出"));
  QUARN_FIELD(Speed, DescAttribute("播放速度"));
  QUARN_FIELD(Tag, DescAttribute("Tag"));
}

QUARN_DESCRIBE_RECORD(UnitActionDefinitionMap::UnitAction) {
  d.Class("QuarnCore.GameData.Zone.UnitActionDefinitionMap+UnitAction", Base<IO::IExternalizable>,
          DescAttribute("动作定义"));
  QUARN_FIELD(Action, DescAttribute("动作"));
  // The frames are written as a list whose items have no head of their own, the same form that
  // ActionMap uses below.
  QUARN_FIELD(ActionQueue, DescAttribute("动作序列"), ListOfBodies());
}

QUARN_DESCRIBE_RECORD(UnitActionDefinitionMap) {
  d.Class("QuarnCore.GameData.Zone.UnitActionDefinitionMap", Base<IO::IExternalizable>,
          IO::MessageTypeAttribute(0x410C), DescAttribute("动作定义信息"));
  QUARN_FIELD(ActionMap, DescAttribute("动作集合"), ListOfBodies());
}

std::string UnitActionDefinitionMap::UnitAction::ToString() const {
  std::string frames;
  // The queue is tested before its count is read, so an action without one prints just its name
  // and " : ". Two frames a and b print as "a, b", because the first takes the format without a
  // comma.
  for (int32_t i = 0; ActionQueue && i < ActionQueue->Count(); ++i)
    frames += FormatText(i == 0 ? "{0}" : ", {0}", (*ActionQueue)[i]);
  return FormatText("{0} : {1}", MemberName(Action), frames);
}

}  // namespace QuarnCore::GameData::Zone
