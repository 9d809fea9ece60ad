#pragma once

#include "battle/weapons/barrels/muzzle_points.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On what shoots from its own body at every enemy in reach.
struct BodyPoseShotSettings : PlainComponent, SharedMarker {
  float Range = 0;                              // metres
  float FirstAimValue = 0, SecondAimValue = 1;  // for its PoseAim
  FIELDS(PlainComponent, Range, FirstAimValue, SecondAimValue)
};

/// On the prefab: turns its model towards a target.
class PoseAim : public Behaviour, public IComponent {
 public:
  enum AimMode { Idle, Ready, Search, Follow };

  float BaseValue = 0;
  FIELDS(Behaviour, BaseValue)

  AimMode Mode = Idle;
  Ref<Transform> Target;
  float FirstAimValue = 0, SecondAimValue = 0;
};

/// All barrels below the shooter's object.
struct MuzzleChildren : PlainComponent {
  std::vector<Ref<MuzzlePoints>> Muzzles;
  FIELDS(PlainComponent, Muzzles)
};

}  // namespace game
