#pragma once

#include <memory>
#include <string>

#include "core/in_force.h"
#include "zone/host/zone/add_records.h"
#include "zone/host/zone/post_channel.h"

namespace QuarnCore::Game3D::Host {

class HateSystem;
class InstanceAttributes;
class IQuestAdapter;
class IVirtualUnit;
class IZoneNodeServer;
class UnitCartridge;
class ZoneNode;
struct ZoneNodeConfig;
class ZoneSpaceDivision;

// Makes everything of a zone whose kind a game could want to change. A game changes the rules by deriving a factory
// and making it at start-up, before other threads run zones.
class ZoneHostFactory : public Replaceable<ZoneHostFactory> {
 public:
  // Without another, a SimpleZoneHostFactory.
  static ZoneHostFactory& Factory();
  // The folder of the scenes' terrain files, shared with the client's mirror; the current directory unless one was set.
  static std::string GameEditorRoot();
  static void SetGameEditorRoot(std::string root);

  virtual void BindLogger(const Ref<Log::Logger>&) {}

  // ---- For a battle server ----

  using NodeMaker = Ref<ZoneNode> (*)(Ref<IZoneNodeServer>, Ref<Editor::EditorTemplates>, const ZoneNodeConfig&);
  // Nodes lie in a higher folder, whose StartZoneNode calls this. Until then asking for one is an error.
  static void InstallNodeMaker(NodeMaker maker);
  virtual Ref<ZoneNodeConfig> GetServerConfig();
  virtual Ref<ZoneNode> CreateServerZoneNode(Ref<IZoneNodeServer> server, Ref<Editor::EditorTemplates> data_root,
                                             const ZoneNodeConfig& cfg);

  // ---- For a zone ----

  // Seeded with the millisecond of the wall clock.
  virtual Ref<EditorScene> CreateEditorScene(const Ref<Editor::EditorTemplates>& dataRoot,
                                             const Ref<Editor::SceneData>& data);
  // A file that can't be loaded is an error.
  virtual Ref<VoxelWorld> CreateVoxelWorld(InstanceZone& owner, const Editor::SceneData& data,
                                           const Editor::EditorTemplates& dataRoot);
  virtual std::unique_ptr<ZoneSpaceDivision> CreateSpaceDivision(InstanceZone& zone);
  virtual std::unique_ptr<IPostChannel> CreateChannel(IPostChannel::Audience owner);
  virtual Ref<IFormula> CreateFormula(InstanceZone& zone) = 0;
  virtual Ref<IQuestAdapter> CreateQuestAdapter(InstanceZone& zone) = 0;
  // May be none.
  virtual Ref<ObjectAoiStatus> CreateAOI(InstancePlayer* player) = 0;

  // ---- Its objects; none refuses one ----

  // Of the kind that the template's type names.
  virtual Ref<InstanceUnit> CreateUnit(InstanceZone& zone, const AddUnit& add);
  virtual Ref<InstanceSpell> CreateSpell(InstanceZone& zone, const AddSpell& add);
  virtual Ref<InstanceItem> CreateItem(InstanceZone& zone, const AddItem& add);

  // ---- For a unit ----

  virtual std::unique_ptr<HateSystem> CreateHateSystem(InstanceUnit& owner) = 0;
  virtual std::unique_ptr<UnitCartridge> CreateCartridge(InstanceUnit& owner);
  virtual Ref<IVirtualUnit> CreateUnitVirtual(InstanceUnit&) { return nullptr; }
  virtual Ref<SkillState> CreateUnitSkillState(InstanceUnit& owner, const Ref<SkillTemplate>& data,
                                               const Ref<Zone::LaunchSkill>& launch);
  virtual Ref<BuffState> CreateUnitBuffState(InstanceUnit& owner, const AddBuff& add);
  virtual Ref<AuraState> CreateUnitAuraState(InstanceUnit& owner, const Ref<AuraTemplate>& data, int32_t level,
                                             int32_t fromSkillID);

  // ---- For a region ----

  // None for other records and other owners.
  virtual Ref<Ability> CreateAbility(const Ref<Editor::AbilityData>& data, InstanceAttributes& owner);
  virtual Ref<Ability> CreateSpawnUnit(const Ref<Editor::SpawnUnitAbilityData>& data, ZoneRegion& region);
  virtual Ref<Ability> CreateSpawnItem(const Ref<Editor::SpawnItemAbilityData>& data, ZoneRegion& region);
  virtual Ref<Ability> CreateUnitTransport(const Ref<Editor::UnitTransportAbilityData>& data, ZoneRegion& region);
  virtual Ref<Ability> CreateSceneTransport(const Ref<Editor::SceneTransportAbilityData>& data, ZoneRegion& region);

 protected:
  // Sets the root.
  explicit ZoneHostFactory(std::string editorRoot);
  struct KeepRoot {};
  explicit ZoneHostFactory(KeepRoot) {}
};

// Plain combat rules, no quests, no area-of-interest groups.
class SimpleZoneHostFactory : public ZoneHostFactory {
 public:
  // With the current directory for a root.
  SimpleZoneHostFactory();
  explicit SimpleZoneHostFactory(std::string editorRoot) : ZoneHostFactory(std::move(editorRoot)) {}

  Ref<IFormula> CreateFormula(InstanceZone& zone) override;
  Ref<IQuestAdapter> CreateQuestAdapter(InstanceZone& zone) override;
  Ref<ObjectAoiStatus> CreateAOI(InstancePlayer*) override { return nullptr; }
  std::unique_ptr<HateSystem> CreateHateSystem(InstanceUnit& owner) override;

 protected:
  explicit SimpleZoneHostFactory(KeepRoot root) : ZoneHostFactory(root) {}
};

}  // namespace QuarnCore::Game3D::Host
