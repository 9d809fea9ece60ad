/*
 * Gives team vehicles a set of stats and raises them when a bonus joins the vehicle's group. The
 * stats are attached first, when the vehicle's node forms; each bonus handler then looks up the
 * vehicle of the same group, adds the bonus amounts to the stat of its kind and marks the vehicle
 * as changed. Stats with a maximum also rescale their current value, so that a half-full stat
 * stays half full.
 */
#include "extras/battle/hud/gauges/stat_bonuses.h"

#include "battle/hud/hud_nodes.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"
#include "model/battle/team.h"
#include "model/groups.h"

namespace game {

REGISTER(ArmourBonus);
REGISTER(MobilityBonus);
REGISTER(SupplyBonus);
REGISTER(StatsFrozenMarker);

// With 50 of 200 and a new maximum of 300, the share is 0.25 and the result is 75.
std::int32_t ScaledStats::Scaled(std::int32_t current, float oldMax, float newMax) {
  // A stat without a previous maximum starts full.
  const float share = oldMax > 0 ? static_cast<float>(current) / oldMax : 1;
  return Mathf::RoundToInt(share * newMax);
}

namespace {

class ScaledStatSystem : public EntityLookup {
 public:
  struct VehicleNode : Node {
    Has<TeamComponent> Team;
    Has<HealthRangeComponent> Health;
    Has<VehicleGroupComponent> Group;
  };
  struct GrowingNode : Node {
    Has<ArmourStat> Armour;
    Has<MobilityStat> Mobility;
    Has<SupplyStat> Supply;
    // A bonus that arrives while the vehicle has this marker changes nothing.
    Lacks<StatsFrozenMarker> CanGrow;
  };

  ScaledStatSystem() {
    On<&ScaledStatSystem::AddStats>();
    On<&ScaledStatSystem::GrowScaled>();
    On<&ScaledStatSystem::GrowTriple>();
    On<&ScaledStatSystem::GrowScaledPair>();
  }

  void AddStats(ComponentAddedEvent&, VehicleNode& vehicle) {
    // Objects that a vehicle deploys can have health too.
    const bool isVehicle = vehicle.Group->Key == vehicle.Entity->Id();
    // Without a team the vehicle gets no stats, so it never matches GrowingNode, which needs all
    // three.
    if (!isVehicle || vehicle.Team->Team == 0) return;
    vehicle.Entity->AddComponentIfAbsent<ArmourStat>();
    vehicle.Entity->AddComponentIfAbsent<MobilityStat>();
    vehicle.Entity->AddComponentIfAbsent<SupplyStat>();
    vehicle.Entity->AddComponentIfAbsent<BonusCountStat>();
    vehicle.Entity->AddComponentIfAbsent<BonusTimeStat>();
  }

  void GrowScaled(ComponentAddedEvent&, NodeWith<ArmourBonus>& bonus, OfSameVehicle<GrowingNode> vehicle) {
    Grow(vehicle->Armour->Max, vehicle->Armour->Current, bonus.Its->Delta);
    vehicle->Entity->AddComponentIfAbsent<StatsChangedMarker>();
  }
  // These values have no current amount to rescale, so plain addition is enough.
  void GrowTriple(ComponentAddedEvent&, NodeWith<MobilityBonus>& bonus, OfSameVehicle<GrowingNode> vehicle) {
    vehicle->Mobility->Speed += bonus.Its->Speed;
    vehicle->Mobility->Acceleration += bonus.Its->Acceleration;
    vehicle->Mobility->TurnSpeed += bonus.Its->TurnSpeed;
    vehicle->Entity->AddComponentIfAbsent<StatsChangedMarker>();
  }
  void GrowScaledPair(ComponentAddedEvent&, NodeWith<SupplyBonus>& bonus, OfSameVehicle<GrowingNode> vehicle) {
    Grow(vehicle->Supply->FirstMax, vehicle->Supply->FirstCurrent, bonus.Its->First);
    Grow(vehicle->Supply->SecondMax, vehicle->Supply->SecondCurrent, bonus.Its->Second);
    vehicle->Entity->AddComponentIfAbsent<StatsChangedMarker>();
  }

 private:
  // Both references point into the stat component, so the caller's stat changes in place.
  static void Grow(float& max, std::int32_t& current, float delta) {
    // This must come before `max` changes, because the share is measured against the old maximum.
    // For a new stat with 0 of 0, a delta of 100 gives 100 of 100.
    current = ScaledStats::Scaled(current, max, max + delta);
    max += delta;
  }
};
INSTALL("HudInstaller.RegisterSystems", 500, ScaledStatSystem);

}  // namespace
}  // namespace game
