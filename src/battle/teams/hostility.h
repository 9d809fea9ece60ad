#pragma once

#include "framework/entity.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On an entity that counts as a target and can be on a side.
struct TargetMarkerComponent : PlainComponent, SharedMarker {};

struct TeamUtil {
  static bool IsHostile(const IEntity& a, const IEntity& b);
  template <class G>
  static bool InSameGroup(const IEntity& a, const IEntity& b) {
    return a.IsInSameGroup<G>(b);
  }
  static int Opposite(int team);  // returns a random side if `team` is neither 1 nor 2
  static int RandomTeam();
};

}  // namespace game
