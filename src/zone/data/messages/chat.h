/*
 * Holds the data of chat lines and speech bubbles as messages. ChatAction names one target player,
 * and ChatEvent has room for sender, receiver and force; both use the same ChatMessageType to tell
 * whom the line is for.
 */
#pragma once

#include "zone/data/messages/message.h"

namespace QuarnCore::GameData::Zone {

// A new kind must also be placed in the conditions of ChatEvent's body, or none of the sender,
// receiver and force fields travel for it.
enum class ChatMessageType : uint8_t {
  SystemToAll = 0,
  SystemToForce = 1,
  SystemToPlayer = 2,
  PlayerToAll = 3,
  PlayerToForce = 4,
  PlayerToPlayer = 5,
};
QUARN_DESCRIBED_ENUM(ChatMessageType);

struct ChatAction : ObjectAction {
  ChatMessageType To = ChatMessageType::SystemToAll;
  Text Message;
  Text TargetPlayerUUID;

  using ObjectAction::ObjectAction;
  QUARN_STREAMED(ChatAction);
};

// Of the last three fields only those travel that `To` has a use for.
struct ChatEvent : ZoneEvent {
  ChatMessageType To = ChatMessageType::SystemToAll;
  Text Message;
  Text FromPlayerUUID;
  Text ToPlayerUUID;
  uint8_t Force = 0;

  ChatEvent() = default;
  explicit ChatEvent(ChatMessageType to) : To(to) {}
  QUARN_STREAMED(ChatEvent);
};

struct BubbleTalkEvent : ZoneEvent {
  struct TalkInfo : IO::IExternalizable {
    uint32_t TalkUnit = 0;  // 0 for narration
    Text TalkContent;
    Text TalkActionType;
    int32_t TalkDelayTimeMS = 0;
    int32_t TalkKeepTimeMS = 0;

    TalkInfo() = default;
    TalkInfo(uint32_t unit, Text content, Text actionType, int32_t delayTimeMS, int32_t keepTimeMS)
        : TalkUnit(unit),
          TalkContent(std::move(content)),
          TalkActionType(std::move(actionType)),
          TalkDelayTimeMS(delayTimeMS),
          TalkKeepTimeMS(keepTimeMS) {}
    QUARN_STREAMED(TalkInfo);
  };

  bool PauseBattle = false;
  // The list is made with the event, so a caller can add to it at once.
  Ref<ArrayList<Ref<TalkInfo>>> TalkInfos = New<ArrayList<Ref<TalkInfo>>>();

  QUARN_STREAMED(BubbleTalkEvent);
};

}  // namespace QuarnCore::GameData::Zone
