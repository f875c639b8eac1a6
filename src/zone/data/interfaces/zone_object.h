#pragma once

#include <memory>
#include <optional>

#include "core/collections/array_list.h"
#include "core/function_ref.h"
#include "geometry/vectors/vector3.h"
#include "reflection/any.h"
#include "reflection/described.h"
#include "zone/data/interfaces/zone_fwd.h"

// A running zone as the designers' scripts see it; the simulation implements these interfaces. Everything belongs to
// the thread that steps the zone.
//
// The zone and all that lives in it are counted: a Ref keeps an object readable after it has left its zone. Kinds are
// told apart with As<T>. An object put into an Any is there with its own class, whose members can be read by name.

namespace QuarnCore::GameData::Instance {

using Geometry::Vector3;

// The free named values that designers attach to the zone, to flags and to placed objects.
class IZoneAttributes : public std::enable_shared_from_this<IZoneAttributes> {
 public:
  virtual ~IZoneAttributes() = default;

  virtual bool IsAttribute(const Text& key) const = 0;
  virtual void SetAttribute(const Text& key, Any value) = 0;
  // The value it had.
  virtual Any RemoveAttribute(const Text& key) = 0;
  virtual Any GetAttribute(const Text& key) const = 0;
  // A value of another kind is an InvalidCastError.
  template <class T>
  T GetAttributeAs(const Text& key) const {
    return GetAttribute(key).As<T>();
  }
};

// A counted reference to a zone or to something in it. Not for use in its constructor.
template <std::derived_from<IZoneAttributes> T>
Ref<T> Hold(T& object) {
  return Ref<T>(object.shared_from_this(), &object);
}
template <std::derived_from<IZoneAttributes> T>
Ref<T> Hold(T* object) {
  return object ? Hold(*object) : nullptr;
}

// Is offered objects one after another until it answers true. It may add and remove objects.
template <class T>
using Visitor = FunctionRef<bool(const Ref<T>&)>;

// The first of these that the visitor accepts, or none.
template <class T, class Candidate>
Ref<T> FirstAccepted(const ArrayList<Candidate*>& candidates, Visitor<T> visitor) {
  for (Candidate* candidate : candidates) {
    if (Ref<T> object = Hold(*candidate); visitor(object)) return object;
  }
  return nullptr;
}

// The visitor of one kind as a visitor of all objects: it passes the others by.
template <class T>
auto OfKind(Visitor<T> visitor) {
  return [visitor](const auto& object) {
    const Ref<T> wanted = As<T>(object);
    return wanted && visitor(wanted);
  };
}

// The variables of a zone or a unit. An empty key names none.
//
// Whether a value changed is decided by identity, not by content: a number is a new value every time, a text or an
// object unless it is a copy of the very Any that is stored.
class IZoneEnvironmentObject {
 public:
  virtual ~IZoneEnvironmentObject() = default;

  // Appends them in the order of their declaration, and gives their number.
  virtual int32_t ListEnvironmentVars(ArrayList<Ref<Data::EnvironmentVar>>& list) const = 0;
  // Declares the variable, or changes the one that is there.
  virtual void AddEnvironmentVar(const Text& key, Any value, bool syncToClient) = 0;
  // Does nothing for a key that was not declared.
  virtual void SetEnvironmentVar(const Text& key, Any value, bool syncToClient) = 0;
  virtual bool TryGetEnvironmentVar(const Text& key, Any& value) const = 0;

  // T's default when there is no such variable or it holds another kind.
  template <class T>
  T GetEnvironmentVarAs(const Text& key) const {
    Any stored;
    T value{};
    return TryGetEnvironmentVar(key, stored) && stored.TryGet(value) ? value : T{};
  }
  // A value of another kind is an InvalidCastError.
  template <class T>
  bool TryGetEnvironmentVarAs(const Text& key, T& value) const {
    Any stored;
    const bool declared = TryGetEnvironmentVar(key, stored);
    value = declared ? stored.As<T>() : T{};
    return declared;
  }
};

// Anything with a place: a flag of the scene or an object.
class IZonePositionObject : public virtual IZoneAttributes {
 public:
  virtual IZone& Zone() const = 0;
  virtual Vector3 Position() const = 0;
  // The point that the queries by shape test.
  virtual Vector3 WaistPosition() const = 0;
  // Radians, counter-clockwise from +x.
  virtual float Direction() const = 0;
  virtual float BodySize() const = 0;
  virtual float BodyHeight() const = 0;

  QUARN_DESCRIBED(IZonePositionObject);
};

// A unit, a ground item or a spell.
class IZoneObject : public virtual IZonePositionObject {
 public:
  // From 1, never used twice in a zone.
  virtual uint32_t ObjectID() const = 0;
  virtual int32_t TemplateID() const = 0;
  // None for a spell.
  virtual const Text& Name() const = 0;
  virtual Ref<IEditArea> CurrentArea() const = 0;
  // None for the layer that all objects without a group share.
  virtual Ref<IAoiStatus> AoiStatus() const = 0;
  virtual void SetAoiStatus(const Ref<IAoiStatus>& aoi) = 0;

  QUARN_DESCRIBED(IZoneObject);
};

class IZoneItem : public virtual IZoneObject {
 public:
  virtual const Ref<Zone::ItemTemplate>& TemplateData() const = 0;

  QUARN_DESCRIBED(IZoneItem);
};

class IZoneSpell : public virtual IZoneObject {
 public:
  virtual const Ref<Zone::SpellTemplate>& TemplateData() const = 0;
  virtual const Ref<Zone::LaunchSpell>& LaunchData() const = 0;
  // The unit that owns the attack, the object the spell came out of, and its target; 0 for none.
  virtual uint32_t LauncherID() const = 0;
  virtual uint32_t SenderID() const = 0;
  virtual uint32_t TargetID() const = 0;
  virtual std::optional<Vector3> TargetPos() const = 0;

  QUARN_DESCRIBED(IZoneSpell);
};

// An area-of-interest group: one player's private layer of a zone. Members are visited in the order they joined.
class IAoiStatus {
 public:
  virtual ~IAoiStatus() = default;

  virtual Ref<IZonePlayer> Owner() const = 0;
  // Both count the members of every kind.
  virtual int32_t ObjectCount() const = 0;
  virtual int32_t UnitCount() const = 0;
  virtual Ref<IZoneObject> GetObject(uint32_t id) const = 0;

  // The first member that is accepted.
  virtual Ref<IZoneObject> FindObject(Visitor<IZoneObject> select) const = 0;
  template <class T>
  Ref<T> FindObject(Visitor<std::type_identity_t<T>> select) const {
    return As<T>(FindObject(OfKind(select)));
  }
  template <class T>
  Ref<T> ForEachObjects(Visitor<std::type_identity_t<T>> visitor) const {
    return FindObject<T>(visitor);
  }

  virtual int32_t GetUnitCountByName(const Text& name) const = 0;
  virtual int32_t GetUnitCountByForce(int32_t force) const = 0;
  virtual int32_t GetUnitCountByTemplateID(int32_t templateID) const = 0;
  virtual int32_t GetUnitCountByForceTemplateID(int32_t force, int32_t templateID) const = 0;
  virtual Ref<IZoneUnit> FindUnitByName(const Text& name) const = 0;
  virtual Ref<IZoneUnit> FindUnitByTemplateID(int32_t templateID) const = 0;

  QUARN_DESCRIBED(IAoiStatus);
};

}  // namespace QuarnCore::GameData::Instance
