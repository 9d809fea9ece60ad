/*
 * Checks that the damage sound follows a loss of health and that rapid damage does not keep
 * restarting it.
 */
#include "audio/vehicle/vehicle_event_sounds.h"

#include <gtest/gtest.h>

#include "audio/sound_battle.h"
#include "battle/vehicle/vehicle_state.h"

using namespace game;

TEST(VehicleEventSounds, DamageSoundPlaysOnlyWhenHealthIsLost) {
  test::SoundBattle battle;
  IEntity& tank = *battle.Add({.IsOwn = true}).Vehicle;
  struct Change {
    float Health;
    bool IsHit;
  };
  // Each value is compared with the one before it: 600 and 0 are losses, 900 is a repair, and the
  // second 900 changes nothing.
  for (const Change& change : {Change{1000, false}, {600, true}, {900, false}, {900, false}, {0, true}}) {
    tank.GetComponentOf<HealthComponent>().Value = change.Health;
    HealthChangedEvent told;
    tank.ScheduleEvent(told);
    EXPECT_EQ(test::IsHeard("VehicleDamage"), change.IsHit) << change.Health;
    // Longer than the clip of 1.2 s, so that a sound from one step is not heard in the next.
    battle.Run(1.3f);
  }
}

TEST(VehicleEventSounds, StreamDoesNotRestartTheDamageSound) {
  test::SoundBattle battle;
  IEntity& tank = *battle.Add({.IsOwn = true}).Vehicle;
  const auto plays = [&](float pause) {
    SoundCalls().clear();
    for (int i = 0; i < 8; ++i) {
      tank.GetComponentOf<HealthComponent>().Value -= 10;
      HealthChangedEvent told;
      tank.ScheduleEvent(told);
      battle.Run(pause);
    }
    return std::ranges::count_if(SoundCalls(), [](auto& call) {
      return call.What == SoundCall::Play && call.Source && call.Source->Clip->Name() == "VehicleDamage";
    });
  };
  // The hits come from 0 to 1.75 s. The first one plays until 1.2 s, so those up to 1.0 s are
  // skipped and the one at 1.25 s plays again.
  EXPECT_EQ(plays(0.25f), 2) << "each plays for 1.2 s";
  battle.Run(1);
  // Half a second apart, the hits no longer count as a stream, and each one restarts the sound
  // even while it still plays.
  EXPECT_EQ(plays(0.5f), 8);
}
