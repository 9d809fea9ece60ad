#pragma once

#include "framework/framework.h"

namespace game {

class BarMarkerModel : public Behaviour {
 public:
  float Fraction = 0;
  FIELDS(Behaviour, Fraction)
};

/// A marker that moves along its parent and is visible only between two positions.
class BarMarker : public Behaviour {
 public:
  float Min = 0, Max = 0;
  Ref<BarMarkerModel> Model;
  Ref<GameObject> Marker;
  FIELDS(Behaviour, Min, Max, Model, Marker)
  void Update() override;
};

}  // namespace game
