#pragma once

#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

namespace ZoneEditor {
class ZoneEventTriggerCollection;
}

// A zone as the editor's scene describes it: its flags, items and units, their abilities, its variables and its
// scripts. Every battle runs in one, made by the host's factory.
//
// A flag name that is used twice, a way point whose successor is missing and more units than the scene allows are
// errors of its creation. Units and items without a template are left out.
class EditorScene : public InstanceZone {
 public:
  EditorScene(Ref<Editor::EditorTemplates> dataRoot, Ref<Editor::SceneData> data, int32_t randomSeed);
  ~EditorScene() override;

  // ---- Where players start, by force ----

  ZoneRegion* GetEditStartRegion(int32_t force) const { return mStartRegions.Get(force); }
  void GetEditStartRegions(ArrayList<std::pair<int32_t, ZoneRegion*>>& list) const;
  // Only those that are enabled.
  void ForEachEditStartRegions(FunctionRef<void(int32_t force, ZoneRegion&)> action) const;
  bool TryGetTestRegion(Ref<Editor::RegionData>& region, Ref<Editor::PlayerStartAbilityData>& start,
                        IRandom* random) const;
  bool TryGetTestUnit(Ref<Editor::RegionData>& region, Ref<Editor::PlayerStartAbilityData>& start, Ref<UnitInfo>& info,
                      IRandom* random) const;

  // Switches the scene's script of that name, if there is one.
  void SetEnableEditEvent(const Text& eName, bool val);

  QUARN_DESCRIBED(EditorScene);

 protected:
  void Init() override;
  void Disposing() override;

  // Before anything is added.
  virtual void OnBeginInit() {}
  virtual void AddEditRegion(const Ref<Editor::RegionData>& data);
  virtual void AddEditPoint(const Ref<Editor::PointData>& data);
  virtual void AddEditDecoration(const Ref<Editor::DecorationData>& data);
  virtual void AddEditArea(const Ref<Editor::AreaData>& data);
  virtual void AddEditItem(const Editor::ItemData& data);
  virtual void AddEditUnit(const Editor::UnitData& data);
  // When everything is there.
  virtual void BindEditAbility(const Ref<Editor::SceneObjectData>& data);
  virtual void InitEditPoint(const Editor::PointData& data);
  virtual void InitEditRegion(const Editor::RegionData& data);
  virtual void InitEditArea(const Editor::AreaData& data);

 private:
  void SyncSceneLevel();
  void AddSceneObjects();
  void AddEditFlag(const Ref<InstanceFlag>& flag);
  void BindAbilities();
  void BindZoneVars();

  Ref<ZoneEditor::ZoneEventTriggerCollection> mZoneEvents;
  HashMap<int32_t, ZoneRegion*> mStartRegions;
};

}  // namespace QuarnCore::Game3D::Host
