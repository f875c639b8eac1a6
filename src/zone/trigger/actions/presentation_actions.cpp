/*
 * Builds trigger actions whose result is an event or message handed to the zone or a unit. Chat
 * and bubble talk are node types of their own that assemble an event from several fields; effects,
 * message boxes, game over, scripts and music are declared through the catalogue with a short
 * body. The event switches come from one table and are the exception: they send nothing, and call
 * the group of the running event instead.
 */
#include "zone/data/messages/chat.h"
#include "zone/data/messages/events/object_events.h"
#include "zone/data/messages/events/unit_events.h"
#include "zone/data/messages/events/zone_events.h"
#include "zone/data/records/launch_effect.h"
#include "zone/trigger/bases/catalogue.h"

// The actions that speak to players, clients and the game server, and those that switch other events.
namespace QuarnCore::GameData::EventTrigger {
namespace {

// ---- Talk ----

struct SendChatMessage final : ZoneAbstractAction {
  Ref<StringValue> Message = Literal("你好世界!");
  Zone::ChatMessageType SendTo = Zone::ChatMessageType::SystemToAll;
  Ref<IntegerValue> ToForce = Literal(0);
  Ref<UnitValue> ToPlayer = Make<UnitValue, "NA">();

  QUARN_NODE(SendChatMessage) {
    d.Node("发送系统聊天消息", "场景", "发送聊天消息: \"{Message}\"");
    QUARN_FIELD(Message, "消息");
    QUARN_FIELD(SendTo, "消息类型");
    QUARN_FIELD(ToForce, DescAttribute("预计发送的阵营", "可选"));
    QUARN_FIELD(ToPlayer, DescAttribute("预计发送的单位", "可选"));
  }
  void DoAction(const ZoneScope& scope) const override {
    const SharedText text = scope.Value(Message);
    // An empty text sends nothing, and the targets are then not evaluated either.
    if (text.View().empty()) return;
    const auto chat = New<Zone::ChatEvent>(SendTo);
    chat->Message = *text;
    // Each optional target is evaluated only for the message type that needs it; for other types
    // the event keeps the field as it was made.
    if (SendTo == Zone::ChatMessageType::SystemToForce) {
      chat->Force = scope.Force(ToForce);
    } else if (SendTo == Zone::ChatMessageType::SystemToPlayer) {
      if (const auto player = scope.ValueAs<IZonePlayer>(ToPlayer)) chat->ToPlayerUUID = player->UUID();
    }
    scope.Zone().SendEvent(chat);
  }
};

// Gathers all lines of a talk into a single event, so the pause flag is given once for the whole
// talk.
struct BubbleTalk final : ZoneAbstractAction {
  struct TalkInfo final : Object {
    Ref<UnitValue> TalkUnit = Make<UnitValue, "NA">();
    bool IsNarrator = false;
    Text TalkContent;
    Text TalkActionType;
    int32_t TalkDelayTimeMS = 0;
    int32_t TalkKeepTimeMS = 0;

    QUARN_DESCRIBED(TalkInfo);
  };

  bool PauseBattle = false;
  NodeList<TalkInfo> Talks = NewList<TalkInfo>();

