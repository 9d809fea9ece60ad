#pragma once

#include "framework/entity.h"
#include "framework/event.h"

namespace game {

// Questions that the menus ask. The tutorial's systems answer them at once. Ids are those of items on the market.

struct TutorialRunningQueryEvent : EcsEvent {
  bool Running = false;
  static bool Ask();
};
/// Asks whether the player has enough points for a module.
struct ThresholdQueryEvent : EcsEvent {
  EntityId Id = 0;
  bool Reached = false;
};
struct ObtainThresholdQuery : ThresholdQueryEvent {  // about the points that unlock the module
  static bool Ask(EntityId module);
};

}  // namespace game
