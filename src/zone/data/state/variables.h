#pragma once

#include "core/collections/hash_map.h"
#include "reflection/type.h"

// What zones and units remember for their scripts.
namespace QuarnCore::GameData::Data {

struct EnvironmentVar {
  // For the whole process: every variable counts as SyncToClient.
  static inline bool ALWAYS_SYNC_ENVIRONMENT_VAR = false;

  Text Key;
  bool SyncToClient;
  Any Value;

  EnvironmentVar(Text key, bool syncToClient, Any value)
      : Key(std::move(key)), SyncToClient(syncToClient), Value(std::move(value)) {}
};

enum class QuestState : uint8_t { Uncharted = 0, Accepted = 1, Commited = 2 };
QUARN_DESCRIBED_ENUM(QuestState);

struct QuestData {
  Text QuestID;
  QuestState State = QuestState::Uncharted;
  HashMap<std::string, Text> Attributes;

  explicit QuestData(Text questID) : QuestID(std::move(questID)) {}
};

}  // namespace QuarnCore::GameData::Data