  QUARN_NODE(BubbleTalk) {
    d.Node("气泡聊天", "场景", "气泡聊天");
    QUARN_FIELD(PauseBattle, "是否暂停战斗");
    QUARN_FIELD(Talks, "内容", ListAttribute(Types<TalkInfo>));
  }
  void DoAction(const ZoneScope& scope) const override {
    const auto bubbles = New<Zone::BubbleTalkEvent>();
    bubbles->PauseBattle = PauseBattle;
    for (const Ref<TalkInfo>& talk : *Talks) {
      // A narrator has no unit and is sent with ID 0. A line whose unit is not there is dropped,
      // and the rest still go: a narrator, a unit with ID 7 and a missing unit give two entries,
      // with the IDs 0 and 7.
      const auto speaker = talk->IsNarrator ? nullptr : scope.Value(talk->TalkUnit);
      if (!speaker && !talk->IsNarrator) continue;
      bubbles->TalkInfos->Add(New<Zone::BubbleTalkEvent::TalkInfo>(speaker ? speaker->ObjectID() : 0, talk->TalkContent,
                                                                   talk->TalkActionType, talk->TalkDelayTimeMS,
                                                                   talk->TalkKeepTimeMS));
    }
    scope.Zone().SendEvent(bubbles);
  }
};

QUARN_DESCRIBE(BubbleTalk::TalkInfo) {
  // The plus sign is the .NET way to name a nested type. The name is a literal, so renaming the
  // struct does not change it.
  d.Class(ZoneNodeName("BubbleTalk+TalkInfo"), Base<Object>, Mark::Data, DescAttribute("聊天内容"),
          ExpandableAttribute());
  QUARN_FIELD(TalkUnit, DescAttribute("单位 - 某个单位"));
  QUARN_FIELD(IsNarrator, DescAttribute("是否是旁边白"));
  QUARN_FIELD(TalkContent, DescAttribute("内容"), LocalizationTextAttribute());
  QUARN_FIELD(TalkActionType, DescAttribute("动作"));
  QUARN_FIELD(TalkDelayTimeMS, DescAttribute("延迟时间"));
  QUARN_FIELD(TalkKeepTimeMS, DescAttribute("持续时间"));
}

// ---- Effects ----

// Every event that one of these posts carries the node's own effect.
void AddEffectActions(Catalogue& nodes) {
  const auto anEffect = Record<Zone::LaunchEffect>("Effect", "特效");
  nodes
      .Action({"AddZoneEffect", "在指定地点放一个特效", "特效表现", "在({Pos})位置添加特效({Effect})"}, anEffect,
              Position("Pos", "位置"), Real("Direction", "方向", 20))
      .Does([](auto& scope, auto& effect, auto& pos, float direction) {
        // A NaN position posts nothing. This event goes out through the zone, while the one for a
        // unit goes through that unit and carries its ID.
        if (!pos.IsNaN()) scope.Zone().SendEvent(New<Zone::AddEffectEvent>(0, pos, direction, effect));
      });
  nodes
      .Action({"AddUnitEffect", "在指定单位身上放一个特效", "特效表现", "在({Unit})添加特效({Effect})"}, anEffect,
              Unit("Unit", "单位 - 某个单位"))
      .Does([](auto&, auto& effect, auto& unit) {
        unit->SendEvent(New<Zone::UnitEffectEvent>(unit->ObjectID(), effect));
      });
}

// ---- Other events ----

struct EventSwitchRow : NodeTexts {
  bool ofUnit;  // only for the editor: both kinds switch within the group of the running event
  // The method of the group that the row calls, so that one DoAction serves the whole table.
  void (IEventExecutorCollection::*flip)(const Text&);
};
// Each row becomes a node. The scene and unit rows use the same two methods, and differ in their
// texts and in ofUnit.
constexpr EventSwitchRow kEventSwitches[] = {
    {{"EventTriggerActive", "激活场景事件触发器", "场景触发器", "激活场景事件触发器({EventName})"},
     false,
     &IEventExecutorCollection::EventActive},
    {{"EventTriggerDeactive", "关闭场景事件触发器", "场景触发器", "关闭场景事件触发器({EventName})"},
     false,
     &IEventExecutorCollection::EventDeactive},
    {{"UnitEventTriggerActive", "激活单位事件触发器", "单位触发器", "激活单位事件触发器({EventName})"},
     true,
     &IEventExecutorCollection::EventActive},
    {{"UnitEventTriggerDeactive", "关闭单位事件触发器", "单位触发器", "关闭单位事件触发器({EventName})"},
     true,
     &IEventExecutorCollection::EventDeactive},
};

struct EventSwitch : Family<ZoneAbstractAction, EventSwitchRow> {
  Text EventName;

