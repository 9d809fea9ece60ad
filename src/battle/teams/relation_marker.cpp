/*
 * Keeps a marker on each shown vehicle that tells friend from enemy. Vehicles are judged when they
 * appear, and all of them again when the player's own vehicle or the local player with a team is
 * added, so the order of arrival doesn't matter. The marker goes when the vehicle no longer
 * matches its node.
 */
#include "battle/teams/relation_marker.h"

#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"
#include "model/battle/player.h"
#include "model/battle/team.h"
#include "model/groups.h"

namespace game {

namespace {

/// Marks each vehicle as a friend or an enemy of the player. For a spectator without a side, side 1 has the friends,
/// because all parts of the display show side 1 in blue then.
class RelationMarkerSystem : public EntityLookup {
 public:
  struct VehicleNode : Node {
    Has<PartsShownMarker> IsThere;
    Has<RigidbodyComponent> Body;
  };
  struct OwnNode : Node {
    Has<DriveInputComponent> Driver;
  };
  struct PlayerNode : Node {
    Has<LocalPlayerComponent> IsLocal;
    Has<TeamGroupComponent> Side;
  };
  RelationMarkerSystem() {
    On<&RelationMarkerSystem::Mark>();
    On<&RelationMarkerSystem::MarkAll>();
    On<&RelationMarkerSystem::MarkAllForPlayer>();
    On<&RelationMarkerSystem::Unmark>();
  }

  // The player's own vehicle is the first choice for comparison, then the local player; with
  // neither, the vehicle's side alone decides.
  void Mark(ComponentAddedEvent&, VehicleNode& vehicle, All<Optional<OwnNode>> own, All<Optional<PlayerNode>> player) {
    SetKind(*vehicle.Entity, own      ? KindFor(*own->Entity, *vehicle.Entity)
                             : player ? KindFor(*player->Entity, *vehicle.Entity)
                                      : KindBySide(*vehicle.Entity));
  }
  /// Marks the vehicles that were already in the battle when the player joined.
  void MarkAll(ComponentAddedEvent&, OwnNode& own, All<NodeList<VehicleNode>> vehicles) {
    for (VehicleNode& vehicle : vehicles) SetKind(*vehicle.Entity, KindFor(*own.Entity, *vehicle.Entity));
  }
  void MarkAllForPlayer(ComponentAddedEvent&, PlayerNode& player, All<NodeList<VehicleNode>> vehicles) {
    for (VehicleNode& vehicle : vehicles) SetKind(*vehicle.Entity, KindFor(*player.Entity, *vehicle.Entity));
  }
  void Unmark(ComponentRemovedEvent&, VehicleNode& vehicle) {
    vehicle.Entity->RemoveComponentIfPresent<RelationMarkerComponent>();
  }

 private:
  // The vehicle with the drive input is a friend even without a team. Any other vehicle that
  // shares no team group with the player is an enemy.
  static std::uint8_t KindFor(const IEntity& player, const IEntity& vehicle) {
    return vehicle.HasComponentOf<DriveInputComponent>() || player.IsInSameGroup<TeamGroupComponent>(vehicle) ? 2 : 1;
  }
  // Side 1 gives 2 (friend), any other side gives 1 (enemy), and a vehicle without a side gives 0.
  static std::uint8_t KindBySide(const IEntity& vehicle) {
    auto* side = vehicle.TryGetComponentOf<TeamComponent>();
    return !side ? 0 : side->Team == 1 ? 2 : 1;
  }
  static void SetKind(IEntity& vehicle, std::uint8_t kind) {
    auto* marker = vehicle.TryGetComponentOf<RelationMarkerComponent>();
    // An unchanged kind leaves the marker alone, so repeated marking doesn't remove and add it
    // again. A changed kind replaces the whole component instead of writing to it.
    if (marker && marker->Kind == kind) return;
    vehicle.RemoveComponentIfPresent<RelationMarkerComponent>();
    vehicle.AddComponentOf<RelationMarkerComponent>([&](auto& added) { added.Kind = kind; });
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, RelationMarkerSystem);

}  // namespace game
