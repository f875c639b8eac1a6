/*
 * Looks templates up by id for one unit: first among copies prepared from its owner's functions,
 * then among the zone's templates. RefreshFuncTables builds a whole new set of copies in place of
 * the former one, and before its first call there is no set, so lookups go straight to the zone.
 * The set keeps one map for each kind of template, and the getters pick theirs by type.
 */
#include "zone/host/unit/unit_cartridge.h"

#include <tuple>

#include "core/arrays/array_utils.h"
#include "data/functions/func_data_manager.h"
#include "zone/data/templates/template_manager.h"
#include "zone/host/unit/instance_unit.h"

namespace QuarnCore::Game3D::Host {

// The copies of the templates that an owner's functions touch, by kind and id.
class UnitCartridgeMeta {
 public:
  UnitCartridgeMeta(const Zone::TemplateManager& templates, const Ref<HashMap<Text, int32_t>>& ownerFuncs) {
    // Without functions the maps stay empty and each lookup falls through to the zone, so
    // gathering all the templates is spared.
    if (!ownerFuncs || ownerFuncs->Count() == 0) return;
    Functions::Templates all;
    for (const auto& data : templates.AllTemplates(true)) all.Add(data);
    Functions::TemplatesByType prepared;
    Functions::Instance().FillTemplates(*ownerFuncs, all, prepared);
    // Runs Take once for each map of the tuple, so a further kind of template is filled as soon as
    // its map is added there.
    std::apply([&](auto&... maps) { (Take(prepared, maps), ...); }, maps_);
  }

  // None also without an overlay.
  template <class T>
  static Ref<T> Find(const std::unique_ptr<UnitCartridgeMeta>& meta, int32_t id) {
    // The map is chosen by its type alone, so a kind may stand in the tuple only once; a second
    // map of it would not compile.
    return meta ? std::get<Map<T>>(meta->maps_).Get(id) : nullptr;
  }

 private:
  using Functions = FuncData::FuncDataManager;
  template <class T>
  using Map = HashMap<int32_t, Ref<T>>;

  template <class T>
  static void Take(const Functions::TemplatesByType& prepared, Map<T>& map) {
    const auto* copies = prepared.Find(&TypeOf<T>());
    if (!copies) return;
    for (const auto& entry : *copies) {
      // An entry that is not a T is skipped by the cast.
      if (const Ref<T> copy = std::dynamic_pointer_cast<T>(entry.Value)) map.Put(copy->TemplateID(), copy);
    }
  }

  std::tuple<Map<UnitInfo>, Map<SkillTemplate>, Map<SpellTemplate>, Map<BuffTemplate>, Map<AuraTemplate>,
             Map<ItemTemplate>, Map<Zone::UnitEventTemplate>>
      maps_;
};

UnitCartridge::UnitCartridge(InstanceUnit& owner) : owner_(owner) {}
// Defined here because deleting Meta needs the complete UnitCartridgeMeta, which the header only
// declares.
UnitCartridge::~UnitCartridge() = default;

void UnitCartridge::RefreshFuncTables(const Ref<HashMap<Text, int32_t>>& ownerFuncs) {
  // The new set is complete before the old one is released, so a throw while it is built leaves
  // the old one in use.
  Meta = std::make_unique<UnitCartridgeMeta>(*owner_.Templates(), ownerFuncs);
}

Ref<UnitInfo> UnitCartridge::GetUnit(int32_t id) const {
  const auto own = UnitCartridgeMeta::Find<UnitInfo>(Meta, id);
  return own ? own : owner_.Templates()->GetUnit(id);
}

Ref<SkillTemplate> UnitCartridge::GetSkill(int32_t id) const {
  const auto own = UnitCartridgeMeta::Find<SkillTemplate>(Meta, id);
  return own ? own : owner_.Templates()->GetSkill(id);
}

Ref<SpellTemplate> UnitCartridge::GetSpell(int32_t id) const {
  const auto own = UnitCartridgeMeta::Find<SpellTemplate>(Meta, id);
  return own ? own : owner_.Templates()->GetSpell(id);
}

Ref<BuffTemplate> UnitCartridge::GetBuff(int32_t id, int32_t /*level*/) const {
  const auto own = UnitCartridgeMeta::Find<BuffTemplate>(Meta, id);
  return own ? own : owner_.Templates()->GetBuff(id);
}

Ref<AuraTemplate> UnitCartridge::GetAura(int32_t id) const {
  const auto own = UnitCartridgeMeta::Find<AuraTemplate>(Meta, id);
  return own ? own : owner_.Templates()->GetAura(id);
}

Ref<ItemTemplate> UnitCartridge::GetItem(int32_t id) const {
  const auto own = UnitCartridgeMeta::Find<ItemTemplate>(Meta, id);
  return own ? own : owner_.Templates()->GetItem(id);
}

Ref<Zone::UnitEventTemplate> UnitCartridge::GetUnitEvent(int32_t id) const {
  const auto own = UnitCartridgeMeta::Find<Zone::UnitEventTemplate>(Meta, id);
  // A prepared copy is handed out itself, so its callers share one object; only the zone's
  // template is cloned.
  return own ? own : CUtils::TryClone(owner_.Templates()->GetUnitEvent(id));
}

}  // namespace QuarnCore::Game3D::Host
