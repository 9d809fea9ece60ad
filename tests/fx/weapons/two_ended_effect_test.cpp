/*
 * Drives a TwoEndedEffect through aiming, firing and letting go of the trigger. The effect takes
 * its place from the weapon's CurrentTarget, with end B for a hit target and end A for a static
 * surface, and plays only while TriggerFiringState is present. A new aim is picked up when a frame
 * runs.
 */
#include "battle/weapons/firing/trigger_state.h"
#include "battle/weapons/hits/target_hit.h"
#include "battle/weapons/targeting/current_target.h"
#include "fx/effect_world.h"
#include "fx/weapons/aiming_test.h"
#include "fx/weapons/muzzle_effects.h"
#include "platform/graphics/light.h"

using namespace game;
using test::EffectWorld;
using namespace test;

namespace {

Ref<ParticleSystem> End(const char* name) {
  return GameObject::Prefab(name,
                            [](GameObject& object) {
                              object.AddComponent<ParticleSystem>();
                              object.AddComponent<Light>();
                            })
      ->GetComponent<ParticleSystem>();
}

}  // namespace

TEST(TwoEndedEffect, ShowsOnlyOneEndAtATime) {
  EffectWorld world;
  IEntity& weapon = world.AddWeapon();
  Ref<TwoEndedEffect> effect = GameObject::Create("Part")->AddComponent<TwoEndedEffect>();
  effect->PrefabA = End("EndA");
  effect->PrefabB = End("EndB");
  effect->Distance = 2;
  weapon.AddComponent(effect);
  EXPECT_FALSE(effect->EndA->IsPlaying());
  EXPECT_FALSE(effect->CompanionB->Enabled());

  CurrentTarget& aim = weapon.AddComponentOf<CurrentTarget>();
  // Turning the body by 90 degrees takes the local point (0, 1, 2) to (2, 1, 0), and the body's
  // place adds 30 to Z; Distance then pulls the end 2 back, to Z 28.
  aim.Target = Hit(Body(world, {0, 0, 30}, 90), {0, 1, 2});
  world.Frame();
  EXPECT_FALSE(effect->EndB->IsPlaying()) << "it only points there";
  weapon.AddComponentOf<TriggerFiringState>();
  world.Frame();
  EXPECT_FALSE(effect->EndA->IsPlaying());
  EXPECT_TRUE(effect->EndB->IsPlaying());
  EXPECT_TRUE(effect->CompanionB->Enabled());
  EXPECT_EQ(effect->EndB->GetTransform()->Position(), Vector3(2, 1, 28));

  aim.Surface = StaticHit{{1, 0, 0}, Vector3::Right};
  world.Frame();
  EXPECT_TRUE(effect->EndA->IsPlaying());
  // The hit at X 1 is moved by Distance 2 along the given direction, to X 3.
  EXPECT_EQ(effect->EndA->GetTransform()->Position(), Vector3(3, 0, 0));
  EXPECT_EQ(effect->EndA->GetTransform()->Forward(), Vector3::Right);
  weapon.RemoveComponentOf<TriggerFiringState>();
  // No frame runs in between: losing the trigger state stops the effect at once.
  EXPECT_FALSE(effect->EndA->IsPlaying() || effect->EndB->IsPlaying() || effect->CompanionA->Enabled());
}
