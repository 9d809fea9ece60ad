#pragma once

#include "framework/component.h"

namespace game {

class TwoClipFitDriver;
class TwoPhaseClipDriver;

/// On turrets: the current movement of the barrel. Animations change these values.
class BarrelMotion : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view BoneName = "Barrel";  // name of the barrel below the visible turret

  float Recoil = 0;  // metres backwards
  float Turn = 0;    // degrees
  FIELDS(Behaviour, Recoil, Turn)

  /// For barrels that spin while they fire. `speed` is the parameter of the turret's animator for their speed.
  static void AddSpin(GameObject& turret, const std::string& speed);
  /// For barrels that are drawn back before each shot.
  static void AddDrawBack(GameObject& turret, TwoClipFitDriver& driver);
  /// For barrels that turn while their magazine is loaded.
  static void AddMagazine(GameObject& turret, const TwoPhaseClipDriver& driver);
};

}  // namespace game
