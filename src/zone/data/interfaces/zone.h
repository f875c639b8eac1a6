#pragma once

#include <functional>

#include "geometry/vectors/vector2.h"
#include "zone/data/interfaces/edit_flag.h"
#include "zone/data/interfaces/zone_unit.h"

namespace QuarnCore::GameData::Instance {

// What happened last, for the scripts that a happening sets off. A register is set before the event of its happening
// is raised, and keeps its value until the next of the kind, also when its object has left the zone.
struct ZoneRegisters {
  Ref<IZoneUnit> LastAddedUnit;
  Ref<IZoneUnit> LastActivatedUnit;
  Ref<IZoneUnit> LastRebirthUnit;
  Ref<IZoneUnit> LastHittedUnit;
  Ref<IZoneUnit> LastAttackUnit;
  Ref<IZoneUnit> LastKilledUnit;
  Ref<IZoneItem> LastCreatedZoneItem;
  Ref<IZoneItem> LastUnitGotZoneItem;
  Ref<Zone::ItemTemplate> LastUnitGotInventoryItem;
  Ref<Zone::ItemTemplate> LastUnitLostInventoryItem;
  Ref<Zone::ItemTemplate> LastUnitUseItem;
  Ref<Zone::BuffTemplate> LastUnitGotBuff;
  Ref<Zone::BuffTemplate> LastUnitLostBuff;
  Ref<IZoneUnit> LastPickingItemUnit;
  Ref<IZoneItem> LastPickingItem;
  Ref<IZoneUnit> LastPickableUnit;
  Ref<IZoneUnit> LastLaunchSkillUnit;
  Ref<Zone::SkillTemplate> LastLaunchSkill;
  Ref<Zone::SpellTemplate> LastLaunchSpell;
  Ref<Zone::AuraTemplate> LastUnitLaunchAura;
  Ref<Zone::AuraTemplate> LastUnitEnterAura;
  Ref<Zone::AuraTemplate> LastUnitLeaveAura;
  Text LastRecvMessageR2B;
  Text LastSentMessageB2R;
};

// Lookups answer none for an id of 0, an empty name and what is not there. Walks give the object at which the visitor
// stopped; they go over a list made beforehand.
class IZone : public virtual IZoneAttributes, public IZoneEnvironmentObject {
 public:
  using TickHandler = std::function<void(TimeTaskMS&)>;

  virtual const Text& UUID() const = 0;
  virtual const Ref<Zone::ZoneEditor::SceneData>& Data() const = 0;
  virtual const Ref<Zone::TemplateManager>& Templates() const = 0;
  virtual IRandom& RandomN() = 0;
  virtual int32_t PassTimeSEC() const = 0;
  virtual const ZoneRegisters& Registers() const = 0;

  // ---- To the clients and the game server ----

  virtual void SendMessageBox(const Text& message) = 0;
  virtual void SendEvent(const Ref<Zone::ZoneEvent>& evt) = 0;
  virtual void SendGameOver(uint8_t winForce, const Text& message) = 0;
  virtual void SendMessageToGameServer(const Text& message) = 0;

  // ---- Later work. An error in it is logged, and the step goes on. ----

  // From any thread; it runs early in the next step.
  virtual void Run(std::function<void()> task) = 0;
  virtual Ref<TimeTaskMS> AddTimeTask(int32_t intervalMS, int32_t delayMS, int32_t repeat, TickHandler handler) = 0;
  virtual Ref<TimeTaskMS> AddTimeDelayMS(int32_t delayMS, TickHandler handler) = 0;
  virtual Ref<TimeTaskMS> AddTimePeriodicMS(int32_t intervalMS, TickHandler handler) = 0;

  // ---- Objects ----

  // None when the zone is full.
  virtual Ref<IZoneUnit> AddUnit(Data::AddUnit& add) = 0;
  virtual Ref<IZoneItem> AddItem(Data::AddItem& add) = 0;
  virtual bool RemoveObject(const Ref<IZoneObject>& obj) = 0;
  // Removes the object of whatever kind, and gives it when it is a T.
  template <class T>
  Ref<T> RemoveObject(uint32_t oid) {
    const Ref<IZoneObject> object = GetObject(oid);
    return RemoveObject(object) ? As<T>(object) : nullptr;
  }
  // None unless the host's factory makes groups.
  virtual Ref<IAoiStatus> CreateAOI(const Ref<IZoneUnit>& owner) = 0;

