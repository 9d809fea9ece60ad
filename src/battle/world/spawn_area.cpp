/*
 * Decides whether the place where the player's vehicle has appeared is free. When the vehicle's
 * movement is snapped, the system gathers the positions of the other vehicles and compares them
 * with the ground below its own. The result is the presence or absence of SpawnAreaBlocked on the
 * vehicle, and destruction clears that marker.
 */
#include "battle/world/spawn_area.h"

#include <algorithm>

#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/sync/movement.h"
#include "battle/vehicle/sync/visual_smoothing.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"
#include "platform/physics/physics.h"
#include "services/math/game_layers.h"

namespace game {

REGISTER(SpawnAreaSettings);
REGISTER(SpawnAreaBlocked);

bool SpawnArea::IsFree(const Vector3& point, std::span<const Vector3> others, const SpawnAreaSettings& settings) {
  constexpr float length = 10000;
  RaycastHit ground;
  // Starting one unit higher lets the ray still meet ground that lies level with the point. No
  // ground within the length counts as not free.
  if (!Physics::Raycast(point + Vector3::Up, Vector3::Down, ground, length, LayerMasks::Ground)) return false;
  // Distances are measured from the ground below, not from the point itself. With a minimum of 5,
  // a vehicle at 4.9 blocks the place and one at exactly 5 does not; with no others the place is
  // free.
  return std::ranges::none_of(
      others, [&](const Vector3& other) { return settings.MinimumDistance > Vector3::Distance(other, ground.Point); });
}

/// Removes the marker first, because only a new marker makes the server send another place.
void SpawnArea::MarkBlocked(IEntity& entity) {
  MarkFree(entity);
  entity.AddComponentOf<SpawnAreaBlocked>();
}
void SpawnArea::MarkFree(IEntity& entity) { entity.RemoveComponentIfPresent<SpawnAreaBlocked>(); }

namespace {

/// Checks whether the player's vehicle has appeared in a free place.
class SpawnAreaSystem : public EntityLookup {
 public:
  struct OwnVehicleNode : Node {
    Has<DriveInputComponent> Driver;
    Has<BodyObjectComponent> Body;
    Lacks<DestroyedComponent> IsNoWreck;  // excluded, because a wreck also gets a MovementSnappedEvent
  };
  // Wrecks are not left out here, so they can block a place too.
  struct OtherVehicleNode : Node {
    Has<VisualPoseComponent> Pose;
    // Without this the vehicle could find itself among the others and block its own place.
    Lacks<DriveInputComponent> IsOther;
  };
  struct SettingsNode : Node {
    Has<SpawnAreaSettings> Settings;
  };
  struct DestroyedNode : Node {
    Has<SpawnAreaBlocked> IsBlocked;
    Has<DestroyedComponent> IsDestroyed;
  };

  SpawnAreaSystem() {
    On<&SpawnAreaSystem::CheckArea>();
    On<&SpawnAreaSystem::ForgetDestroyed>();
  }

  void CheckArea(MovementSnappedEvent&, OwnVehicleNode& vehicle, All<NodeList<OtherVehicleNode>> others,
                 All<SettingsNode> battle) {
    std::vector<Vector3> places;
    for (const OtherVehicleNode& other : others) places.push_back(other.Pose->Position);
    bool isFree = SpawnArea::IsFree(vehicle.Body->GameObject->GetTransform()->Position(), places, *battle->Settings);
    (isFree ? SpawnArea::MarkFree : SpawnArea::MarkBlocked)(*vehicle.Entity);
  }
  void ForgetDestroyed(ComponentAddedEvent&, DestroyedNode& vehicle) { SpawnArea::MarkFree(*vehicle.Entity); }
};

}  // namespace

INSTALL("BattleInstaller.RegisterWorldSystems", 500, SpawnAreaSystem);

}  // namespace game
