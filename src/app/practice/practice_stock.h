#pragma once

#include "app/practice/practice_desk.h"

namespace game {

/// What the player owns. All ids are those of the market.
class PracticeStock : public PracticeDesk {
 public:
  static constexpr EntityId Hull = 100, Weapon = 103, HullPaint = 105, WeaponPaint = 107;  // everybody has these
  static constexpr EntityId Forest = 106, Crate = 109, DoublePoints = 119;
  static constexpr int PointsOfLevel = 500;  // of a hull or weapon

  static PracticeStock& Of(const PracticePlayer& player) { return player.Desk<PracticeStock>(); }

  virtual void Give(EntityId item, int count) = 0;
  virtual EntityId MountedInsteadOf(EntityId item) const = 0;  // of the same kind
  virtual ServerEntity* Owned(EntityId item) const = 0;

 protected:
  using PracticeDesk::PracticeDesk;
};

}  // namespace game
