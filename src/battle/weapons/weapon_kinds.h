#pragma once

#include "framework/component.h"

namespace game {

// What distinguishes the kinds of weapons for the systems that serve them.

struct WeaponComponentA : PlainComponent {};  // every weapon
struct WeaponComponentB : PlainComponent {};
struct WeaponComponentC : PlainComponent {};
struct WeaponComponentD : PlainComponent {};
struct WeaponComponentE : PlainComponent {};
struct WeaponComponentF : PlainComponent {};
struct WeaponComponentG : PlainComponent {};
struct WeaponComponentH : PlainComponent {};
struct WeaponComponentI : PlainComponent {};
struct WeaponComponentJ : PlainComponent {};  // ready for a delayed shot
struct WeaponComponentK : PlainComponent {};
struct WeaponComponentL : PlainComponent {};  // fires projectiles

struct WeaponMarkerComponent : PlainComponent {};
struct WeaponFlagsComponent : PlainComponent {
  bool FirstFlag = false, SecondFlag = false;
  FIELDS(PlainComponent, FirstFlag, SecondFlag)
};

// The vehicle could drive once; it could not any more once.
struct WeaponCueComponentA : PlainComponent {};
struct WeaponCueComponentB : PlainComponent {};

}  // namespace game
