#pragma once

#include "framework/framework.h"

namespace game {

/// The sounds of this game: the recordings, their places, and the settings of the sound systems.
struct GameSounds {
  static void CreateEntities();  // creates the mixers, and the sounds of battles and menus

  // For the build functions of prefabs.
  static void AddToHull(GameObject& hull, float engineTone = 1);
  static void AddToTurret(GameObject& turret);
  static void AddGenerator(GameObject& hull);            // hums while the vehicle can drive
  static void AddLoading(GameObject& turret);            // follows each shot
  static void AddShot(GameObject& turret, float pitch);  // for guns that fire single shots
};

}  // namespace game
