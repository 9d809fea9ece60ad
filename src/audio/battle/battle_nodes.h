#pragma once

#include "battle/vehicle/vehicle_state.h"
#include "battle/world/battle_progress.h"
#include "framework/node.h"
#include "model/groups.h"

namespace game {

/// Nodes to which the sounds of a battle react.
struct BattleNodes {
  struct OwnVehicle : Node {
    Has<DriveInputComponent> Driver;
    Has<TeamGroupComponent> Side;
  };
  struct Side : Node {
    Has<TeamGroupComponent> Side;
    Has<TeamScoreComponent> Score;
  };
  struct Waiting : Node {
    Has<BattleWaitingComponent> IsWaiting;
  };
  struct Over : Node {
    Has<OutcomeRecord> Outcome;
  };
};

}  // namespace game
