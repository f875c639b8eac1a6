/*
 * Carries one player between his connection and his unit. Incoming messages are queued as tasks of
 * the node; there they are unpacked, offered to the node first, and what remains is enqueued as
 * actions of the player's own unit. In the other direction the node calls BeginUpdate, then Send
 * for the events of the step, then EndUpdate, and the view list helps decide what passes while
 * areas of interest are on. Dispose works once, and handlers that fire after it find the client
 * gone or marked as disposed.
 */
#include "zone/node/player_client.h"

#include "core/cutils.h"
#include "zone/data/messages/events/combat_events.h"
#include "zone/data/messages/events/object_events.h"
#include "zone/data/messages/events/player_events.h"
#include "zone/data/messages/events/skill_events.h"
#include "zone/data/messages/events/unit_events.h"
#include "zone/data/messages/packs.h"
#include "zone/data/messages/system_messages.h"
#include "zone/data/templates/template_manager.h"
#include "zone/host/objects/object_component.h"
#include "zone/host/spells/instance_spell.h"
#include "zone/host/zone/zone_sync.h"
#include "zone/node/zone_node.h"

namespace QuarnCore::Game3D::Host {

PlayerClient::PlayerClient(Ref<IZoneNodePlayer> client, Ref<InstancePlayer> actor, ZoneNode& node, float inRange,
                           float outRange)
    : mClient(std::move(client)),
      uuid_(mClient->PlayerUUID().value_or("")),
      mNode(node),
      mZone(node.Zone()),
      mActor(std::move(actor)),
      mSyncObjectInRange(std::min(inRange, outRange)),
      mSyncObjectOutRange(std::max(inRange, outRange)),
      mIdleDurationMS(int64_t{node.Config().CLIENT_IDLE_TIME_SEC} * 1000),
      mLastRecvTimeMS(CUtils::TickTimeMS()),
      check_out_timer(node.Config().CLIENT_UPDATE_LOOK_OUT_INTERVAL_MS),
      check_in_timer(node.Config().CLIENT_UPDATE_LOOK_IN_INTERVAL_MS) {
  // The two radii must fall into different multiples of the cell size, or a unit pacing at the
  // edge could enter and leave over and over. With cells of 10, radii 32 and 38 both give 3, so
  // the outer one becomes 42; 32 and 45 give 3 and 4 and stay.
  const auto cell = static_cast<float>(mZone->SpaceDivSize());
  if (std::trunc(mSyncObjectOutRange / cell) <= std::trunc(mSyncObjectInRange / cell)) {
    mSyncObjectOutRange = mSyncObjectInRange + cell;
  }
  // LookAt passes over the player's own unit, so the regular looks never bring it in. It has to be
  // entered here, or by TakeUnit when it changes.
  if (const Ref<InstancePlayer> own = Actor(); own->Enable()) mInViewList.Add(own->ID(), own);
}

// The host's player keeps these handlers for as long as it likes: they hold neither this client nor its node.
void PlayerClient::BindToHost() {
  const WeakRef<PlayerClient> weak = weak_from_this();
  // Makes a handler that drops its message once the client is gone or disposed. The reference from
  // lock() keeps the client alive for the length of the call.
  const auto while_bound = [weak](auto handle) {
    return [weak, handle](const auto&... args) {
      if (const Ref<PlayerClient> self = weak.lock(); self && !self->mDisposed) handle(*self, args...);
    };
  };
  const auto invoke = while_bound([](PlayerClient& self, auto& msg) { self.mNode.OnPlayerRpcInvoke(self, msg); });
  // The game server waits for an answer, also from a player who has left.
  const auto call = [weak, uuid = uuid_, zone = mZone->UUID().value_or("")](
                        const Ref<Object>& msg, const IZoneNodeServer::RpcCallback& callback) {
    if (const Ref<PlayerClient> self = weak.lock(); self && !self->mDisposed) {
      self->mNode.OnPlayerRpcCall(*self, msg, callback);
    } else if (callback) {
      // The two names were copied when the handler was made, since there may be no client left to
      // ask.
      callback(nullptr, std::make_exception_ptr(PlayerNotExistException(uuid, zone, "OnPlayerRpcCall")));
    }
  };
  const auto handle = while_bound([](PlayerClient& self, auto& message) { self.OnClientHandle(message); });

  mClient->SetBindingPlayer(weak);
  mClient->ListenClient([weak, handle, tasks = mNode.mTasks](const Ref<Protocol::IMessage>& message) {
    // Stamped on arrival, not when the task runs, so a long step doesn't make a player who keeps
    // sending look idle. The task itself has no refusal handler: after the close such a message is
    // dropped.
    if (const Ref<PlayerClient> self = weak.lock()) self->mLastRecvTimeMS = CUtils::TickTimeMS();
    tasks->Offer([handle, message] { handle(message); });
  });
  NodeTasks::ListenTo(*mClient, mNode.mTasks, invoke, call);
  mClient->OnPlayerConnected(*this);
}

bool PlayerClient::TakeUnit() {
  InstancePlayer* const unit = mZone->Objects().GetPlayerByUUID(uuid_);
  // When no unit stands under the name, the old one is kept and nothing is sent.
  if (!unit || !mActor.Update(Hold(*unit))) return false;
  // A former unit with another ID stays in the list, but UpdateLookOutRange no longer spares it
  // and treats it like any other object.
  mInViewList.Put(unit->ID(), Actor());
  NameUnit();
  return true;
}

void PlayerClient::NameUnit() const {
  const Ref<InstancePlayer> actor = Actor();
  actor->SetAlias(mClient->DisplayName());
  actor->GenSyncUnitInfo(false)->Name = mClient->DisplayName();
}

void PlayerClient::SendWelcome() {
  Send(New<Zone::ClientEnterScene>(mZone->UUID(), mNode.SceneID(), mZone->SpaceDivSize(), mZone->Gravity(),
                                   mZone->Terrain().Terrain3D().StepIntercept(), mNode.Templates()->ResourceVersion),
       true);
  SendActor();
  Send(GetSyncFlagsEvent(*mZone), true);
}

void PlayerClient::SendActor() {
  const Ref<InstancePlayer> actor = Actor();
  Send(actor->GenLockActorEvent(mClient->DisplayName(), mSyncObjectInRange, mSyncObjectOutRange,
                                mNode.ClientUpdateIntervalMS()),
       true);
  Send(actor->Skills().GetSyncSkillActives(), true);
  // The lock doesn't tell how long a cooldown takes as a whole.
  for (const auto& skill : actor->Skills().SkillStatus()) Send(skill->GetTime(), true);
  if (actor->IsGuard()) Send(New<Zone::PlayerGuardEvent>(actor->ID(), true), true);
  SendRest(*actor);
  // The lock event went out even for a unit that isn't enabled, so the client is told right
  // afterwards to take it away.
  if (!actor->Enable()) Send(New<Zone::RemoveObjectEvent>(actor->ID()), true);
}

void PlayerClient::SendRest(InstanceZoneObject& obj) {
  if (obj.IsPaused()) {
    const auto pause = New<Zone::PauseStateChangeEvent>();
    pause->object_id = obj.ID();
    pause->Pause = true;
    Send(pause, true);
  }
  const auto components = obj.HasComponents() ? obj.Components().CollectComponentsFields() : nullptr;
  if (components) {
    for (const auto& [tag, fields] : *components) {
      const auto all = New<Zone::ComponentFieldChangeEvent>();
      all->object_id = obj.ID();
      all->ComponentTag = tag;
      all->Fields = fields;
      Send(all, true);
    }
  }
  if (auto* const unit = obj.AsKind<InstanceUnit>()) {
    if (const auto lines = unit->TimeLines().GetSyncLines()) Send(lines, true);
    // Time since the death, on the zone's clock. A unit that died at 10000 with a rebirth time of
    // 5000 gives 2000 at 12000, so the client hears of 3000 left. From 15000 on nothing is sent.
    const int64_t deadMS = mZone->PassTimeMS() - unit->Health().LastDeadTimeMS();
    if (unit->IsDead() && deadMS < unit->RebirthTimeMS()) {
      const auto leftMS = static_cast<int32_t>(unit->RebirthTimeMS() - deadMS);
      Send(New<Zone::UnitDeadEvent>(unit->ID(), 0, false, leftMS), true);
    }
  } else if (const auto* spell = obj.AsKind<InstanceSpell>(); spell && spell->Target()) {
    // Told its target, this one would leap to where that is by now.
    if (spell->Info()->MType == SpellTemplate::MotionType::SeekerSelectTarget) return;
    Send(New<Zone::SpellLockTargetEvent>(spell->ID(), spell->TargetID(), spell->X(), spell->Y(), spell->Z()), true);
  }
}

void PlayerClient::Start() {
  OnStart();
  BeginUpdate();
}

void PlayerClient::BeginUpdate() {
  // Comes before the look, which is centred on the current unit. Both come before the node hands
  // out the step's events, so that those about a newcomer find it in the view.
  if (TakeUnit()) SendActor();
  OnBeginUpdate();
  if (mNode.has_aoi_) UpdateLookInRange();
}

void PlayerClient::EndUpdate() {
  if (mNode.has_aoi_) {
    UpdateLookOutRange();
    // Set by UpdateLookInRange when its timer fired in this step, so spells are searched for at
    // the same pace as other objects.
    if (std::exchange(looks_in_, false)) LookForSpells();
    if (!idle_) SendSyncPosEvent();
  }
  OnEndUpdate();
  // Worked out last, so it holds back positions from the next step on. With 30 seconds allowed and
  // a last message at 100000, the client is idle once the clock has passed 130000.
  idle_ = mLastRecvTimeMS + mIdleDurationMS < CUtils::TickTimeMS();
}

void PlayerClient::Dispose() {
  // The flag is set before anything else: a second call does nothing, and the bound handlers
  // already turn messages away while the rest is taken down.
  if (std::exchange(mDisposed, true)) return;
  DisposingEvents();
  Disposing();
  mClient->OnPlayerDisconnect(*this);
  if (mClient->BindingPlayer().get() == this) mClient->SetBindingPlayer({});  // it may be in another node by now
  // Drops the references without leave events or removal messages; the listeners were cleared
  // above.
  mInViewList.Clear();
  mClient->OnPlayerDisposed();
}

// ---- To the client ----

void PlayerClient::Send(const PlayerMessageEntry& entry, bool immediately) {
  // The immediate way skips the audience and leaves the view list alone, so whoever uses it keeps
  // that list right himself.
  immediately ? mClient->ClientSend(entry) : Send(entry, EventAudience(*entry.message));
}

void PlayerClient::Send(const PlayerMessageEntry& entry, const EventAudience& audience) {
  // Two of these answers change the view: a spell that is seen enters it, and a removed object
  // leaves it. A removal of something that isn't in the view is withheld. `audience` must come
  // from this very message, since the cast relies on StartsSpell().
  const bool wanted = !mNode.has_aoi_            ? true
                      : audience.StartsSpell()   ? OnLookSpell(static_cast<const Zone::AddSpellEvent&>(*entry.message))
                      : audience.RemovesObject() ? RemoveInView(audience.Sender())
                                                 : mNode.FilterSendingMessage(*this, audience);
  if (wanted) mClient->ClientSend(entry);
}

void PlayerClient::SendSyncPosEvent() {
  // The one event object is filled again in later steps, so what is handed over here must not be
  // relied on after this step.
  if (TryGetSyncPosEvent(*mZone, *mSyncPosLocal, *ObjectsInView()) && !mSyncPosLocal->IsEmpty()) {
    mClient->ClientSend(mNode.AllocPlayerEntry(mSyncPosLocal));
  }
}

Ref<Zone::SyncObjectsEvent> PlayerClient::GetSyncObjectsEvent() {
  return mNode.has_aoi_ ? Host::GetSyncObjectsEvent(*ObjectsInView()) : GetSyncUnitsEvent(*mZone, Actor().get());
}

void PlayerClient::SendView() {
  Send(GetSyncObjectsEvent(), true);
  for (InstanceZoneObject* obj : mZone->Objects().AllObjects()) {
    // The player's own unit is left out because SendActor tells its rest.
    if (obj != Actor().get() && obj->ClientVisible() && IsInView(obj)) SendRest(*obj);
  }
}

// ---- From the client ----

void PlayerClient::OnClientHandle(const Ref<Protocol::IMessage>& message) {
  const auto pack = As<Zone::PackAction>(message);
  if (!pack) return HandleOne(message);
  // A null entry does no harm: HandleOne ignores it.
  for (const Ref<Zone::Action>& action : *pack->actions) HandleOne(action);
}

void PlayerClient::HandleOne(const Ref<Protocol::IMessage>& message) {
  // A true from the node means that it has dealt with the message, and nothing further happens to
  // it.
  if (!message || mNode.OnPlayerClientMessageReceived(*this, message)) return;
  // Answered before the unit is checked, so a player whose unit isn't enabled still gets his pong,
  // while his actions are dropped.
  if (const auto ping = As<Zone::Ping>(message)) return Send(New<Zone::Pong>(*ping), true);
  const auto action = As<Zone::Action>(message);
  const Ref<InstancePlayer> actor = Actor();
  if (!action || !actor->Enable()) return;
  // Whatever the client says, it acts only through its own unit.
  if (const auto own = As<Zone::ObjectAction>(action)) own->object_id = actor->ID();
  action->sender = actor;
  mZone->EnqueueAction(action);
}

}  // namespace QuarnCore::Game3D::Host
