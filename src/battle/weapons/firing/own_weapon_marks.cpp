/*
 * Keeps the markers on the weapons of the player's vehicle in step with the input and with the
 * state of the vehicle. The handlers compare the state in each frame instead of waiting for a
 * change, so a weapon that joins the vehicle while the key is already down still gets its marker.
 */
#include "battle/weapons/firing/own_weapon_marks.h"

#include "battle/input/action_names.h"
#include "battle/input/input_service.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"
#include "model/groups.h"
#include "model/vehicle/weapon_state.h"
#include "services/scene/entity_extensions.h"

namespace game {

namespace {

/// Marks the player's weapons while the turret is held in place, and while the vehicle is a ghost or solid.
class HeldActionSystem : public EntityLookup {
 public:
  struct OwnVehicleNode : Node {
    Has<DriveInputComponent> Driver;
  };
  struct WeaponNode : Node {
    Has<WeaponKindComponent> Weapon;
  };
  using WeaponOf = Each<Joined<VehicleGroupComponent, WeaponNode>>;

  HeldActionSystem() {
    On<&HeldActionSystem::MarkHeld>();
    On<&HeldActionSystem::UnmarkReleased>();
    On<&HeldActionSystem::RelayGhost>();
  }
  // This handler and UnmarkReleased test opposite conditions, and neither acts on a weapon that is
  // already in the right state.
  void MarkHeld(FrameEvent&, OwnVehicleNode&, WeaponOf weapon) {
    if (Input->IsActionHeld(TurretActions::Hold)) weapon->Entity->AddComponentIfAbsent<ActionHeldMarker>();
  }
  void UnmarkReleased(FrameEvent&, OwnVehicleNode&, WeaponOf weapon) {
    if (!Input->IsActionHeld(TurretActions::Hold)) weapon->Entity->RemoveComponentIfPresent<ActionHeldMarker>();
  }
  void RelayGhost(FrameEvent&, OwnVehicleNode& vehicle, WeaponOf weapon) {
    // Names the markers that exclude each other, so that a weapon changes from one to the other.
    // Static, so it is built once and not for each weapon in each frame.
    static const EntityExtensions::Group markers{&ClassOf<SolidWeaponMarker>(), &ClassOf<GhostWeaponMarker>()};
    if (vehicle.Entity->HasComponentOf<GhostComponent>()) {
      EntityExtensions::AddComponentOfType<GhostWeaponMarker>(*weapon->Entity, markers);
    } else {
      EntityExtensions::AddComponentOfType<SolidWeaponMarker>(*weapon->Entity, markers);
    }
  }

  static inline Injected<IInputService> Input;
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, HeldActionSystem);

}  // namespace game
