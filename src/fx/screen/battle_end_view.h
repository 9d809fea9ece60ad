#pragma once

#include "framework/component.h"

namespace game {

/// A view of an object, from a place in its space. The angles are added to the object's own.
struct PosePoint {
  Vector3 Offset, EulerAngles;  // degrees
  RECORD(Offset, EulerAngles)
};

/// On the battle's camera: when the battle is over, it shows the watched vehicle from one of these points.
struct PosePointList : Behaviour, IComponent {
  std::vector<PosePoint> Points;
  FIELDS(Behaviour, Points)
};
/// Added then.
struct PosePointIndex : PlainComponent {
  int Index = 0;  // drawn when it is added
  FIELDS(PlainComponent, Index)
};

}  // namespace game
