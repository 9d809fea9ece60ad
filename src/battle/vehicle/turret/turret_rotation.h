#pragma once

#include "framework/system.h"

namespace game {

struct ChassisComponent;
struct ControlEnabledComponent;
struct DriveInputComponent;
struct MouseAimSettingsComponent;
struct SceneObjectComponent;
struct TurretConfigComponent;
struct TurretStabiliserComponent;
struct TurretState;
class VehicleGroupComponent;

/// Turns turrets: by keys, towards the aim of the mouse, back to the centre, or against the rotation of the hull.
class TurretRotationSystem : public EntityLookup {
 public:
  struct TurretNode : Node {
    Has<TurretState> Turret;
    Has<TurretConfigComponent> Config;
    Has<TurretStabiliserComponent> Stabiliser;
    Has<SceneObjectComponent> Object;
  };
  struct OwnVehicleNode : Node {
    Has<ChassisComponent> Chassis;
    Has<DriveInputComponent> Driver;
  };
  struct OtherVehicleNode : Node {
    Has<ChassisComponent> Chassis;
    Lacks<DriveInputComponent> IsDrivenByOthers;
  };
  struct SettingsNode : Node {
    Has<MouseAimSettingsComponent> Mouse;
  };
  struct StateNode : Node {
    Has<TurretState> Turret;
  };
  struct ControlNode : Node {
    Has<ControlEnabledComponent> Control;
  };

  TurretRotationSystem();
  void RotateOwn(EarlyFrameEvent& event, TurretNode& weapon, Joined<VehicleGroupComponent, OwnVehicleNode>,
                 All<SettingsNode> settings);
  void RotateOthers(FrameEvent& event, TurretNode& weapon, Joined<VehicleGroupComponent, OtherVehicleNode>);
  void StopTurret(ComponentRemovedEvent&, ControlNode&, Each<Joined<VehicleGroupComponent, StateNode>> weapon);
  void ClearPendingAim(ComponentRemovedEvent&, ControlNode&, Each<Joined<VehicleGroupComponent, StateNode>> weapon);
  void ClearInputAxis(ComponentRemovedEvent&, ControlNode&, Each<Joined<VehicleGroupComponent, StateNode>> weapon);

  /// Turns the turret by one step. If `mouse` is null, the turret does not follow the mouse.
  void Rotate(TurretNode& weapon, const MouseAimSettingsComponent* mouse, float seconds);

 private:
  void AnnounceAxis(TurretNode& weapon, float seconds);
};

}  // namespace game
