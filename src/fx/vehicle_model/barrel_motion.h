#pragma once

#include "framework/component.h"

namespace game {

/// On turrets: the current movement of the barrel. Animations change these values.
class BarrelMotion : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view BoneName = "Barrel";  // name of the barrel below the visible turret

  float Recoil = 0;  // metres backwards
  float Turn = 0;    // degrees
  FIELDS(Behaviour, Recoil, Turn)

  /// For barrels that spin while they fire. `speed` is the parameter of the turret's animator for their speed.
  static void AddSpin(GameObject& turret, const std::string& speed);
};

}  // namespace game
