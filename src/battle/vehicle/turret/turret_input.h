/*
 * Declares the system that reads the player's turret input in early frames, together with the
 * nodes that choose the weapon, its vehicle and the settings.
 */
#pragma once

#include "framework/system.h"

namespace game {

struct ControlEnabledComponent;
struct DriveInputComponent;
struct MouseAimByKeyComponent;
struct MouseAimSettingsComponent;
struct SceneObjectComponent;
struct TurretState;
class IInputService;
class VehicleGroupComponent;

/// Reads the keys and the mouse for the player's own turret.
class TurretInputSystem : public EntityLookup {
 public:
  struct TurretNode : Node {
    Has<TurretState> Turret;
    Has<SceneObjectComponent> Object;
  };
  // Joined to the weapon through the vehicle group: without both components on the vehicle,
  // ReadTurretInput does not run for its turret.
  struct OwnNode : Node {
    Has<DriveInputComponent> Driver;
    Has<ControlEnabledComponent> Control;
  };
  struct SettingsNode : Node {
    Has<MouseAimSettingsComponent> Mouse;
  };
  // Optional in ReadTurretInput. Its presence selects the mode in which the mouse aims only while
  // a key is held.
  struct MouseByKeyNode : Node {
    Has<MouseAimByKeyComponent> ByKey;
    Has<MouseAimSettingsComponent> Mouse;
  };

  TurretInputSystem();
  void ReadTurretInput(EarlyFrameEvent& event, TurretNode& weapon, Joined<VehicleGroupComponent, OwnNode>,
                       All<SettingsNode> settings, All<Optional<MouseByKeyNode>> byKey);
  void UpdateMouseAimActive(EarlyFrameEvent&, MouseByKeyNode& settings);

  // Static, so that the static helpers below can use it.
  static inline Injected<IInputService> InputService;

 private:
  static void ReadKeys(TurretState& turret);
  static void ReadMouse(TurretState& turret, MouseAimSettingsComponent& mouse, const Transform& object, float scale);
  static float MouseYawDelta(const Transform& object, float scale);
};

}  // namespace game