  virtual int32_t AllUnitsCount() const = 0;
  virtual int32_t GetForceUnitsCount(uint8_t force) const = 0;
  virtual int32_t GetTotalForceDead(uint8_t force) const = 0;

  virtual Ref<IZoneObject> GetObject(uint32_t oid) const = 0;
  virtual Ref<IZoneUnit> GetUnitByName(const Text& name) const = 0;
  virtual Ref<IZoneUnit> GetUnitByTemplate(int32_t templateID) const = 0;
  virtual Ref<IZoneItem> GetItemByName(const Text& name) const = 0;
  virtual Ref<IEditFlag> GetFlag(const Text& name) const = 0;
  virtual Ref<IEditArea> GetArea(const Vector3& pos) const = 0;
  // One draw, unless no unit is accepted.
  virtual Ref<IZoneUnit> SelectRandomUnit(Visitor<IZoneUnit> select) = 0;
  virtual Ref<IZoneUnit> ForEachForceUnits(uint8_t force, Visitor<IZoneUnit> visitor) = 0;

  // ---- Space ----

  // Three NaNs when there is none.
  virtual Vector3 FindNearRandomMoveablePos(const Vector3& pos, float radius) = 0;
  virtual bool TouchObject2(const IZonePositionObject& a, const IZonePositionObject& b) const = 0;

  // The units and ground items whose waist is in the shape.
  virtual Ref<IZoneObject> ForEachObjectsInSphere(const Geometry::BoundingSphere& shape, Visitor<IZoneObject> v) = 0;
  virtual Ref<IZoneObject> ForEachObjectsInCylinder(const Geometry::VoxelCylinder& shape, Visitor<IZoneObject> v) = 0;
  virtual Ref<IZoneObject> ForEachObjectsInAABB(const Geometry::BoundingBox& shape, Visitor<IZoneObject> v) = 0;
  // All that the grid holds in the cells around a place, blocking decorations included.
  using PlaceVisitor = Visitor<IZonePositionObject>;
  virtual Ref<IZonePositionObject> ForEachSpaceStaticBlock(Geometry::Vector2 pos, PlaceVisitor v) = 0;
  virtual Ref<IZonePositionObject> ForEachSpaceObjects(Geometry::Vector2 pos, PlaceVisitor v) = 0;
  virtual Ref<IZonePositionObject> ForEachSpaceObjectsInRound(Geometry::Vector2 pos, float radius, PlaceVisitor v) = 0;
  virtual Ref<IZonePositionObject> ForEachSpaceObjectsInRect(Geometry::Vector2 min, Geometry::Vector2 max,
                                                             PlaceVisitor v) = 0;

  // ---- The same for one kind. For the walks without such a form, wrap the visitor in OfKind. ----

  template <class T>
  Ref<T> GetObject(uint32_t oid) const {
    return As<T>(GetObject(oid));
  }
  template <class T>
  Ref<T> GetFlag(const Text& name) const {
    return As<T>(GetFlag(name));
  }
  template <class T>
  Ref<T> SelectRandomUnit(Visitor<std::type_identity_t<T>> select) {
    return As<T>(SelectRandomUnit(OfKind(select)));
  }
  template <class T>
  Ref<T> ForEachObjectsInSphere(const Geometry::BoundingSphere& shape, Visitor<std::type_identity_t<T>> visitor) {
    return As<T>(ForEachObjectsInSphere(shape, OfKind(visitor)));
  }
  template <class T>
  Ref<T> ForEachObjectsInCylinder(const Geometry::VoxelCylinder& shape, Visitor<std::type_identity_t<T>> visitor) {
    return As<T>(ForEachObjectsInCylinder(shape, OfKind(visitor)));
  }
  template <class T>
  Ref<T> ForEachObjectsInAABB(const Geometry::BoundingBox& shape, Visitor<std::type_identity_t<T>> visitor) {
    return As<T>(ForEachObjectsInAABB(shape, OfKind(visitor)));
  }

  QUARN_DESCRIBED(IZone);
};

}  // namespace QuarnCore::GameData::Instance
