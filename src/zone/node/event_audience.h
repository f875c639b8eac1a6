#pragma once

#include "net/framed/net_message.h"
#include "zone/host/vocabulary.h"

namespace QuarnCore::Game3D::Host {

class PlayerClient;

// Whom a message concerns while areas of interest are on. Its class is looked at once, for all clients.
class EventAudience {
 public:
  // The message outlives this.
  explicit EventAudience(const Protocol::IMessage& message);

  const Protocol::IMessage& Message() const { return *message_; }
  // These two change a view, which then decides on them.
  bool StartsSpell() const { return rule_ == Rule::SpellStart; }
  bool RemovesObject() const { return rule_ == Rule::Removal; }
  // The zone object that has posted it, or null.
  InstanceZoneObject* Sender() const { return sender_; }

  bool Includes(const PlayerClient& client) const;

 private:
  enum class Rule {
    Everyone,
    Nobody,  // each view tells of these itself
    SpellStart,
    Removal,
    Force,
    Player,
    Units,
    UnitAndOnlookers,
    Place,
  };

  Rule Classify();
  void NameInvolved(const Zone::UnitHitEvent& hit);

  const Protocol::IMessage* message_;
  InstanceZoneObject* sender_ = nullptr;
  uint32_t units_[3] = {};  // no unit has the id 0
  Vector2 place_;
  Rule rule_;
};

}  // namespace QuarnCore::Game3D::Host
