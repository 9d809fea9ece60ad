#pragma once

#include "framework/framework.h"

namespace game {

/// What is seen and heard of each sort of weapon, beside what all have. For the build functions of turrets.
struct WeaponLooks {
  static void AddArc(GameObject& turret);       // goes on firing at one target
  static void AddSpray(GameObject& turret);     // fills a cone while the trigger is held
  static void AddBolt(GameObject& turret);      // prepares each shot; has a sight
  static void AddPellets(GameObject& turret);   // many at once
  static void AddLauncher(GameObject& turret);  // its shots take their time, and a beam guides them
  static void AddSurge(GameObject& turret);     // charges for each shot
  static void AddRepeater(GameObject& turret);  // is held for each of its shots
};

}  // namespace game
