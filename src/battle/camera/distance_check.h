#pragma once

#include "framework/component.h"

namespace game {

/// Whether its object is near enough to be worth an effect. Metres.
class DistanceCheck : public Behaviour, public IComponent {
 public:
  Ref<Transform> Target;  // the viewer; none: everything is near
  bool Enabled = false;
  FIELDS(Behaviour, Target, Enabled)

  bool IsWithin(float range) const { return Enabled && range > Distance(); }
  float Distance() const { return Target ? Vector3::Distance(Target->Position(), GetTransform()->Position()) : 0; }
};

}  // namespace game
