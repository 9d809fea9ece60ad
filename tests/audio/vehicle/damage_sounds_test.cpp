/*
 * Checks that the hit sound belongs to the own vehicle, is limited in rate and stays silent on
 * repair.
 */
#include "audio/vehicle/damage_sounds.h"

#include <gtest/gtest.h>

#include "audio/sound_battle.h"
#include "battle/vehicle/vehicle_state.h"

using namespace game;

TEST(DamageSounds, DamageSoundPlaysAtMostTwiceASecond) {
  test::SoundBattle battle;
  const test::BattleVehicle own = battle.Add({.IsOwn = true}), other = battle.Add({.Position = {20, 0, 0}});
  const auto isHeard = [&](const test::BattleVehicle& vehicle, float damage = 10) {
    SoundCalls().clear();
    vehicle.Vehicle->GetComponentOf<HealthComponent>().Value -= damage;
    battle.Engine().ScheduleEvent(HealthChangedEvent(), *vehicle.Vehicle);
    // No frame runs between the event and this check, so the sound must start while the event is
    // being handled.
    return std::ranges::any_of(SoundCalls(), [](auto& call) {
      return call.What == SoundCall::Play && call.Source && call.Source->Clip->Name() == "VehicleHit";
    });
  };
  EXPECT_FALSE(isHeard(other));
  EXPECT_TRUE(isHeard(own));
  battle.Run(0.3f);
  EXPECT_FALSE(isHeard(own));
  battle.Run(0.3f);
  // This hit comes 0.6 s after the last one that was heard. The silent hit in between must not
  // restart the wait, or only 0.3 s would count.
  EXPECT_TRUE(isHeard(own));
  battle.Run(0.6f);
  EXPECT_FALSE(isHeard(own, -10)) << "it was repaired";
}
