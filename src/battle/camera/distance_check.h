#pragma once

#include "framework/component.h"

namespace game {

/// Checks whether its object is near enough to show an effect. Distances are in metres.
class DistanceCheck : public Behaviour, public IComponent {
 public:
  Ref<Transform> Target;  // the viewer; if null, the distance is 0
  bool Enabled = false;
  FIELDS(Behaviour, Target, Enabled)

  bool IsWithin(float range) const { return Enabled && range > Distance(); }
  float Distance() const { return Target ? Vector3::Distance(Target->Position(), GetTransform()->Position()) : 0; }
};

}  // namespace game
