/*
 * Takes a weapon through its firing states in a simulated battle by adding and removing state
 * components, and asks after given stretches of game time which clips can be heard. The first test
 * swaps the weapon's sound set for four named entries and follows it from charging through the
 * shot to draining. The second sends one shot event to an own and to a foreign vehicle, and
 * expects the sounds only from the foreign one.
 */
#include "audio/weapons/charging_sounds.h"

#include <gtest/gtest.h>

#include "audio/mixing/volume_fades.h"
#include "audio/players/sound_prefabs.h"
#include "audio/sound_battle.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/firing/fire_states.h"
#include "battle/weapons/weapon_settings.h"
#include "model/vehicle/weapon_state.h"

using namespace game;
using test::IsHeard;
using test::SoundBattle;

TEST(ChargingSounds, ChargingSoundEndsWhenTheWeaponIsReady) {
  SoundBattle battle;
  test::BattleVehicle tank = battle.Add({});
  auto entry = [](const char* name, float length, float delay = 0) {
    return SoundSetEntry{
        SoundPrefab<VolumeFadeOut>({name, length}, [](VolumeFadeOut& fade) { fade.SetEnabled(false); }), 0, delay};
  };
  auto settings = GameObject::Create("Sounds")->AddComponent<SoundSetSettings>();
  settings->Charge = entry("Charge", 4);
  settings->Shot = entry("Bang", 1);
  settings->Tail = entry("Tail", 2, 0.5f);
  settings->Drain = entry("Drain", 3);
  IEntity& weapon = *tank.Weapon;
  weapon.AddComponentOf<ReadinessSettings>([](auto& times) {
    times.ChargeTime = 1.5f;
    times.DrainTime = 2;
  });
  weapon.AddComponentOf<WeaponReadiness>([](auto& readiness) { readiness.Value = 0.5f; });
  weapon.RemoveComponentOf<SoundSetSettings>();  // removes the sounds of its turret
  weapon.AddComponent(settings);

  // The first two stays last 1.4 + 0.2 = 1.6 s, past the charge time of 1.5 s, so the third entry
  // must find the sound stopped although its clip lasts 4 s. Entering the state again may neither
  // cut the sound short nor restart it.
  for (float heard : {1.4f, 0.2f, 0.0f}) {  // enters this state several times, as a weapon does while it charges
    weapon.AddComponentOf<ReadyToFireState>();
    EXPECT_EQ(IsHeard("Charge"), heard > 0);
    battle.Run(heard);
    weapon.RemoveComponentOf<ReadyToFireState>();
  }
  for (int shot = 0; shot < 2; ++shot) {
    weapon.AddComponentOf<TriggerDownState>();
    battle.Run(1.4f);
    EXPECT_TRUE(IsHeard("Charge")) << shot;
    battle.Run(0.2f);
    EXPECT_FALSE(IsHeard("Charge")) << shot;
    weapon.RemoveComponentOf<TriggerDownState>();
  }
  weapon.AddComponentOf<TriggerDownState>();
  weapon.AddComponentOf<FiringState>();
  EXPECT_FALSE(IsHeard("Charge"));
  EXPECT_TRUE(IsHeard("Bang"));
  EXPECT_TRUE(IsHeard("Tail"));
  for (int i = 0; i < 2; ++i) {
    weapon.AddComponentOf<DrainingState>();
    EXPECT_EQ(settings->Drain.Source->Volume(), 1) << "also after it has faded once";
    EXPECT_FALSE(IsHeard("Bang"));
    // The fade lasts 1 s, half of the 2 s drain time, so after 0.5 s the volume is about 0.5.
    battle.Run(0.5f);
    EXPECT_NEAR(settings->Drain.Source->Volume(), 0.5f, 0.02f) << "over half of the drain time";
    weapon.RemoveComponentOf<DrainingState>();
  }
}

TEST(ChargingSounds, ShotOfAnotherPlayerIsHeard) {
  for (const bool isOwn : {false, true}) {
    SoundBattle battle;
    const test::BattleVehicle tank = battle.Add({.IsOwn = isOwn});
    tank.Weapon->AddComponentOf<ReadinessSettings>();
    BarrelDirectionEvent shot;  // the states before the shot exist only in the shooter's game
    tank.Weapon->ScheduleEvent(shot);
    for (const char* sound : {"ChargeShot", "ChargeTail"}) EXPECT_EQ(IsHeard(sound), !isOwn) << sound;
  }
}
