/*
 * Decides which clients a message goes to. The constructor sorts the message into one rule and
 * keeps the ids or the place which that rule needs; Includes then only compares these with the
 * client it is given. Spell starts and removals include nobody here, since each view has to decide
 * on them through StartsSpell and RemovesObject.
 */
#include "zone/node/event_audience.h"

#include "zone/data/messages/chat.h"
#include "zone/data/messages/events/combat_events.h"
#include "zone/data/messages/events/object_events.h"
#include "zone/node/player_client.h"

namespace QuarnCore::Game3D::Host {

// Classify also fills sender_, units_ and place_. That works because rule_ is declared after them;
// declared earlier, their own initialisers would run later and wipe what it found.
EventAudience::EventAudience(const Protocol::IMessage& message) : message_(&message), rule_(Classify()) {}

// The first rule that fits decides.
EventAudience::Rule EventAudience::Classify() {
  // Null for a message that is no event. The casts from it then give null too, and only the tests
  // on message_ itself can fit.
  const auto* event = dynamic_cast<const Zone::Event*>(message_);
  if (event) sender_ = dynamic_cast<InstanceZoneObject*>(event->sender.get());

  if (dynamic_cast<const Zone::AddSpellEvent*>(event)) return Rule::SpellStart;
  if (dynamic_cast<const Zone::RemoveObjectEvent*>(event)) return Rule::Removal;
  if (dynamic_cast<const Zone::SyncPosEvent*>(event) || dynamic_cast<const Zone::AddUnitEvent*>(event) ||
      dynamic_cast<const Zone::AddItemEvent*>(event)) {
    return Rule::Nobody;
  }
  if (const auto* chat = dynamic_cast<const Zone::ChatEvent*>(event)) {
    using enum Zone::ChatMessageType;
    if (chat->To == SystemToForce || chat->To == PlayerToForce) return Rule::Force;
    return chat->To == SystemToPlayer || chat->To == PlayerToPlayer ? Rule::Player : Rule::Everyone;
  }
  if (const auto* hit = dynamic_cast<const Zone::UnitHitEvent*>(event)) {
    NameInvolved(*hit);
    return Rule::Units;
  }
  if (const auto* own = dynamic_cast<const Zone::PlayerEvent*>(event)) {
    units_[0] = own->object_id;
    return Rule::Units;
  }
  if (const auto* own = dynamic_cast<const Zone::ActorMessage*>(message_)) {
    units_[0] = own->ObjectID();
    return Rule::Units;
  }
  if (const auto* seen = dynamic_cast<const Zone::ObjectEvent*>(event)) {
    units_[0] = seen->object_id;
    return Rule::UnitAndOnlookers;
  }
  if (dynamic_cast<const Zone::ClientEvent*>(event)) {
    if (sender_) units_[0] = sender_->ID();
    // A sender that isn't a zone object leaves the ids at 0, so nobody gets the message; without a
    // sender everyone does.
    return event->sender ? Rule::Units : Rule::Everyone;
  }
  if (const auto* placed = dynamic_cast<const Zone::PositionMessage*>(message_)) {
    place_ = {placed->X(), placed->Y()};
    return Rule::Place;
  }
  return Rule::Everyone;
}

// With object_id 7, attacker 12 and a summoner 3 behind that attacker, units_ becomes {7, 12, 3}.
// Without a summoner the last slot stays 0 and matches nobody.
void EventAudience::NameInvolved(const Zone::UnitHitEvent& hit) {
  units_[0] = hit.object_id;
  units_[1] = hit.AttackerID();
  const auto* summoned = dynamic_cast<const ISummonedUnit*>(hit.Attacker().get());
  if (summoned && summoned->SummonerUnit()) units_[2] = summoned->SummonerUnit()->ID();
}

bool EventAudience::Includes(const PlayerClient& client) const {
  const Ref<InstancePlayer> actor = client.Actor();
  switch (rule_) {
    case Rule::Everyone:
      return true;
    case Rule::Force:
      // Classify gives Force and Player to chat events alone, so the unchecked casts here hold.
      return static_cast<const Zone::ChatEvent*>(message_)->Force == actor->Force();
    case Rule::Player:
      return static_cast<const Zone::ChatEvent*>(message_)->ToPlayerUUID == client.PlayerUUID();
    case Rule::Units:
      return std::ranges::find(units_, actor->ID()) != std::end(units_);
    case Rule::UnitAndOnlookers:
      // The id is compared first, so a player gets the events of his own unit whatever his view
      // says.
      return units_[0] == actor->ID() || client.IsInView(sender_);
    case Rule::Place:
      return client.IsLookInRange(place_.X, place_.Y);
    case Rule::Nobody:
    case Rule::SpellStart:
    case Rule::Removal:
      break;
  }
  return false;
}

}  // namespace QuarnCore::Game3D::Host
