/*
 * Carries quest changes between the quest system and the players of a zone. A confirmation enters
 * through an adapter handler, goes to the matching gs_ method and becomes a queued zone task, so
 * the player and the zone's events are touched when the zone runs that task, not on the caller's
 * thread. Requests go the other way at once: the do methods hand the player's UUID to the adapter
 * and change nothing on the player themselves.
 */
#include "zone/host/zone/quest_adapter.h"

#include "zone/host/kinds/player/instance_player.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

// The handlers only forward, so an override in a derived adapter has to call this one, or the gs_
// method itself, for the change to reach the player.
void IQuestAdapter::OnQuestAcceptedHandler(const Text& playerUUID, const Text& quest) {
  mZone.Quests().gs_OnQuestAccepted(playerUUID, quest);
}
void IQuestAdapter::OnQuestCommittedHandler(const Text& playerUUID, const Text& quest) {
  mZone.Quests().gs_OnQuestCommitted(playerUUID, quest);
}
void IQuestAdapter::OnQuestDroppedHandler(const Text& playerUUID, const Text& quest) {
  mZone.Quests().gs_OnQuestDropped(playerUUID, quest);
}
void IQuestAdapter::OnQuestStatusChangedHandler(const Text& playerUUID, const Text& quest, const Text& key,
                                                const Text& value) {
  mZone.Quests().gs_OnQuestStatusChanged(playerUUID, quest, key, value);
}

// The UUID is copied and looked up when the task runs, not when it is queued, so no reference to
// the player has to stay valid in between.
void ZoneQuests::QueueFor(const Text& playerUUID, std::function<void(InstancePlayer&)> change) {
  zone_.queueTask([playerUUID, change = std::move(change)](InstanceZone& zone) {
    if (InstancePlayer* player = zone.Objects().GetPlayerByUUID(playerUUID)) change(*player);
  });
}

// The events are raised while the player has the quest.

void ZoneQuests::gs_OnQuestAccepted(const Text& playerUUID, const Text& quest) {
  QueueFor(playerUUID, [this, quest](InstancePlayer& player) {
    player.doQuestAccepted(quest);
    zone_.OnQuestAccepted(player, quest);
  });
}

void ZoneQuests::gs_OnQuestCommitted(const Text& playerUUID, const Text& quest) {
  // Commit and drop tell the zone before they change the player, the reverse of accept. Swapping
  // the two lines would show handlers a player whose quest is already settled.
  QueueFor(playerUUID, [this, quest](InstancePlayer& player) {
    zone_.OnQuestCommitted(player, quest);
    player.doQuestCommitted(quest);
  });
}

void ZoneQuests::gs_OnQuestDropped(const Text& playerUUID, const Text& quest) {
  QueueFor(playerUUID, [this, quest](InstancePlayer& player) {
    zone_.OnQuestDropped(player, quest);
    player.doQuestDropped(quest);
  });
}

void ZoneQuests::gs_OnQuestStatusChanged(const Text& playerUUID, const Text& quest, const Text& key,
                                         const Text& value) {
  // The texts are captured by value because the caller's references may be gone when the task
  // runs.
  QueueFor(playerUUID, [this, quest, key, value](InstancePlayer& player) {
    player.doQuestStatusChanged(quest, key, value);
    zone_.OnQuestStatusChanged(player, quest, key, value);
  });
}

void ZoneQuests::doAcceptQuest(InstancePlayer& player, const Text& quest, const Text& args) {
  zone_.QuestAdapter().DoAcceptQuest(player.PlayerUUID(), quest, args);
}
void ZoneQuests::doCommitQuest(InstancePlayer& player, const Text& quest, const Text& args) {
  zone_.QuestAdapter().DoCommitQuest(player.PlayerUUID(), quest, args);
}
void ZoneQuests::doDropQuest(InstancePlayer& player, const Text& quest, const Text& args) {
  zone_.QuestAdapter().DoDropQuest(player.PlayerUUID(), quest, args);
}
void ZoneQuests::doUpdateQuestStatus(InstancePlayer& player, const Text& quest, const Text& key, const Text& value) {
  zone_.QuestAdapter().DoUpdateQuestStatus(player.PlayerUUID(), quest, key, value);
}

}  // namespace QuarnCore::Game3D::Host
