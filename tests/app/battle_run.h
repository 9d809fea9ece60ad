#pragma once

#include "app/game_run.h"
#include "app/practice/self_drive.h"
#include "battle/vehicle/vehicle_state.h"

namespace test {

/// The player's vehicle while he drives.
struct DrivingNode : game::Node {
  game::Has<game::DriveInputComponent> Own;
  game::Has<game::ControlEnabledComponent> Control;
};

/// From the start of the game into a battle, until the player drives: his vehicle.
inline game::IEntity& EnterBattle(GameRun& run) {
  game::SelfDrive::PressesPlay() = true;
  const bool isConnected = run.Until(&GameRun::IsConnected);
  if (!isConnected || !run.Until([] { return game::IEngine::Select<DrivingNode>().size() == 1; })) {
    throw platform::InvalidOperationError("the player does not get into a battle");
  }
  return *game::IEngine::NodesOfType<DrivingNode>()[0].Entity;
}

}  // namespace test
