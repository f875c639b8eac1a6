#include "zone/data/messages/actions/requests.h"

#include "zone/data/messages/wire_forms.h"

namespace QuarnCore::GameData::Zone {

QUARN_DESCRIBE(UnitLaunchSkillRequest) {
  d.Class("QuarnCore.GameData.Zone.UnitLaunchSkillRequest", Base<ActorRequest>, IO::MessageTypeAttribute(0x8206));
  QUARN_FIELD(mask);
  QUARN_FIELD(SkillID);
  QUARN_FIELD(TargetObjID);
  QUARN_FIELD(SpellTargetPos);
}

QUARN_DEFINE_BODY(UnitLaunchSkillRequest) {
  if constexpr (!body.kReads) {
    self.mask.Set(UnitLaunchSkillRequest::kTargetID, self.TargetObjID != 0);
    self.mask.Set(UnitLaunchSkillRequest::kTargetPos, self.SpellTargetPos.has_value());
  }
  body.Inherited(Base<ActorRequest>);
  body(self.mask);
  body(self.SkillID);
  if (self.IsTargetID()) body(self.TargetObjID);
  if (self.IsTargetPos()) body(self.SpellTargetPos, WireAs::Announced());
}

QUARN_DESCRIBE_STREAMED(UnitLaunchSkillResponse) {
  d.Class("QuarnCore.GameData.Zone.UnitLaunchSkillResponse", Base<ActorResponse>, IO::MessageTypeAttribute(0x8208));
  QUARN_FIELD(IsLaunched);
}

QUARN_DESCRIBE_STREAMED(UnitStatisticData) {
  d.Class("QuarnCore.GameData.Zone.UnitStatisticData", Base<IO::IExternalizable>, IO::MessageTypeAttribute(0x8220));
  QUARN_FIELD(ObjectID, WireAs::VU32());
  QUARN_FIELD(DeadCount, WireAs::VS32());
  QUARN_FIELD(KillUnitCount, WireAs::VS32());
  QUARN_FIELD(KillPlayerCount, WireAs::VS32());
  QUARN_FIELD(SelfDamage, WireAs::VS64());
  QUARN_FIELD(TotalDamage, WireAs::VS64());
  QUARN_FIELD(PlayerDamage, WireAs::VS64());
  QUARN_FIELD(TotalHealing, WireAs::VS64());
  QUARN_FIELD(PlayerHealing, WireAs::VS64());
}

QUARN_DESCRIBE_STREAMED(UnitGetStatisticRequest) {
  d.Class("QuarnCore.GameData.Zone.UnitGetStatisticRequest", Base<ActorRequest>, IO::MessageTypeAttribute(0x8210));
  QUARN_FIELD(RequestObjectsID, WireAs::List<WireAs::VU32>());
}

QUARN_DESCRIBE_STREAMED(UnitGetStatisticResponse) {
  d.Class("QuarnCore.GameData.Zone.UnitGetStatisticResponse", Base<ActorResponse>, IO::MessageTypeAttribute(0x8211));
  QUARN_FIELD(Statistics, WireAs::NoneAsEmpty<WireAs::Map<WireAs::VU32, WireAs::OrNone>>());
}

}  // namespace QuarnCore::GameData::Zone
