/*
 * Keeps a player's quest records in one map, keyed by quest ID. The requests go to the zone's
 * quest system and leave the map alone themselves. What the system confirms comes back through the
 * last three functions, which add, remove or alter a record and return it, or null when there is
 * nothing to act on.
 */
#include "zone/host/kinds/player/instance_player.h"
#include "zone/host/zone/instance_zone.h"

namespace QuarnCore::Game3D::Host {

void InstancePlayer::InitQuestData(const ArrayList<Ref<Data::QuestData>>& quests) {
  for (const Ref<Data::QuestData>& data : quests) {
    // A record without an ID is skipped: GetQuest refuses a null ID, so it could not be found
    // again.
    if (data->QuestID) mQuests.Put(data->QuestID, data);
  }
}

Ref<Data::QuestData> InstancePlayer::GetQuest(const Text& quest) const {
  return quest ? mQuests.Get(quest) : nullptr;
}

bool InstancePlayer::IsQuestAccepted(const Text& quest) const {
  const Ref<Data::QuestData> data = GetQuest(quest);
  return data && data->State == Data::QuestState::Accepted;
}

Text InstancePlayer::GetQuestStatus(const Text& quest, const Text& key) const {
  const Ref<Data::QuestData> data = GetQuest(quest);
  // An unknown quest and a null key both give a default Text, so a caller cannot tell them apart
  // here.
  return data && key ? data->Attributes.Get(*key) : Text();
}

// ---- Requests to the quest system ----

void InstancePlayer::DoAcceptQuest(const Text& quest, const Text& args) {
  Parent().Quests().doAcceptQuest(*this, quest, args);
}

void InstancePlayer::DoCommitQuest(const Text& quest, const Text& args) {
  Parent().Quests().doCommitQuest(*this, quest, args);
}

void InstancePlayer::DoDropQuest(const Text& quest, const Text& args) {
  Parent().Quests().doDropQuest(*this, quest, args);
}

void InstancePlayer::DoUpdateQuestStatus(const Text& quest, const Text& key, const Text& value) {
  Parent().Quests().doUpdateQuestStatus(*this, quest, key, value);
}

// ---- What it has confirmed ----

Ref<Data::QuestData> InstancePlayer::doQuestAccepted(const Text& quest) {
  // An empty ID is refused as well as a null one. The new record starts with no attributes copied
  // from an earlier one of the same quest.
  if (!quest || quest->empty()) return nullptr;
  auto data = New<Data::QuestData>(quest);
  data->State = Data::QuestState::Accepted;
  mQuests.Put(quest, data);
  return data;
}

Ref<Data::QuestData> InstancePlayer::CloseQuest(const Text& quest, Data::QuestState state) {
  const Ref<Data::QuestData> data = GetQuest(quest);
  if (!data) return nullptr;
  // Once removed, a second close of the same quest returns null. The local reference keeps the
  // record alive for the caller, who reads the final state from it.
  mQuests.Remove(quest);
  data->State = state;
  return data;
}

Ref<Data::QuestData> InstancePlayer::doQuestStatusChanged(const Text& quest, const Text& key, const Text& value) {
  const Ref<Data::QuestData> data = GetQuest(quest);
  // With a null key nothing is written, yet the record is still returned, so a non-null result
  // does not prove a change.
  if (data && key) data->Attributes.Put(*key, value);
  return data;
}

}  // namespace QuarnCore::Game3D::Host
