/*
 * Adds and removes the firing state of a weapon's trigger and checks that the audio source given
 * to its behaviour plays just in between; the 10 s clip can't end by itself during the test.
 */
#include "audio/weapons/trigger_sound.h"

#include "battle/weapons/firing/trigger_state.h"
#include "fx/effect_world.h"
#include "platform/audio/testing.h"

using namespace game;
using test::EffectWorld;
using test::Named;
using namespace test;

TEST(TriggerSound, WeaponPlaysASoundWhileItsTriggerIsHeld) {
  EffectWorld world;
  IEntity& weapon = world.AddWeapon();
  Ref<AudioSource> source = GameObject::Create("Hum")->AddComponent<AudioSource>();
  source->Clip = New<AudioClip>("Hum", 10.0f);
  world.AddBehaviour<HeldTriggerSound>(weapon).Source = source;
  weapon.AddComponentOf<TriggerFiringState>();
  EXPECT_TRUE(source->IsPlaying());
  weapon.RemoveComponentOf<TriggerFiringState>();
  EXPECT_FALSE(source->IsPlaying());
}
