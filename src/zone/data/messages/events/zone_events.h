/*
 * Declares the events that report a change to the zone itself, which is why none of them holds an
 * object id. Each is a plain record on top of ZoneEvent, built either with its values in one go or
 * empty, so that reading can fill it. The constructors take their arguments by value and move them
 * into the fields.
 */
#pragma once

#include "zone/data/messages/message.h"

// What happens to the zone as a whole. Names are those that the scene's editor gave.
namespace QuarnCore::GameData::Zone {

struct DoScriptEvent : ZoneEvent {
  Text ScriptFileName;

  DoScriptEvent() = default;
  explicit DoScriptEvent(Text fileName) : ScriptFileName(std::move(fileName)) {}
  QUARN_STREAMED(DoScriptEvent);
};

struct ScriptCommandEvent : ZoneEvent {
  Text message;

  ScriptCommandEvent() = default;
  // Outside the parentheses the name means the member, inside them the parameter, which is spent
  // after the move.
  explicit ScriptCommandEvent(Text message) : message(std::move(message)) {}
  QUARN_STREAMED(ScriptCommandEvent);
};

struct GameOverEvent : ZoneEvent {
  Text message;
  uint8_t WinForce = 0;
  // Null when the end of the game carries no further data, which is the constructor's default.
  Ref<IO::IExternalizable> ExtandData;

  GameOverEvent() = default;
  GameOverEvent(uint8_t winForce, Text message, Ref<IO::IExternalizable> extandData = nullptr)
      : message(std::move(message)), WinForce(winForce), ExtandData(std::move(extandData)) {}
  QUARN_STREAMED(GameOverEvent);
};

struct DecorationChangedEvent : ZoneEvent {
  Text Name;
  bool Enable = false;

  DecorationChangedEvent() = default;
  DecorationChangedEvent(Text name, bool enable) : Name(std::move(name)), Enable(enable) {}
  QUARN_STREAMED(DecorationChangedEvent);
};

struct SyncEnvironmentVarEvent : ZoneEvent {
  Text Key;
  // Held as Any because variables differ in type.
  Any Value;

  SyncEnvironmentVarEvent() = default;
  SyncEnvironmentVarEvent(Text key, Any value) : Key(std::move(key)), Value(std::move(value)) {}
  QUARN_STREAMED(SyncEnvironmentVarEvent);
};

struct ChangeBGMEvent : ZoneEvent {
  Text FileName;

  ChangeBGMEvent() = default;
  explicit ChangeBGMEvent(Text fileName) : FileName(std::move(fileName)) {}
  QUARN_STREAMED(ChangeBGMEvent);
};

struct FlagTagChangedEvent : ZoneEvent {
  Text Name;
  Text Tag;

  FlagTagChangedEvent() = default;
  FlagTagChangedEvent(Text name, Text tag) : Name(std::move(name)), Tag(std::move(tag)) {}
  QUARN_STREAMED(FlagTagChangedEvent);
};

}  // namespace QuarnCore::GameData::Zone
