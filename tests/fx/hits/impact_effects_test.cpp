/*
 * Checks the effects that impacts, blasts and explosions leave behind: particles at collision
 * contacts, an explosion sized by its blast radius, smoke attached to a target and a burst from a
 * mesh. Apart from the collision test, which calls its component directly, each test puts settings
 * with a prefab on an entity, schedules an event on it and looks up the copy by name. Running the
 * world on then shows when the copy is switched off or destroyed.
 */
#include "fx/hits/impact_effects.h"

#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/module_activation.h"
#include "battle/weapons/hits/hit_list_event.h"
#include "battle/weapons/weapon_settings.h"
#include "fx/effect_world.h"
#include "platform/graphics/testing.h"
#include "platform/machine/quality.h"

using namespace game;
using test::BattleVehicle;
using test::EffectWorld;
using test::Named;

namespace {

// The sound sits on a child object and its clip lasts 3 s against a particle lifetime of 1 s, so
// the two parts end at different times.
Ref<GameObject> Explosion() {
  return GameObject::Prefab("Explosion", [](GameObject& object) {
    auto effect = object.AddComponent<ImpactEffectPrefab>();
    effect->Particles = object.AddComponent<ParticleSystem>();
    effect->Particles->Main.StartLifetime = 1;
    effect->Particles->SizeOverLifetime.Curve = AnimationCurve::Linear(0, 0, 1, 1);
    effect->Sound = object.Child("Sound")->AddComponent<AudioSource>();
    effect->Sound->Clip = New<AudioClip>("Boom", 3.0f);
  });
}

}  // namespace

TEST(CollisionImpactEffect, EmitsAtEachContactWithAPauseInBetween) {
  Runtime runtime;
  QualitySettings::SetQualityLevel(3);
  auto body = GameObject::Create("Body", [](GameObject& object) {
    object.AddComponent<Rigidbody>();
    object.AddComponent<BoxCollider>();
    object.AddComponent<CollisionImpactEffect>();
  });
  auto ground = GameObject::Create("Ground")->AddComponent<BoxCollider>();
  auto surface = GameObject::Create("Sand")->AddComponent<SurfaceEffectVariant>();
  surface->Particles = surface->GetGameObject()->AddComponent<ParticleSystem>();
  surface->MinSpeed = 1;
  surface->FullSpeed = 5;
  auto effect = body->GetComponent<CollisionImpactEffect>();
  effect->Table = GameObject::Create("Table")->AddComponent<SurfaceEffectTable>();

  auto strike = [&](float speed) {
    effect->OnCollisionEnter({.Transform = ground->GetTransform(),
                              .Collider = ground,
                              .RelativeVelocity = {0, speed, 0},
                              .Contacts = std::vector<CollisionContact>(5)});
    // Takes the recorded particles and leaves the list empty, so each strike reports only its own.
    return std::exchange(EmittedParticles(), {}).size();
  };
  EXPECT_EQ(strike(3), 0u);  // a rate of 0 means no effect, and no endless pause
  // Equal bounds make the pause a fixed 1 / 2 = 0.5 s: a strike after 0.4 s emits nothing, while
  // one after 0.6 s is let through. Five contacts give five particles.
  surface->Rate = {2, 2};
  EXPECT_EQ(strike(3), 5u);
  runtime.Advance(0.4f, 0.1f);
  EXPECT_EQ(strike(3), 0u);
  runtime.Advance(0.2f, 0.1f);
  EXPECT_EQ(strike(1), 0u);  // too slow for particles, but the pause starts
  EXPECT_EQ(strike(3), 0u);
}

TEST(ImpactEffects, ExplosionsHaveTheSizeOfTheirBlast) {
  EffectWorld world;
  IEntity& mine = world.Engine().CreateEntity("Mine");
  mine.AddComponentOf<SceneObjectComponent>([](auto& scene) { scene.GameObject = GameObject::Create("Model"); });
  mine.AddComponentOf<AreaRadius>([](AreaRadius& blast) { blast.Radius = 1; });
  world.AddBehaviour<BlastEffectSettings>(mine).Prefab = Explosion();
  world.Engine().ScheduleEvent(ActivationSignal(), mine);

  Ref<GameObject> explosion = Named("Explosion (copy)").at(0);
  const ParticleSizeOverLifetime& size = explosion->GetComponent<ParticleSystem>()->SizeOverLifetime;
  // The curve of the prefab starts at 0, so this first key shows that the copy was given another
  // curve.
  EXPECT_NEAR(size.Curve.Keys()[0].Value, 0.00608f, 1e-7f);
  EXPECT_EQ(size.Multiplier, 2);
  Ref<AudioSource> sound = explosion->GetComponent<ImpactEffectPrefab>()->Sound;
  EXPECT_TRUE(sound->IsPlaying());
  // The explosion is gone after 1.6 s, but its sound must still exist and therefore cannot be
  // destroyed along with it. After 3.6 s the 3 s clip is over and the sound is gone too.
  world.Run(1.6f);
  EXPECT_FALSE(explosion);
  EXPECT_TRUE(sound);
  world.Run(2);
  EXPECT_FALSE(sound);
}

TEST(ImpactEffects, StayAttachedToTheTarget) {
  EffectWorld world;
  world.AddMap();
  IEntity& weapon = world.AddWeapon();
  world.AddBehaviour<AttachedHitEffectSettings>(weapon).Prefab =
      GameObject::Prefab("Smoke", [](GameObject& object) { object.AddComponent<ParticleSystem>()->Main.Duration = 2; });
  BattleVehicle tank = world.Add({.Position = {0, 0, 5}});
  HitSnapshot hit;
  hit.Entity = tank.Vehicle->Share();
  // The point is in the space of the target's body, not of the world: the smoke has to keep it as
  // its local position, although the tank stands at Z = 5.
  hit.Point = {0, 1, 2};
  HitListEvent shot({hit}, {});
  world.Engine().ScheduleEvent(shot, weapon);
  Ref<GameObject> smoke = Named("Smoke (copy)").at(0);
  EXPECT_EQ(smoke->GetTransform()->Parent(), tank.Body().GetTransform());
  EXPECT_EQ(smoke->GetTransform()->LocalPosition(), hit.Point);
  world.Run(2.1f);
  // The smoke is switched off after its Duration of 2 s but still exists, unlike the explosion
  // above.
  EXPECT_FALSE(smoke->ActiveSelf());
}

TEST(ImpactEffects, ExplodingVehicleEmitsParticlesFromItsShape) {
  EffectWorld world;
  BattleVehicle tank = world.Add({});
  auto& burst = world.AddBehaviour<MeshBurstSettings>(*tank.Vehicle);
  burst.Prefab = GameObject::Prefab("Sparks", [](GameObject& object) {
                   object.AddComponent<ParticleSystem>();
                 })->GetComponent<ParticleSystem>();
  burst.Mesh = New<Mesh>();
  // The burst takes its place from the settings object itself, so this position must reappear on
  // the copied particle system.
  burst.GetTransform()->SetPosition({1, 2, 3});
  VehicleExplodedEvent blast;
  world.Engine().ScheduleEvent(blast, *tank.Vehicle);
  Ref<GameObject> sparks = Named("Sparks (copy)").at(0);
  EXPECT_EQ(sparks->GetComponent<ParticleSystem>()->Shape.Mesh, burst.Mesh);
  EXPECT_EQ(sparks->GetTransform()->Position(), Vector3(1, 2, 3));
  world.Run(2.1f);
  EXPECT_FALSE(sparks);
}
