#pragma once

#include "battle/weapons/timestamps.h"
#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On a slot whose module is a blast. With an `AreaRadius` it pushes what it sees, without one it reports who is near.
struct BlastSettings : PlainComponent, SharedMarker {
  float Range = 0;           // metres
  std::int64_t DelayMs = 0;  // from the key to the blast
  bool HitsOwnSide = false;
  FIELDS(PlainComponent, Range, DelayMs, HitsOwnSide)
};
/// On the vehicle's prefab.
class BlastEffect : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Effect;
  FIELDS(Behaviour, Effect)

  void Place(const Vector3& position);  // unless it is still running
};

/// The blast goes off now.
struct BlastNotice : EcsEvent {
  float Amount = 100;
  FIELDS(EcsEvent, Amount)
};

/// Which targets are in reach of a vehicle? Only their own shape counts, not what stands between.
struct TargetsInRangeRequest : EcsEvent {
  float Range = 0;
  std::vector<std::shared_ptr<IEntity>> Targets;  // the answer
  FIELDS(EcsEvent, Range, Targets)
};
struct TargetsInRangeResult : EcsEvent {
  std::vector<std::shared_ptr<IEntity>> Targets;
  FIELDS(EcsEvent, Targets)
};
/// Whose is it?
struct OwnerQuery : EcsEvent {
  std::shared_ptr<IEntity> Owner;
  FIELDS(EcsEvent, Owner)
};

/// Lifts a vehicle up. On the module.
struct VerticalImpulseSettings : PlainComponent, SharedMarker {
  float Force = 0;
  float GravityScale = 0;    // how much of it weaker gravity takes away
  bool ScaleByMass = false;  // as for 3,000 kg
  bool WorldUp = false;      // else the vehicle's own
  FIELDS(PlainComponent, Force, GravityScale, ScaleByMass, WorldUp)
};
struct ImpulseAmount : PlainComponent, SharedMarker {
  float Value = 0;
  FIELDS(PlainComponent, Value)
};

}  // namespace game
