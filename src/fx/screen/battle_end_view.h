#pragma once

#include "framework/component.h"

namespace game {

/// A view of an object: a position in its local space, and angles that are added to the object's own.
struct PosePoint {
  Vector3 Offset, EulerAngles;  // metres, degrees
  RECORD(Offset, EulerAngles)
};

/// On the battle's camera: after the battle, it shows the watched vehicle from one of `Points`.
struct PosePointList : Behaviour, IComponent {
  std::vector<PosePoint> Points;
  FIELDS(Behaviour, Points)
};
/// The selected point. Added at the end of the battle.
struct PosePointIndex : PlainComponent {
  int Index = 0;  // chosen at random when the component is added
  FIELDS(PlainComponent, Index)
};

}  // namespace game
