/*
 * Declares a factory whose products add no fields to the game's records, and the template that
 * lets those products be cloned. Each property class passes itself and its interface to
 * SimpleProperties, whose CloneObject can then create the exact class, so none has to write its
 * own. A clone takes over the function table and nothing else.
 */
#pragma once

#include "zone/data/factory/zone_data_factory.h"

namespace QuarnCore::GameData::Simple {

// The factory of a game that adds nothing to the records.
class SimpleDataFactory : public ZoneDataFactory {
 public:
  using ZoneDataFactory::ZoneDataFactory;

  // These ten are the base's pure virtual methods. CreateEditorTemplates and CreateWayPointAstar
  // keep the base's behaviour.
  Ref<ICommonConfig> CreateCommonCFG() override;
  Ref<IUnitProperties> CreateUnitProperties() override;
  Ref<IAttackProperties> CreateAttackProperties() override;
  Ref<IBuffProperties> CreateBuffProperties() override;
  Ref<IItemProperties> CreateItemProperties() override;
  Ref<ISkillProperties> CreateSkillProperties() override;
  Ref<ISpellProperties> CreateSpellProperties() override;
  Ref<ISceneProperties> CreateSceneProperties() override;
  Ref<IAuraProperties> CreateAuraProperties() override;
  Ref<IEffectProperties> CreateEffectProperties() override;
};

// Does not use SimpleProperties, since a config has no FuncID to copy.
struct SimpleCFG : ICommonConfig {
  QUARN_DESCRIBED(SimpleCFG);
};

// A copy that shares nothing with the table, not even the entries of its fields.
Ref<FuncData::FuncTable> CopyWhole(const Ref<FuncData::FuncTable>& table);

// Properties that hold their function table alone.
template <class Self, class Interface>
struct SimpleProperties : Interface {
  // Starts from a new Self and fills in FuncID alone. A class that gains a field must copy it as
  // well, or its clones will hold the default.
  Ref<Object> CloneObject() const override {
    Ref<Object> copy = CreateObject<Self>();
    // The cast is valid because the object was created as Self just above. Assigning the Ref
    // directly would leave both objects sharing one table. FuncID comes from a base that depends
    // on a template parameter, so it is only found through this->.
    static_cast<Self&>(*copy).FuncID = CopyWhole(this->FuncID);
    return copy;
  }
};

// Being final matters for cloning: a class derived from this one would otherwise be cloned as a
// SimpleUnitProperties and lose its own part.
struct SimpleUnitProperties final : SimpleProperties<SimpleUnitProperties, IUnitProperties> {
  QUARN_DESCRIBED(SimpleUnitProperties);
};
struct SimpleAttackProperties final : SimpleProperties<SimpleAttackProperties, IAttackProperties> {
  QUARN_DESCRIBED(SimpleAttackProperties);
};
struct SimpleBuffProperties final : SimpleProperties<SimpleBuffProperties, IBuffProperties> {
  QUARN_DESCRIBED(SimpleBuffProperties);
};
struct SimpleItemProperties final : SimpleProperties<SimpleItemProperties, IItemProperties> {
  QUARN_DESCRIBED(SimpleItemProperties);
};
struct SimpleSkillProperties final : SimpleProperties<SimpleSkillProperties, ISkillProperties> {
  QUARN_DESCRIBED(SimpleSkillProperties);
};
struct SimpleSpellProperties final : SimpleProperties<SimpleSpellProperties, ISpellProperties> {
  QUARN_DESCRIBED(SimpleSpellProperties);
};
struct SimpleSceneProperties final : SimpleProperties<SimpleSceneProperties, ISceneProperties> {
  QUARN_DESCRIBED(SimpleSceneProperties);
};
struct SimpleAuraProperties final : SimpleProperties<SimpleAuraProperties, IAuraProperties> {
  QUARN_DESCRIBED(SimpleAuraProperties);
};
struct SimpleEffectProperties final : SimpleProperties<SimpleEffectProperties, IEffectProperties> {
  QUARN_DESCRIBED(SimpleEffectProperties);
};

}  // namespace QuarnCore::GameData::Simple
