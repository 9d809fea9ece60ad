#pragma once

#include "framework/component.h"

namespace game {

// Which of these components a weapon has depends on its kind. The comments name the guns that have the component.

struct WeaponComponentA : PlainComponent {};  // every weapon
struct WeaponComponentB : PlainComponent {};  // light gun, arc gun, launcher
struct WeaponComponentC : PlainComponent {};  // all but the spray, arc and pellet guns
struct WeaponComponentD : PlainComponent {};  // all but the spray gun, pellet gun and launcher
struct WeaponComponentE : PlainComponent {};  // all but the spray gun
struct WeaponComponentF : PlainComponent {};  // all but the spray gun
struct WeaponComponentG : PlainComponent {};  // spray gun, pellet gun
struct WeaponComponentH : PlainComponent {};  // spray gun, pellet gun
struct WeaponComponentI : PlainComponent {};  // heavy gun
struct WeaponComponentJ : PlainComponent {};  // heavy gun: ready for a delayed shot
struct WeaponComponentK : PlainComponent {};  // surge gun
struct WeaponComponentL : PlainComponent {};  // launcher: fires projectiles

struct WeaponMarkerComponent : PlainComponent {};
struct WeaponFlagsComponent : PlainComponent {
  bool FirstFlag = false, SecondFlag = false;
  FIELDS(PlainComponent, FirstFlag, SecondFlag)
};

struct WeaponCueComponentA : PlainComponent {};  // the player could drive the vehicle at least once
struct WeaponCueComponentB : PlainComponent {};  // the player has lost control of the vehicle at least once

}  // namespace game
