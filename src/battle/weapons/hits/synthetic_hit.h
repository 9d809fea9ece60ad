#pragma once

#include "framework/entity.h"

namespace game {

struct SyntheticHitDispatch {
  /// Causes an explosion at a point, without a shot. The source needs an `AreaRadius`; the excluded entity is not hit.
  static void HitAtPoint(IEntity& source, IEntity& excluded, const Vector3& point);
};

}  // namespace game
