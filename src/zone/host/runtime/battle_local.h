#pragma once

#include "zone/host/runtime/editor_scene.h"
#include "zone/mirror/driver/abstract_battle.h"

namespace QuarnCore::Game3D::Host {

// Joins a zone in this process to the client's mirror of it, as a network would.
class BattleLocal : public Slave::AbstractBattle, public InstanceZoneListener {
 public:
  virtual EditorScene& Zone() const = 0;
  const Ref<Editor::SceneData>& SceneData() const { return Zone().Data(); }

  bool IsNet() const override { return false; }
  int64_t RecvPackages() const override { return mRecvPack; }
  int64_t SendPackages() const override { return mSendPack; }
  Ref<ZoneServer::KickedByServerNotifyB2C> KickMessage() const override { return nullptr; }

  // The zone handles it at its next step.
  void SendAction(const Ref<GameData::Zone::Action>& action) override;
  void OnEventHandler(const EventQueue& events) override;

 protected:
  explicit BattleLocal(Ref<Editor::EditorTemplates> dataRoot);
  void HandToLayer(const Ref<GameData::Zone::Event>& evt);
  void Disposing() override;

 private:
  int64_t mRecvPack = 0;
  int64_t mSendPack = 0;
  Ref<InstanceUnit> mSender;
};

// One that owns its zone, built from a scene.
class BattleLocalPlay : public BattleLocal {
 public:
  BattleLocalPlay(const Ref<Editor::EditorTemplates>& dataRoot, const Ref<Editor::SceneData>& scene);
  ~BattleLocalPlay() override;

  EditorScene& Zone() const final { return Required(mZone.get()); }

  // Places the actor at the start region of the force, or else at the first that takes it. None when none does.
  InstancePlayer* InitStartRegions(int32_t force, int32_t actorTemplateID);
  // A template of 0 is the region's test actor.
  InstancePlayer* InitStartRegion(const Editor::RegionData& startRegion, int32_t actorTemplateID);

 protected:
  void Disposing() override;

 private:
  void DropZone();

  Ref<EditorScene> mZone;
};

// A battle of one player. Each frame is one step of the zone; the first places the actor.
class BattleLocalPlaySingle : public BattleLocalPlay {
 public:
  BattleLocalPlaySingle(const Ref<Editor::EditorTemplates>& dataRoot, const Ref<Editor::SceneData>& scene,
                        int32_t force, int32_t actorTemplateID);

  void Update() override;
};

}  // namespace QuarnCore::Game3D::Host
