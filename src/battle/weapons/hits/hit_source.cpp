/*
 * Tells foreign pushes from a vehicle's own by looking for an event target outside its vehicle
 * group; an empty list gives false.
 */
#include "battle/weapons/hits/hit_source.h"

#include <algorithm>

#include "model/groups.h"

namespace game {

bool HitSource::IsOther(const IEntity& vehicle, const NodeList<Node>& targets) {
  return std::ranges::any_of(targets, [&](const Node& source) {
    return source.Entity != &vehicle && !vehicle.IsInSameGroup<VehicleGroupComponent>(*source.Entity);
  });
}

}  // namespace game
