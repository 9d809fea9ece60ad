/*
 * Follows an aiming effect from its creation to the loss of control and checks each frame where it
 * points: straight ahead without a target, otherwise at the surface or the body that was hit.
 */
#include "fx/weapons/aimed_effect.h"

#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/hits/target_hit.h"
#include "battle/weapons/targeting/current_target.h"
#include "fx/effect_world.h"
#include "fx/weapons/aiming_test.h"

using namespace game;
using test::EffectWorld;
using namespace test;

TEST(AimedEffect, PointsAheadOrAtTheTarget) {
  EffectWorld world;
  IEntity& weapon = world.AddWeapon({0, 0, -0.5f});
  Ref<AimedEffectSettings> settings = GameObject::Create("Part")->AddComponent<AimedEffectSettings>();
  settings->Effect = GameObject::Prefab("Sight", [](GameObject& object) { object.AddComponent<AimedEffectTarget>(); });
  weapon.AddComponentOf<ControlEnabledComponent>();  // as in a running battle
  weapon.AddComponent(settings);
  const Ref<GameObject> effect = settings->Effect;  // now the copy
  EXPECT_FALSE(effect->ActiveSelf());
  EXPECT_EQ(effect->GetTransform()->Position(), Vector3::Zero);
  weapon.AddComponentOf<PartsShownMarker>();
  EXPECT_TRUE(effect->ActiveSelf());

  // This reference stays bound to the field, so each check reads what the latest frame wrote.
  const Vector3& target = effect->GetComponent<AimedEffectTarget>()->LocalTarget;
  world.Frame();
  EXPECT_EQ(target, Vector3(0, 0, 222.22f));
  CurrentTarget& aim = weapon.AddComponentOf<CurrentTarget>();
  aim.Surface = StaticHit{{10, 0, 5}, Vector3::Up};
  world.Frame();
  EXPECT_EQ(target, Vector3(10, 0, 5));
  effect->GetTransform()->SetRotation(Quaternion::Euler(0, 90, 0));
  world.Frame();
  // The target is given in the effect's own space: after a quarter turn its Z axis lies along the
  // world's X, and (10, 0, 5) becomes (-5, 0, 10).
  EXPECT_EQ(target, Vector3(-5, 0, 10));

  effect->GetTransform()->SetRotation(Quaternion::Identity);
  aim.Surface.reset();
  aim.Target = Hit(Body(world, {0, 0, 30}, 90), {0, 1, 2});
  world.Frame();
  // The hit point turns with its body: 2 ahead at a heading of 90 degrees is 2 along X, from (0,
  // 0, 30).
  EXPECT_EQ(target, Vector3(2, 1, 30));
  weapon.RemoveComponentOf<ControlEnabledComponent>();
  EXPECT_FALSE(effect->ActiveSelf());
}
