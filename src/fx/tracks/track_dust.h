#pragma once

#include "fx/hits/impact_effects.h"

namespace game {

/// On the prefab of a visible hull: its tracks raise dust, depending on the ground.
class TrackDustTimers : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)
  std::vector<float> Left, Right;  // seconds until each suspension ray emits again
};

/// The effect at the point where the vehicle's body hits something.
struct BodyImpactComponent : PlainComponent {
  Ref<CollisionImpactEffect> Effect;
  FIELDS(PlainComponent, Effect)
};

}  // namespace game
