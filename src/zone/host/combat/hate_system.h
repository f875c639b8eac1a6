#pragma once

#include "core/collections/hash_map.h"
#include "core/time/time_interval.h"
#include "zone/host/vocabulary.h"

namespace QuarnCore::Game3D::Host {

// The threat table of a unit: whom it hates how much, the most hated first. Entries of equal hate keep their order.
// It holds its units, so its owner calls ReleaseReferences with its own.
class HateSystem {
 public:
  struct HateInfo {
    Ref<InstanceUnit> Unit;
    int32_t HateValue = 0;
  };

  // With the capacity and the interval of the zone's configuration.
  explicit HateSystem(InstanceUnit& owner);
  HateSystem(InstanceUnit& owner, int32_t capacity, int32_t updateIntervalMS);
  virtual ~HateSystem();

  InstanceUnit& Owner() const { return owner; }
  int32_t Count() const { return unitList.Count(); }
  int32_t Capacity() const { return m_Capacity; }
  virtual bool Contains(const InstanceUnit& unit) const;
  virtual bool ContainsID(uint32_t id) const;

  // The damage taken is the hate gained.
  virtual Ref<HateInfo> OnHitted(InstanceUnit& attacker, AttackSource& source, int32_t reduceHP);
  // Sorts only for a value other than 0. The sum stops at the bounds of 32 bits.
  virtual Ref<HateInfo> Add(InstanceUnit& unit, AttackReason reason, int32_t hateValue);
  virtual void Remove(InstanceUnit& unit);
  // Everybody stays, with no hate.
  virtual void Reset();
  virtual void Clear();
  virtual void Sort();
  // Once a step. When its interval is over: sorts, cuts to the capacity but for whom the owner fights, and drops those
  // that are not active.
  virtual void Update();

  // Both rely on the last sort, and drop the units on their way that have left the zone or are not active.
  virtual InstanceUnit* GetHated();
  virtual int32_t GetHateList(ArrayList<Ref<HateInfo>>& list);
  // The most hated of those that suit.
  InstanceUnit* FindHated(FunctionRef<bool(InstanceUnit&)> suits);

  // Empties it without the hooks.
  void ReleaseReferences();

 protected:
  virtual void onTargetAdded(HateInfo&, AttackReason, int32_t /*hateValue*/) {}
  virtual void onTargetRemoved(HateInfo&) {}
  // Negative when x goes first.
  virtual int32_t Compare(const HateInfo& x, const HateInfo& y) const;

 private:
  void RemoveAt(int32_t index);
  void DropInactive();

  InstanceUnit& owner;
  TimeInterval m_Timer;
  const int32_t m_Capacity;
  ArrayList<Ref<HateInfo>> unitList;
  HashMap<uint32_t, Ref<HateInfo>> unitMap;
};

class SimpleHateSystem : public HateSystem {
 public:
  using HateSystem::HateSystem;
};

// Hates the nearest most. Squared distances that differ by less than 1 count as equal.
class SimpleDistanceHateSystem : public HateSystem {
 public:
  using HateSystem::HateSystem;
  InstanceUnit* GetHated() override;

 protected:
  int32_t Compare(const HateInfo& x, const HateInfo& y) const override;
};

}  // namespace QuarnCore::Game3D::Host
