#pragma once

#include "app/autopilot/self_drive.h"
#include "app/game_run.h"
#include "battle/vehicle/bot_brain.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"
#include "practice/practice_player.h"

namespace test {

/// The player's vehicle while it can drive.
struct DrivingNode : game::Node {
  game::Has<game::DriveInputComponent> Own;
  game::Has<game::ControlEnabledComponent> Control;
};

/// Starts the game and a battle. Returns the player's vehicle as soon as it can drive.
inline game::IEntity& EnterBattle(GameRun& run) {
  run.Enter();
  game::SelfDrive::PressesPlay() = true;
  const bool isConnected = run.Until(&GameRun::IsConnected);
  if (!isConnected || !run.Until([] { return game::IEngine::Select<DrivingNode>().size() == 1; })) {
    throw platform::InvalidOperationError("the battle did not start in time");
  }
  return *game::IEngine::NodesOfType<DrivingNode>()[0].Entity;
}

/// Lets the test drive a bot, as if it belonged to a player on another computer.
inline void DriveElsewhere(GameRun& run, game::ServerClient& server, game::EntityId vehicle) {
  run.Enter();
  const game::IEntity& bot = game::EntityLookup::GetEntityById(vehicle);
  server.Remove<game::BotCombat>(server.Get(vehicle));
  if (!run.Until([&] { return !bot.HasComponentOf<game::BotBrain>(); }, 300))
    throw platform::InvalidOperationError("the client still drives the bot");
}

}  // namespace test
