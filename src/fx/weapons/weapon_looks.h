#pragma once

#include "framework/framework.h"

namespace game {

/// Adds the effects and sounds that only one kind of weapon has. For the build functions of turrets.
struct WeaponLooks {
  static void AddArc(GameObject& turret);       // fires continuously at one target
  static void AddSpray(GameObject& turret);     // fills a cone while the trigger is held
  static void AddBolt(GameObject& turret);      // prepares each shot; has a sight
  static void AddPellets(GameObject& turret);   // fires many pellets at once
  static void AddLauncher(GameObject& turret);  // fires slow shells that a beam guides
  static void AddSurge(GameObject& turret);     // charges for each shot
  static void AddRepeater(GameObject& turret);  // the trigger is held for each shot
  static void AddSeeker(GameObject& turret);    // fires when the trigger is released
  static void AddRocket(GameObject& turret);    // fires slow rockets that burst on walls and vehicles
};

}  // namespace game
