#pragma once

#include "zone/host/vocabulary.h"

namespace QuarnCore::Game3D::Host {

// The bridge between a zone and the quest system outside it. The zone asks for a change with a Do operation; the quest
// system confirms one, from any thread, with a handler, and the player has it in the next step.
class IQuestAdapter {
 public:
  explicit IQuestAdapter(InstanceZone& zone) : mZone(zone) {}
  virtual ~IQuestAdapter() = default;

  InstanceZone& Zone() const { return mZone; }

  virtual void OnQuestAcceptedHandler(const Text& playerUUID, const Text& quest);
  virtual void OnQuestCommittedHandler(const Text& playerUUID, const Text& quest);
  virtual void OnQuestDroppedHandler(const Text& playerUUID, const Text& quest);
  virtual void OnQuestStatusChangedHandler(const Text& playerUUID, const Text& quest, const Text& key,
                                           const Text& value);

  virtual void DoAcceptQuest(const Text& playerUUID, const Text& quest, const Text& args) = 0;
  virtual void DoCommitQuest(const Text& playerUUID, const Text& quest, const Text& args) = 0;
  virtual void DoDropQuest(const Text& playerUUID, const Text& quest, const Text& args) = 0;
  virtual void DoUpdateQuestStatus(const Text& playerUUID, const Text& quest, const Text& key, const Text& value) = 0;
  virtual void Dispose() {}

 private:
  InstanceZone& mZone;
};

// The zone's side of that bridge.
class ZoneQuests {
 public:
  explicit ZoneQuests(InstanceZone& zone) : zone_(zone) {}

  // From any thread. Nothing happens for a player who is not in the zone by the next step.
  void gs_OnQuestAccepted(const Text& playerUUID, const Text& quest);
  void gs_OnQuestCommitted(const Text& playerUUID, const Text& quest);
  void gs_OnQuestDropped(const Text& playerUUID, const Text& quest);
  void gs_OnQuestStatusChanged(const Text& playerUUID, const Text& quest, const Text& key, const Text& value);

  void doAcceptQuest(InstancePlayer& player, const Text& quest, const Text& args);
  void doCommitQuest(InstancePlayer& player, const Text& quest, const Text& args);
  void doDropQuest(InstancePlayer& player, const Text& quest, const Text& args);
  void doUpdateQuestStatus(InstancePlayer& player, const Text& quest, const Text& key, const Text& value);

 private:
  void QueueFor(const Text& playerUUID, std::function<void(InstancePlayer&)> change);

  InstanceZone& zone_;
};

}  // namespace QuarnCore::Game3D::Host
