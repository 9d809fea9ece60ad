/*
 * Registers the bot's components and event, and tells whether a vehicle has player input or a bot
 * brain here.
 */
#include "battle/vehicle/bot_brain.h"

#include "battle/vehicle/vehicle_state.h"

namespace game {

REGISTER(BotDestination);
REGISTER(BotCombat);
REGISTER(BotIdComponent);
REGISTER(BotIdEvent);
REGISTER(FireBlockMarker);

bool BotBrain::IsDrivenHere(const IEntity& vehicle) {
  return vehicle.HasComponentOf<DriveInputComponent>() || vehicle.HasComponentOf<BotBrain>();
}

}  // namespace game
