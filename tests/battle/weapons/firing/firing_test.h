#pragma once

#include <gtest/gtest.h>

#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/weapon_test.h"

namespace game {

/// The player's weapon. The events of its shots are kept.
struct FiringTest
    : WeaponTest<FireEvent, FireFollowEvent, DelayedFireEvent, FireStoppedEvent, FireReleasedEvent, ShotStrengthEvent> {
  FiringTest() {
    own = world.Add({.IsOwn = true});
    // Each way of firing that has its settings on the weapon reads the fire key.
    weapon = own.Weapon;
  }
  static std::size_t Shots() {
    EXPECT_EQ(Heard<FireEvent>::Events.size(), Heard<FireFollowEvent>::Events.size());
    EXPECT_EQ(Heard<FireEvent>::Events.size(), Heard<ShotStrengthEvent>::Events.size());
    return Heard<FireEvent>::Events.size();
  }
  void Frames(int count, float seconds = 0.1f) {
    for (int i = 0; i < count; ++i) world.Frame(seconds);
  }
  test::BattleVehicle own;
  IEntity* weapon;
};

}  // namespace game
