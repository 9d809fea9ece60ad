/*
 * Declares the entity filters that the systems of the battle display share. A handler that takes
 * one of these nodes works on entities that have its `Has` components and none of its `Lacks`
 * components. A derived node adds a condition to its base, so a vehicle that matches
 * `DrivingVehicle` also matches `OwnVehicle`.
 */
#pragma once

#include "battle/camera/camera_component.h"
#include "battle/hud/hud_panel.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/world/battle_progress.h"
#include "framework/node.h"
#include "model/battle/battle.h"
#include "model/battle/player.h"
#include "model/groups.h"
#include "platform/machine/screen.h"

namespace game {

/// Nodes that many systems of the battle display use.
struct HudNodes {
  struct Display : Node {
    Has<BattleHudPanel> Panel;
  };
  struct Battle : Node {
    Has<BattleComponent> IsBattle;
  };
  struct EndedBattle : Battle {
    Has<OutcomeRecord> Outcome;
  };
  struct LocalPlayer : Node {
    Has<LocalPlayerComponent> IsLocal;
    Has<TeamGroupComponent> Side;
  };
  struct OwnVehicle : Node {
    Has<DriveInputComponent> Driver;
    Has<PartsShownMarker> IsThere;
  };
  struct DrivingVehicle : OwnVehicle {
    Has<ControlEnabledComponent> Drives;
  };
  // `DriveInputComponent` decides between the two: an entity cannot match this node and
  // `OwnVehicle` at the same time.
  struct OtherVehicle : Node {
    Has<PartsShownMarker> IsThere;
    Has<RigidbodyComponent> Body;
    Has<VehicleGroupComponent> Group;
    Lacks<DriveInputComponent> IsNotOwn;
  };
  struct BattleCamera : Node {
    Has<CameraComponent> View;
  };
};

template <class N>
using OfSameVehicle = Joined<VehicleGroupComponent, N>;

}  // namespace game