  static void DescribeRow(NodeBuilder& d, const Row& row) {
    row.Node(d);
    // A generic lambda, since the two marks have different types and a plain conditional
    // expression could not choose between them.
    const auto field = [&](auto mark) { d.Field("EventName", &EventSwitch::EventName, "事件触发器名字", mark); };
    row.ofUnit ? field(Zone::UnitEventIDAttribute()) : field(Zone::SceneEventIDAttribute());
  }
  void DoAction(const ZoneScope& scope) const override {
    // `row->flip` binds first, and the member pointer it gives is then applied to the group.
    // Without a group nothing is switched.
    if (const auto group = scope.api.Group()) ((*group).*row->flip)(EventName);
  }
};

// ---- Messages ----

void AddMessageActions(Catalogue& nodes) {
  nodes.Action({"ShowMessageBox", "消息框", "Test", "消息框({Message})"}, String("Message", "消息", ""))
      .Does([](auto& scope, auto& message) { scope.Zone().SendMessageBox(message.AsText()); });
  nodes
      .Action({"SendMessageToGS", "发送消息到游戏服", "游戏服", "发送消息到游戏服:{Message}"},
              String("Message", "消息", "msg"))
      .Does([](auto& scope, auto& message) {
        // A null message is not sent; the two script actions below test their text in the same
        // way.
        if (message) scope.Zone().SendMessageToGameServer(*message);
      });

  // Shared by two nodes that look alike in the editor: the first has its message fixed in the
  // node, the second evaluates one when it runs.
  constexpr std::string_view kGameOver = "游戏结束 胜利方:{WinForce} 消息:\"{Message}\"";
  const auto winner = Integer("WinForce", "胜利方", 0);
  nodes.Action({"GameOverAction", "游戏结束", "场景", kGameOver}, winner, Plain<Text>("Message", "消息"))
      .Does([](auto& scope, int32_t force, auto& message) {
        // The force has to lie within 0 to 255: the cast keeps only the low eight bits, so 256
        // would arrive as 0.
        scope.Zone().SendGameOver(static_cast<uint8_t>(force), message);
      });
  nodes.Action({"GameOverActionVar", "游戏结束(变量)", "场景", kGameOver}, winner, String("Message", "消息", ""))
      .Does([](auto& scope, int32_t force, auto& message) {
        scope.Zone().SendGameOver(static_cast<uint8_t>(force), message.AsText());
      });

  nodes
      .Action({"RunClientScriptFileAction", "客户端执行脚本文件", "场景", "客户端执行脚本文件:{Script}"},
              Given("Script", "脚本文件", NullString))
      .Does([](auto& scope, auto& file) {
        if (file) scope.Zone().SendEvent(New<Zone::DoScriptEvent>(*file));
      });
  nodes
      .Action({"RunScriptCodeAction", "客户端执行脚本代码", "场景", "客户端执行脚本代码:{Script}"},
              Given("Script", "脚本代码", NullString))
      .Does([](auto& scope, auto& code) {
        if (code) scope.Zone().SendEvent(New<Zone::ScriptCommandEvent>(*code));
      });
  nodes
      .Action({"ChangeBGMAction", "改变背景音乐", "场景", "改变背景音乐"},
              Plain<Text>("MusicFile", "背景音乐文件").Marked(Zone::ResourceIDAttribute()))
      .Does([](auto& scope, auto& file) { scope.Zone().SendEvent(New<Zone::ChangeBGMEvent>(file)); });
}

}  // namespace

void AddPresentationActions(Catalogue& nodes) {
  // TalkInfo is registered too, as it is a described type of its own that BubbleTalk holds in its
  // list.
  AddNodes<SendChatMessage, BubbleTalk, BubbleTalk::TalkInfo>(nodes.module);
  AddEffectActions(nodes);
  AddFamily<EventSwitch, kEventSwitches>(nodes.module);
  AddMessageActions(nodes);
}

}  // namespace QuarnCore::GameData::EventTrigger
