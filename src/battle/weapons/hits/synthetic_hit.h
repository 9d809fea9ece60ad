#pragma once

#include "framework/entity.h"

namespace game {

struct SyntheticHitDispatch {
  /// An explosion at a point, without any shot. The source has the `AreaRadius`; the excluded entity feels nothing.
  static void HitAtPoint(IEntity& source, IEntity& excluded, const Vector3& point);
};

}  // namespace game
