#pragma once

#include "framework/framework.h"

namespace game {

/// What battles look like beside their vehicles. For the build functions of prefabs.
struct EffectPrefabs {
  static void AddToBody(GameObject& body);
  static void AddToHull(GameObject& hull);
  static void AddToTurret(GameObject& turret);
};

}  // namespace game
