#pragma once

#include "battle/vehicle/turret/muzzle_points.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On an object that shoots from its own body at all enemies in range.
struct BodyPoseShotSettings : PlainComponent, SharedMarker {
  float Range = 0;           // metres
  float FirstAimValue = 0;   // metres above the target's position
  float SecondAimValue = 1;  // factor for the speed at which PoseAim turns
  FIELDS(PlainComponent, Range, FirstAimValue, SecondAimValue)
};

/// On a part of the prefab: turns the part towards the target, or straight ahead without a target.
class PoseAim : public Behaviour, public IComponent {
 public:
  enum AimMode { Idle, Ready, Search, Follow };

  float BaseValue = 0;  // degrees/s
  FIELDS(Behaviour, BaseValue)

  AimMode Mode = Idle;
  Ref<Transform> Target;
  float FirstAimValue = 0;   // metres above the target's position
  float SecondAimValue = 0;  // degrees/s
  float Range = 0;           // metres

  void LateUpdate() override;
  bool IsOnTarget() const;
};

/// The muzzles of all barrels below the shooter's object.
struct MuzzleChildren : PlainComponent {
  std::vector<Ref<MuzzlePoints>> Muzzles;
  FIELDS(PlainComponent, Muzzles)
};

}  // namespace game
