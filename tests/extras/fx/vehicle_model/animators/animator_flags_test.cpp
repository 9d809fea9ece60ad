/*
 * Checks how weapon states reach the animator as flags and how aiming events start sounds. One
 * flag is counted, so several users can share it; the others follow the presence of a component on
 * the weapon. Sounds depend on the target, on control over the weapon and on a throttle.
 */
#include "extras/fx/vehicle_model/animators/animator_flags.h"

#include "audio/vehicle/part_sounds.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/firing/fire_states.h"
#include "battle/weapons/targeting/current_target.h"
#include "extras/audio/weapons/shared_shot_sound.h"
#include "fx/vehicle_model/animators/weapon_animation.h"

using namespace test;
using AnimatorFlagsTest = WeaponAnimationTest;

TEST_F(AnimatorFlagsTest, SharedFlagIsClearedByItsLastUser) {
  Ref<AnimatorBoolCounter> counter = GameObject::Create("Counter", [&](GameObject& object) {
                                       Ref<AnimatorBoolCounter> made = object.AddComponent<AnimatorBoolCounter>();
                                       made->AnimatorSource = animator;
                                       made->ParameterName = "Lit";
                                     })->GetComponent<AnimatorBoolCounter>();
  counter->Acquire();
  counter->Acquire();
  counter->Release();
  // One of two holders is left, so the flag stays set.
  EXPECT_TRUE(animator->GetBool("Lit"));
  counter->Release();
  EXPECT_FALSE(animator->GetBool("Lit"));
  counter->Release();
  // The count is not held at zero: a release too many leaves it at -1.
  EXPECT_EQ(counter->Holders, -1);

  AddDriver<AnimatorBoolDriver>();
  AddAnimator();
  weapon.AddComponentOf<FiringState>();
  // The flag changes as soon as the state is added or removed, with no frame between.
  EXPECT_TRUE(animator->GetBool("Charging"));
  weapon.RemoveComponentOf<FiringState>();
  EXPECT_FALSE(animator->GetBool("Charging"));
}

TEST_F(AnimatorFlagsTest, WeaponAnimatesItsAimAndPlaysSoundsWithItsShots) {
  AddDriver<SecondAnimatorBoolDriver>();
  AddAnimator();
  Ref<SoundPlayer> player = NewSound("Servo");
  AddDriver<SoundPlayerComponent>([&](auto& sound) { sound.Player = player; });
  Ref<GameObject> shot = NewSound("Shot")->GetGameObject();
  // The throttle belongs to the shot prefab itself and needs to know its audio source.
  shot->AddComponent<ThrottledOneShot>()->Source = shot->GetComponent<AudioSource>();
  AddDriver<OneShotPrefabComponent>([&](auto& sound) { sound.Prefab = shot; });
  // Counts the spawned copies by name, so the prefab itself is left out.
  auto shots = [] {
    auto players = Object::FindObjectsOfType<AudioSource>();
    return std::count_if(players.begin(), players.end(),
                         [](auto& source) { return source->GetGameObject()->Name() == "Shot (copy)"; });
  };
  Send<BarrelDirectionEvent>();
  // The servo sound starts with any barrel movement, while the shot sound also needs a current
  // target.
  EXPECT_TRUE(player->Source->IsPlaying());
  EXPECT_EQ(shots(), 0) << "it aims at nothing";
  weapon.AddComponentOf<CurrentTarget>();
  EXPECT_TRUE(animator->GetBool("Aiming"));
  // Two events at the same moment, of which the throttle lets one through.
  Send<BarrelDirectionEvent>();
  Send<BarrelDirectionEvent>();
  EXPECT_EQ(shots(), 1) << "one in half a second";
  weapon.RemoveComponentOf<CurrentTarget>();
  EXPECT_FALSE(animator->GetBool("Aiming"));

  // Silenced first, so that the next check proves a new start and not the old sound still playing.
  player->StopNow();
  weapon.AddComponentOf<ControlEnabledComponent>();
  EXPECT_TRUE(player->Source->IsPlaying());
  weapon.RemoveComponentOf<ControlEnabledComponent>();
  // The end of control is checked after 0.6 s, which leaves the sound time to fade.
  Run(0.6f);
  EXPECT_FALSE(player->Source->IsPlaying());
}
