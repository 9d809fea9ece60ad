#pragma once

#include "framework/component.h"

namespace game {

/// On turrets: how their barrel is moved. Animations write it.
class BarrelMotion : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view BoneName = "Barrel";  // below the turret that is seen

  float Recoil = 0;  // metres back
  float Turn = 0;    // degrees
  FIELDS(Behaviour, Recoil, Turn)

  /// For barrels that turn while they fire, as fast as this parameter of the turret's animator says.
  static void AddSpin(GameObject& turret, const std::string& speed);
};

}  // namespace game
