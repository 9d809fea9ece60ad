/*
 * Tests weapon effects that follow the current aim: a sight, a pair of end effects and decals left
 * at intervals. Each test builds a weapon in an EffectWorld, attaches the settings as components,
 * and then changes CurrentTarget or marker components. Adding or removing a component takes effect
 * at once, while a changed value inside CurrentTarget is picked up by the next Frame.
 */
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/trigger_state.h"
#include "battle/weapons/targeting/current_target.h"
#include "battle/weapons/weapon_state.h"
#include "fx/effect_world.h"
#include "fx/hits/interval_decals.h"
#include "fx/weapons/aimed_effect.h"
#include "fx/weapons/muzzle_effects.h"
#include "render/decals/decal_context.h"
#include "render/scenery.h"

using namespace game;
using test::EffectWorld;

namespace {

IEntity& Body(EffectWorld& world, const Vector3& position, float heading) {
  IEntity& entity = world.Engine().CreateEntity("Target");
  // Kinematic, so physics does not move the body away from the pose that the expected positions
  // rely on.
  Ref<Rigidbody> body = GameObject::Create("Body")->AddComponent<Rigidbody>();
  body->IsKinematic = true;
  body->GetTransform()->SetPose(position, Quaternion::Euler(0, heading, 0));
  entity.AddComponentOf<RigidbodyComponent>([&](auto& component) { component.Rigidbody = body; });
  return entity;
}
HitSnapshot Hit(IEntity& entity, const Vector3& point) {
  HitSnapshot hit;
  hit.Entity = entity.Share();
  // The point is relative to the body that was hit, not to the world.
  hit.Point = point;
  hit.Direction = Vector3::Forward;
  return hit;
}
Ref<ParticleSystem> End(const char* name) {
  return GameObject::Prefab(name,
                            [](GameObject& object) {
                              object.AddComponent<ParticleSystem>();
                              object.AddComponent<EffectCompanion>();
                            })
      ->GetComponent<ParticleSystem>();
}

}  // namespace

TEST(AimedEffect, PointsAheadOrAtTheTarget) {
  EffectWorld world;
  IEntity& weapon = world.AddWeapon({0, 0, -0.5f});
  Ref<AimedEffectSettings> settings = GameObject::Create("Part")->AddComponent<AimedEffectSettings>();
  settings->Effect = GameObject::Prefab("Sight", [](GameObject& object) { object.AddComponent<AimedEffectTarget>(); });
  weapon.AddComponentOf<ControlEnabledComponent>();  // in a battle that is running
  weapon.AddComponent(settings);
  const Ref<GameObject> effect = settings->Effect;  // the copy by now
  // The effect stays hidden until the weapon has both the control component and the marker for
  // shown parts.
  EXPECT_FALSE(effect->ActiveSelf());
  EXPECT_EQ(effect->GetTransform()->Position(), Vector3::Zero);
  weapon.AddComponentOf<PartsShownMarker>();
  EXPECT_TRUE(effect->ActiveSelf());

  // A reference, so the checks below read the value that each frame has just written.
  const Vector3& target = effect->GetComponent<AimedEffectTarget>()->LocalTarget;
  world.Frame();
  // With no target the effect points straight ahead.
  EXPECT_EQ(target, Vector3(0, 0, 222.22f));
  CurrentTarget& aim = weapon.AddComponentOf<CurrentTarget>();
  aim.Surface = StaticHit{{10, 0, 5}, Vector3::Up};
  world.Frame();
  EXPECT_EQ(target, Vector3(10, 0, 5));
  effect->GetTransform()->SetRotation(Quaternion::Euler(0, 90, 0));
  world.Frame();
  // LocalTarget is relative to the effect. Turned by 90 degrees, the effect looks along world x,
  // and its right side is world -z, so (10, 0, 5) becomes x = -5 and z = 10.
  EXPECT_EQ(target, Vector3(-5, 0, 10));

  effect->GetTransform()->SetRotation(Quaternion::Identity);
  // The surface is cleared first, so that the point can come from the vehicle alone.
  aim.Surface.reset();
  aim.Target = Hit(Body(world, {0, 0, 30}, 90), {0, 1, 2});
  world.Frame();
  // The body stands at (0, 0, 30) and looks along x. Its local point (0, 1, 2) is thus 1 up and 2
  // along x: (2, 1, 30).
  EXPECT_EQ(target, Vector3(2, 1, 30));
  // Losing control hides the effect although the parts are still shown.
  weapon.RemoveComponentOf<ControlEnabledComponent>();
  EXPECT_FALSE(effect->ActiveSelf());
}

