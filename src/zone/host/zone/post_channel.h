#pragma once

#include <variant>

#include "zone/host/vocabulary.h"

namespace QuarnCore::Game3D::Host {

// Is shown the events of one audience as they are posted: of the whole zone, of a cell of its grid, or of an
// area-of-interest group.
class IPostChannel {
 public:
  using Audience = std::variant<InstanceZone*, ZoneSpaceCellNode*, ObjectAoiStatus*>;

  virtual ~IPostChannel() = default;
  virtual void Post(const Ref<Zone::Event>& msg) = 0;
  // At the end of each step, for the zone and its cells.
  virtual void Flush(Audience owner) = 0;
};

// Delivers nothing: events leave through the zone's listener.
class ZoneNodeChannel : public IPostChannel {
 public:
  explicit ZoneNodeChannel(Audience owner) : owner_(owner) {}

  Audience Owner() const { return owner_; }
  void Post(const Ref<Zone::Event>&) override {}
  void Flush(Audience) override {}

 private:
  Audience owner_;
};

}  // namespace QuarnCore::Game3D::Host
