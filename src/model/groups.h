#pragma once

#include "framework/group.h"

namespace game {

/// A vehicle with its weapons, slots, projectiles and everything that follows it. The key is the vehicle's id.
class VehicleGroupComponent : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};

/// Everything that belongs to one player. The key is the player's id.
class PlayerGroupComponent : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};

/// A side of the battle.
class TeamGroupComponent : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};

/// Players who are never hostile to each other, even on different sides.
class FriendGroupComponent : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};

}  // namespace game