TEST(TwoEndedEffect, ShowsOneEndAtATime) {
  EffectWorld world;
  IEntity& weapon = world.AddWeapon();
  Ref<TwoEndedEffect> effect = GameObject::Create("Part")->AddComponent<TwoEndedEffect>();
  effect->PrefabA = End("EndA");
  effect->PrefabB = End("EndB");
  effect->Distance = 2;
  weapon.AddComponent(effect);
  EXPECT_FALSE(effect->EndA->IsPlaying());
  // The companion is switched together with the particle system of its end.
  EXPECT_FALSE(effect->CompanionB->Enabled());

  CurrentTarget& aim = weapon.AddComponentOf<CurrentTarget>();
  aim.Target = Hit(Body(world, {0, 0, 30}, 90), {0, 1, 2});
  world.Frame();
  EXPECT_FALSE(effect->EndA->IsPlaying());
  EXPECT_TRUE(effect->EndB->IsPlaying());
  EXPECT_TRUE(effect->CompanionB->Enabled());
  // The hit lies at (2, 1, 30) in the world, and the effect stands Distance = 2 before it, against
  // the hit's direction.
  EXPECT_EQ(effect->EndB->GetTransform()->Position(), Vector3(2, 1, 28));

  aim.Surface = StaticHit{{1, 0, 0}, Vector3::Right};
  world.Frame();
  EXPECT_TRUE(effect->EndA->IsPlaying());
  // On a surface the distance is measured along the normal: (1, 0, 0) plus 2 to the right is (3,
  // 0, 0). End A plays although the vehicle hit is still set.
  EXPECT_EQ(effect->EndA->GetTransform()->Position(), Vector3(3, 0, 0));
  EXPECT_EQ(effect->EndA->GetTransform()->Forward(), Vector3::Right);
  weapon.RemoveComponentOf<CurrentTarget>();
  // No frame is needed here: both ends stop as soon as the component is gone.
  EXPECT_FALSE(effect->EndA->IsPlaying() || effect->EndB->IsPlaying() || effect->CompanionA->Enabled());
}

TEST(IntervalDecals, ComeOnlySoOften) {
  EffectWorld world;
  IEntity& weapon = world.AddWeapon({0, 1, 2});
  DecalContext& context = weapon.AddComponentOf<DecalContext>();
  context.Enabled = true;
  context.Ageing.emplace(GameObject::Create("Decals"), 10, 1, context.Entries);
  test::Wall({0, 0, 12});
  world.AddBehaviour<IntervalDecalSettings>(weapon).Material = test::PlainMaterial();
  weapon.AddComponentOf<CurrentTarget>().Surface = StaticHit{{0, 1, 12}, Vector3::Back};
  weapon.AddComponentOf<TriggerFiringState>();
  // Ten frames make 1.1 seconds of firing but leave five decals, so a decal does not come with
  // each frame.
  for (int i = 0; i < 10; ++i) world.Frame(0.11f);
  ASSERT_EQ(context.Entries.size(), 5u);
  EXPECT_CLOSE(context.Entries.front().Object->GetComponent<Renderer>()->Bounds().Center, Vector3(0, 1, 12));
  context.Enabled = false;
  // The trigger is still held and the surface still aimed at, so the disabled context alone keeps
  // new decals away.
  world.Run(1);
  EXPECT_EQ(context.Entries.size(), 5u);
}
