#pragma once

#include "framework/group.h"

namespace game {

/// A vehicle with its weapons, slots, projectiles and whatever follows it. The key is the vehicle's id.
class VehicleGroupComponent : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};

/// All that belongs to one player.
class PlayerGroupComponent : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};

/// A side of the battle.
class TeamGroupComponent : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};

/// Never hostile to each other, whatever their sides.
class FriendGroupComponent : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};

}  // namespace game
