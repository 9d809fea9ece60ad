#pragma once

#include <string>

namespace game {

/// What the person drives, as his items say.
struct PracticeVehicle {
  std::string Hull = "Practice", Paint = "Sand", Gun = "Practice";  // words in the names of their prefabs
  float Health = 1000, Speed = 12;                                  // m/s
  float Damage = 150, Reload = 2;                                   // of a hit; seconds
};

/// What a battle is fought by.
struct PracticeRules {
  int VehicleCount = 0;   // 0: as many as usual
  int Team = 1;           // of the person: 1 is blue, 2 is red
  double Length = 300;    // seconds
  float Gravity = 9.81f;  // m/s²
  bool HurtsFriends = false, DestroysAtBorder = false, CountsModules = true;
};

}  // namespace game
