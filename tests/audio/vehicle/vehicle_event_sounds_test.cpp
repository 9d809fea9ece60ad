#include "audio/vehicle/vehicle_event_sounds.h"

#include <gtest/gtest.h>

#include "audio/sound_battle.h"
#include "battle/vehicle/vehicle_state.h"

using namespace game;

TEST(VehicleEventSounds, OnlyALossOfHealthSoundsLikeAHit) {
  test::SoundBattle battle;
  IEntity& tank = *battle.Add({.IsOwn = true}).Vehicle;
  struct Change {
    float Health;
    bool IsHit;
  };
  for (const Change& change : {Change{1000, false}, {600, true}, {900, false}, {900, false}, {0, true}}) {
    tank.GetComponentOf<HealthComponent>().Value = change.Health;
    HealthChangedEvent told;
    tank.ScheduleEvent(told);
    EXPECT_EQ(test::IsHeard("VehicleDamage"), change.IsHit) << change.Health;
    battle.Run(1.3f);
  }
}
