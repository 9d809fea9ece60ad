#pragma once

#include "framework/framework.h"

namespace game {

/// What battles look like beside their vehicles. For the build functions of prefabs.
struct EffectPrefabs {
  static void AddToBody(GameObject& body);
  static void AddToHull(GameObject& hull);
  static void AddToTurret(GameObject& turret);
  static void AddCartridges(GameObject& turret);  // empty ones fly out with each shot
  static void AddTracer(GameObject& turret);      // of guns that shoot one bullet
};

}  // namespace game
