#pragma once

#include "fx/hits/impact_effects.h"

namespace game {

/// On the prefab of a visible hull: its tracks throw up what the ground is made of.
class TrackDustTimers : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)
  std::vector<float> Left, Right;  // seconds until each suspension ray emits again
};

/// What the vehicle's body throws up when it strikes something.
struct BodyImpactComponent : PlainComponent {
  Ref<CollisionImpactEffect> Effect;
  FIELDS(PlainComponent, Effect)
};

}  // namespace game
