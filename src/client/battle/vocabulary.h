#pragma once

#include "engine/scene/component.h"
#include "engine/scene/rotation.h"
#include "zone/mirror/vocabulary.h"

namespace QuarnCore::Engine {
class Camera;
class ClipPlayer;
}  // namespace QuarnCore::Engine

namespace QuarnCore::Game3D::Slave {
class AbstractBattle;
class ISkillAction;
}  // namespace QuarnCore::Game3D::Slave

// Battles on the screen. `BattleMgr` sets one up at a script's word, and `HollenBattle` draws its mirror. All of it
// belongs to the main thread.
namespace QuarnCore::Client::Battles {

namespace Zone = GameData::Zone;
namespace Editor = GameData::Zone::ZoneEditor;

using Engine::Alive;
using Engine::Camera;
using Engine::ClipPlayer;
using Engine::Quaternion;
using Engine::SceneObject;
using Engine::Vector2;
using Engine::Vector3;
using Game3D::Slave::AbstractBattle;
using Game3D::Slave::ISkillAction;
using Game3D::Slave::LayerUnit;
using Game3D::Slave::LayerZoneObject;
using GameData::Data::UnitActionStatus;

// The player's heroes. The actor, who only watches, is of the other force.
inline constexpr uint8_t kHeroForce = 1;
inline constexpr uint8_t kActorForce = 2;

}  // namespace QuarnCore::Client::Battles
