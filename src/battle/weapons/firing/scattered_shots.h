#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On a weapon that scatters: the frame of its last shot, from which the pellets take their random numbers.
struct FrameStampComponent : PlainComponent, SharedMarker {
  int Frame = 0;
  FIELDS(PlainComponent, Frame)
};

/// It shoots where its turret points, not along the best ray of its targeting.
struct StraightShotMarker : PlainComponent, SharedMarker {};

}  // namespace game
