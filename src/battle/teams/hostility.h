#pragma once

#include "framework/entity.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// The entity counts as a target and takes part in the battle of the sides.
struct TargetMarkerComponent : PlainComponent, SharedMarker {};

struct TeamUtil {
  static bool IsHostile(const IEntity& a, const IEntity& b);
  template <class G>
  static bool InSameGroup(const IEntity& a, const IEntity& b) {
    return a.IsInSameGroup<G>(b);
  }
  static int Opposite(int team);  // a random one for who has no side
  static int RandomTeam();
};

}  // namespace game
