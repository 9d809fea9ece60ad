/*
 * Spawns a sound effect with two clips seven times, 0.2 s apart, and tells from the copies in the
 * world which calls made a sound.
 */
#include "audio/weapons/shot_sounds.h"

#include "fx/beams/beam_weapon_world.h"
#include "fx/effect_world.h"

using namespace game;
using test::EffectWorld;
using test::Named;
using namespace test;
using ShotSoundsTest = BeamWeaponTest;

TEST_F(ShotSoundsTest, ClipsAlternateWithAPauseInBetween) {
  Ref<RotatingClipSoundEffect> spawner = GameObject::Create("Spawner")->AddComponent<RotatingClipSoundEffect>();
  spawner->EffectPrefab =
      GameObject::Prefab("Sound", [](GameObject& object) { object.AddComponent<AudioSource>(); })->GetTransform();
  // Longer than the 7 * 0.2 = 1.4 s of the loop, so the copies still exist when they are
  // collected.
  spawner->Lifetime = 10;
  spawner->Clips = {New<AudioClip>(), New<AudioClip>()};
  for (int i = 0; i < 7; ++i) {
    spawner->SpawnAt({static_cast<float>(i), 0, 0});
    world.Run(0.2f);
  }
  std::map<float, Ref<AudioClip>> played;  // clips by position
  for (const Ref<GameObject>& sound : Named("Sound (copy)")) {
    played[sound->GetTransform()->Position().X] = sound->GetComponent<AudioSource>()->Clip;
  }
  // Calls 0, 3 and 6 lie 0.6 s apart and take the clips in turn.
  EXPECT_EQ(played, (decltype(played){{0, spawner->Clips[0]}, {3, spawner->Clips[1]}, {6, spawner->Clips[0]}}));
}
