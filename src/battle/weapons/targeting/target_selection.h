#pragma once

#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/targeting/current_target.h"
#include "battle/weapons/targeting/shot_requests.h"
#include "framework/system.h"
#include "model/vehicle/weapon_state.h"

namespace game {

struct BotBrain;
struct DestroyedComponent;
struct DriveInputComponent;
struct HealthComponent;
struct LineOfSightSettings;
struct PierceFalloff;
struct ReleasePoint;
struct TargetSelectionSettings;
class VehicleGroupComponent;

/// To the weapon: searches for a target between two shots.
struct TargetScanEvent : EcsEvent {};
/// To the weapon: the search between two shots is complete.
struct TargetScanCastEvent : TargetingEvent {
  using TargetingEvent::TargetingEvent;
};

/// Chooses the best ray of a targeting pass, and updates the current target of the weapon.
class TargetSelection : public EntityLookup {
 public:
  static constexpr float Tolerance = 0.2f;     // metres on one axis that a target has to move before an update is sent
  static constexpr float ScanInterval = 0.1f;  // seconds

  struct PierceNode : Node {
    Has<PierceFalloff> Falloff;
  };
  struct ShooterNode : Node {
    Has<WeaponKindComponent> Kind;
  };
  struct OwnVehicleNode : Node {
    Has<DriveInputComponent> Driver;
  };
  struct BotVehicleNode : Node {
    Has<BotBrain> Driver;
    Lacks<DriveInputComponent> HasNoPerson;
  };
  struct SelectingNode : Node {
    Has<TargetSelectionSettings> Settings;
    Has<TargetTracking> Tracking;
    Has<LatestTargetResult> Latest;
  };

  struct WreckNode : Node {
    Has<DestroyedComponent> IsDestroyed;
    Has<HealthComponent> IsVehicle;  // a vehicle's mines can also be destroyed
  };

  TargetSelection();
  void SelectBest(ResolveHitsEvent& event, Node& shooter, Self<Optional<PierceNode>> pierce);

  void StartOwnShot(FireFollowEvent&, ShooterNode& weapon, Joined<VehicleGroupComponent, OwnVehicleNode>);
  void StartBotShot(FireFollowEvent&, ShooterNode& weapon, Joined<VehicleGroupComponent, BotVehicleNode>);

  void OnResult(TargetingCastEvent& event, SelectingNode& weapon);
  void UpdateAfterShot(TargetingCastEvent& event, SelectingNode& weapon);
  void OnScanResult(TargetScanCastEvent& event, SelectingNode& weapon);
  void UpdateAfterScan(TargetScanCastEvent& event, SelectingNode& weapon);

  void StartScanning(ComponentAddedEvent&, SelectingNode& weapon);
  void StopScanning(ComponentRemovedEvent&, SelectingNode& weapon);
  void PeriodicScan(TargetScanEvent&, SelectingNode& weapon, Joined<VehicleGroupComponent, Optional<WreckNode>> wreck);

  void Acquire(IEntity& weapon, const TargetingData& data, const TargetSelectionSettings& settings,
               TargetTracking& tracking);
  void Update(SelectingNode& weapon, const TargetingData& data, bool isForced);

  static bool IsNear(const HitSnapshot& a, const HitSnapshot& b);
  static bool IsNear(const StaticHit& a, const StaticHit& b);

 private:
  void Shoot(ShooterNode& weapon);
  void AcquireOrDrop(const TargetingData& data, SelectingNode& weapon);
  void CheckSight(IEntity& weapon, const HitSnapshot& target);
};

}  // namespace game
