#pragma once

#include "core/collections/hash_map.h"
#include "zone/data/helpers/attributes_object.h"
#include "zone/host/vocabulary.h"

namespace QuarnCore::Game3D::Host {

// The base of the zone and of all that is in it: named attributes, which last as long as the object, and abilities.
class InstanceAttributes : public Object,
                           public Helper::AttributesObject,
                           public virtual GameData::Instance::IZoneAttributes {
 public:
  ~InstanceAttributes() override;

  bool IsAttribute(const Text& key) const final;
  void SetAttribute(const Text& key, Any value) final;
  Any RemoveAttribute(const Text& key) final;
  Any GetAttribute(const Text& key) const final;
  using IZoneAttributes::GetAttributeAs;

  // Starts the ability that the factory makes of the record; none when it makes none.
  Ref<Ability> AddAbility(const Ref<Editor::AbilityData>& data);
  template <class Records>
  void AddAbilities(const Records& records) {
    for (const auto& data : records) AddAbility(data);
  }
  // Those made from records of the class Record.
  template <class Record>
  int32_t GetAbilities(ArrayList<Ref<Ability>>& list) const {
    const Abilities* found = mAbilities.Find(&TypeOf<Record>());
    if (found) list.AddRange(*found);
    return found ? found->Count() : 0;
  }
  template <class Record>
  Ref<Ability> GetAbility() const {
    const Abilities* found = mAbilities.Find(&TypeOf<Record>());
    return found ? (*found)[0] : nullptr;
  }

  QUARN_DESCRIBED(InstanceAttributes);

 protected:
  InstanceAttributes();
  void Disposing() override;
  // What a member object of the derived class answers, as a property that scripts can read by name.
  template <auto part, auto getter>
  auto Part() const {
    return [this]<class Owner, class Member>(Member Owner::*member) {
      return ((static_cast<const Owner*>(this)->*member).*getter)();
    }(part);
  }
  // Drops the abilities, and what attributes hold of other objects.
  void ReleaseAttributes();

 private:
  using Abilities = ArrayList<Ref<Ability>>;
  HashMap<const Type*, Abilities> mAbilities;
};

}  // namespace QuarnCore::Game3D::Host
