/*
 * Decides whether two entities are hostile and picks sides.
 */
#include "battle/teams/hostility.h"

#include "model/groups.h"

namespace game {

REGISTER(TargetMarkerComponent);

// The friend group outweighs everything else. Teams matter only if both entities are target
// markers' owners; otherwise they count as hostile.
bool TeamUtil::IsHostile(const IEntity& a, const IEntity& b) {
  if (InSameGroup<FriendGroupComponent>(a, b)) return false;
  if (!a.HasComponentOf<TargetMarkerComponent>() || !b.HasComponentOf<TargetMarkerComponent>()) return true;
  return !InSameGroup<TeamGroupComponent>(a, b);
}

int TeamUtil::Opposite(int team) { return team == 1 ? 2 : team == 2 ? 1 : RandomTeam(); }
int TeamUtil::RandomTeam() { return Random::Value() > 0.5f ? 1 : 2; }

}  // namespace game
