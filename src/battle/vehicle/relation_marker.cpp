/*
 * Marks each vehicle, when its parts are shown, with its relation to the player's own vehicle, by
 * comparing the keys of their teams.
 */
#include "battle/vehicle/relation_marker.h"

#include "battle/vehicle/groups.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/world/combined_parts.h"
#include "framework/system.h"

namespace game {

namespace {

/// Tells friend from foe, as the person at this machine sees them.
class RelationMarkerSystem : public EntityLookup {
 public:
  struct VehicleNode : Node {
    Has<PartsShownMarker> IsThere;
    Has<TeamGroupComponent> Side;
  };
  struct OwnNode : Node {
    Has<DriveInputComponent> Driver;
    Has<TeamGroupComponent> Side;
  };
  RelationMarkerSystem() { On<&RelationMarkerSystem::Mark>(); }

  void Mark(ComponentAddedEvent&, VehicleNode& vehicle, All<OwnNode> own) {
    // Removes an older marker first, so that a vehicle that is shown again gets one for its
    // present team. Kind 2 means the same team, 1 another team.
    vehicle.Entity->RemoveComponentIfPresent<RelationMarkerComponent>();
    vehicle.Entity->AddComponentOf<RelationMarkerComponent>(
        [&](auto& marker) { marker.Kind = vehicle.Side->Key == own->Side->Key ? 2 : 1; });
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, RelationMarkerSystem);

}  // namespace game
