#pragma once

#include "battle/weapons/timestamps.h"
#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On a slot with a blast module. With an `AreaRadius`, the blast pushes the targets that it reaches. Without an
/// `AreaRadius`, it only reports which targets are in range.
struct BlastSettings : PlainComponent, SharedMarker {
  float Range = 0;           // metres
  std::int64_t DelayMs = 0;  // milliseconds between the key and the blast
  bool HitsOwnSide = false;
  FIELDS(PlainComponent, Range, DelayMs, HitsOwnSide)
};
/// On the vehicle's prefab: the visible effect of its blast.
class BlastEffect : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Effect;
  FIELDS(Behaviour, Effect)

  void Place(const Vector3& position);  // does nothing while the last effect is still visible
};

/// To the vehicle: its blast goes off now.
struct BlastNotice : EcsEvent {
  float Amount = 100;
  FIELDS(EcsEvent, Amount)
};

/// Asks which targets are within range of a vehicle. Obstacles in between are ignored.
struct TargetsInRangeRequest : EcsEvent {
  float Range = 0;
  std::vector<std::shared_ptr<IEntity>> Targets;  // the answer
  FIELDS(EcsEvent, Range, Targets)
};
struct TargetsInRangeResult : EcsEvent {
  std::vector<std::shared_ptr<IEntity>> Targets;
  FIELDS(EcsEvent, Targets)
};
/// To an entity: asks for its owner.
struct OwnerQuery : EcsEvent {
  std::shared_ptr<IEntity> Owner;
  FIELDS(EcsEvent, Owner)
};

/// On a module that makes its vehicle jump.
struct VerticalImpulseSettings : PlainComponent, SharedMarker {
  float Force = 0;
  float GravityScale = 0;    // how much the force decreases with weaker gravity
  bool ScaleByMass = false;  // the force is for a vehicle of 3,000 kg, and is scaled for others
  bool WorldUp = false;      // upwards in world space, not in the vehicle's own space
  FIELDS(PlainComponent, Force, GravityScale, ScaleByMass, WorldUp)
};
struct ImpulseAmount : PlainComponent, SharedMarker {
  float Value = 0;
  FIELDS(PlainComponent, Value)
};

}  // namespace game
