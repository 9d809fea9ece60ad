#pragma once

#include "framework/component.h"

namespace game {

/// What a vehicle and its weapon are made of. Lengths in metres: the hull is 3 wide and 5 long and stands on y = 0.
struct VehiclePrefabs {
  static Ref<GameObject> Body();                               // colliders, without a look
  static Ref<GameObject> Hull(const std::string& paint = {});  // what is seen of it
  static Ref<GameObject> Turret();                             // turns, and carries the muzzles
  static void BuildTurret(GameObject& turret);                 // what all turrets have
  static Ref<GameObject> TurretView();                         // what is seen of it; flies off at the end
};

/// How a kind of vehicle drives.
struct VehicleKinds {
  using Components = std::vector<std::shared_ptr<IComponent>>;

  static Components Medium();        // 12 m/s, agile
  static Components Slow();          // patrols
  static Components MediumTurret();  // for its weapon
};

}  // namespace game
