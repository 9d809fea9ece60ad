#pragma once

#include "framework/framework.h"

namespace game {

/// Adds the effects of battles to vehicles and weapons. For the build functions of prefabs.
struct EffectPrefabs {
  static void AddToBody(GameObject& body);
  static void AddToHull(GameObject& hull);
  static void AddToTurret(GameObject& turret);
  static void AddCartridges(GameObject& turret);  // empty cartridges fly out with each shot
  static void AddTracer(GameObject& turret);      // for guns that fire single bullets
};

}  // namespace game
