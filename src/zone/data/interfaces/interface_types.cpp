/*
 * Gives the reflection system a name and a direct parent for the zone's interfaces. The parents
 * form chains, such as IZonePlayer to IZoneUnit to IZoneObject to IZonePositionObject, and should
 * agree with the C++ inheritance. The names are literals, so renaming a class or namespace doesn't
 * change them.
 */
#include "reflection/type.h"
#include "zone/data/interfaces/zone.h"

namespace QuarnCore::GameData::Instance {

// Its C++ bases, IZoneAttributes and IZoneEnvironmentObject, aren't part of this description.
QUARN_DESCRIBE(IZone) {
  d.Interface("QuarnCore.GameData.Instance.IZone");
}
QUARN_DESCRIBE(IZonePositionObject) {
  d.Interface("QuarnCore.GameData.Instance.IZonePositionObject");
}
QUARN_DESCRIBE(IZoneObject) {
  d.Interface("QuarnCore.GameData.Instance.IZoneObject", Implements<IZonePositionObject>);
}
QUARN_DESCRIBE(IZoneItem) {
  d.Interface("QuarnCore.GameData.Instance.IZoneItem", Implements<IZoneObject>);
}
QUARN_DESCRIBE(IZoneSpell) {
  d.Interface("QuarnCore.GameData.Instance.IZoneSpell", Implements<IZoneObject>);
}
QUARN_DESCRIBE(IZoneUnit) {
  d.Interface("QuarnCore.GameData.Instance.IZoneUnit", Implements<IZoneObject>);
}
// Players, NPCs and manual units are siblings under IZoneUnit, so none of them is described as
// another.
QUARN_DESCRIBE(IZonePlayer) {
  d.Interface("QuarnCore.GameData.Instance.IZonePlayer", Implements<IZoneUnit>);
}
QUARN_DESCRIBE(IZoneNPC) {
  d.Interface("QuarnCore.GameData.Instance.IZoneNPC", Implements<IZoneUnit>);
}
QUARN_DESCRIBE(IZoneManualUnit) {
  d.Interface("QuarnCore.GameData.Instance.IZoneManualUnit", Implements<IZoneUnit>);
}
QUARN_DESCRIBE(IZoneUnitVirtual) {
  d.Interface("QuarnCore.GameData.Instance.IZoneUnitVirtual");
}
QUARN_DESCRIBE(IZoneUnitComponent) {
  d.Interface("QuarnCore.GameData.Instance.IZoneUnitComponent");
}
QUARN_DESCRIBE(IAoiStatus) {
  d.Interface("QuarnCore.GameData.Instance.IAoiStatus");
}
// Flags branch off at IZonePositionObject: they have a place but aren't described as an
// IZoneObject, so code that handles both must work with the position interface.
QUARN_DESCRIBE(IEditFlag) {
  d.Interface("QuarnCore.GameData.Instance.IEditFlag", Implements<IZonePositionObject>);
}
QUARN_DESCRIBE(IEditRegion) {
  d.Interface("QuarnCore.GameData.Instance.IEditRegion", Implements<IEditFlag>);
}
QUARN_DESCRIBE(IEditArea) {
  d.Interface("QuarnCore.GameData.Instance.IEditArea", Implements<IEditFlag>);
}
QUARN_DESCRIBE(IEditWayPoint) {
  d.Interface("QuarnCore.GameData.Instance.IEditWayPoint", Implements<IEditFlag>);
}
QUARN_DESCRIBE(IEditDecoration) {
  d.Interface("QuarnCore.GameData.Instance.IEditDecoration", Implements<IEditFlag>);
}

}  // namespace QuarnCore::GameData::Instance
