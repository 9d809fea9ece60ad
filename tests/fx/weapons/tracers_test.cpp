/*
 * Fires weapons and inspects the recorded particles to see how tracers and impact sparks are
 * drawn. TracerSparkSettings draws one tracer per pellet of a SpreadPattern and sparks where
 * pellets hit, while SingleTracerSettings draws one tracer per shot. The list from
 * EmittedParticles() grows with each shot, so a test that fires more than once empties it or
 * relies on its order. The end point of a tracer is worked out as velocity times lifetime.
 */
#include "fx/weapons/tracers.h"

#include "battle/weapons/firing/scattered_shots.h"
#include "battle/weapons/targeting/spread_pattern.h"
#include "battle/weapons/weapon_settings.h"
#include "fx/effect_world.h"
#include "platform/graphics/testing.h"

using namespace game;
using test::EffectWorld;

namespace {

Ref<ParticleSystem> Particles(const char* name, float speed) {
  return GameObject::Prefab(name,
                            [&](GameObject& object) { object.AddComponent<ParticleSystem>()->Main.StartSpeed = speed; })
      ->GetComponent<ParticleSystem>();
}
// The range of 200 m is how far a tracer flies when nothing is in its way.
IEntity& Weapon(EffectWorld& world) {
  IEntity& weapon = world.AddWeapon();
  weapon.AddComponentOf<BarrelShotSettings>([](auto& settings) { settings.Range = 200; });
  return weapon;
}

}  // namespace

TEST(TracerSparks, EachPelletEndsWhereItHits) {
  EffectWorld world;
  // The box is centred at Z 20 and 10 deep, so its near face lies at 15; in X it reaches from 0 to
  // 100, so pellets going left miss it.
  world.Ground({50, 0, 20}, {100, 100, 10});  // its surface is 15 m ahead, only on the right side
  IEntity& weapon = Weapon(world);
  weapon.AddComponentOf<SpreadPattern>([](SpreadPattern& pattern) {
    pattern.SpreadX = pattern.SpreadY = 10;
    pattern.Count = 40;
  });
  Ref<TracerSparkSettings> settings = GameObject::Create("Part")->AddComponent<TracerSparkSettings>();
  settings->TracerParticles = Particles("Tracer", 300);
  settings->SparkParticles = Particles("Spark", 0);
  weapon.AddComponent(settings);

  StampedDirectionEvent shot;
  shot.Direction = Vector3::Forward;
  shot.Frame = 7;
  world.Engine().ScheduleEvent(shot, weapon);
  std::vector<Vector3> first;
  int sparks = 0;
  for (const EmittedParticle& emitted : EmittedParticles()) {
    const Particle& particle = emitted.Particle;
    if (emitted.System == settings->SparkParticles) {
      ++sparks;
      EXPECT_NEAR(particle.Position.Z, 15, 0.01f);
      EXPECT_LE(particle.Velocity.Z, 0);  // no spark flies into the wall
      EXPECT_GE(particle.StartLifetime, 0.25f);
      EXPECT_LE(particle.StartLifetime, 0.5f);
    } else {
      first.push_back(particle.Velocity);
      const Vector3 end = particle.Velocity * particle.StartLifetime;
      // On the right the wall fixes the depth at 15 whatever the angle, so Z is compared; on the
      // left the whole path has to be the full range of 200.
      EXPECT_NEAR(end.X > 0 ? end.Z : end.Magnitude(), end.X > 0 ? 15 : 200, 0.01f);
    }
  }
  EXPECT_EQ(first.size(), 40u);
  EXPECT_GT(sparks, 5);
  EXPECT_LT(sparks, 35);

  EmittedParticles().clear();
  world.Shoot(weapon);  // a second shot with the same seed
  std::erase_if(EmittedParticles(), [&](auto& emitted) { return emitted.System == settings->SparkParticles; });
  ASSERT_EQ(EmittedParticles().size(), first.size());
  for (std::size_t i = 0; i < first.size(); ++i) EXPECT_EQ(EmittedParticles()[i].Particle.Velocity, first[i]);
}

TEST(TracerSparks, ShotWithAFrameStampIsDrawnOnlyOnce) {
  EffectWorld world;
  world.LevelGround();
  // Plain counts the tracers after world.Shoot, Stamped those after a StampedDirectionEvent. Only
  // the own tank with FrameStampComponent draws nothing for the plain shot, because the stamped
  // event draws the same 10 tracers.
  struct Case {
    bool IsOwn, HasStamp;
    int Plain, Stamped;  // number of tracers
  };
  for (const Case& c : {Case{true, true, 0, 10}, Case{true, false, 10, 10}, Case{false, true, 10, 10}}) {
    const test::BattleVehicle tank = world.Add({.IsOwn = c.IsOwn});
    IEntity& weapon = *tank.Weapon;
    weapon.RemoveComponentIfPresent<SingleTracerSettings>();
    weapon.AddComponentOf<SpreadPattern>([](SpreadPattern& pattern) { pattern.Count = 10; });
    if (c.HasStamp) weapon.AddComponentOf<FrameStampComponent>();
    Ref<TracerSparkSettings> settings = GameObject::Create("Part")->AddComponent<TracerSparkSettings>();
    settings->TracerParticles = Particles("Tracer", 300);
    settings->SparkParticles = Particles("Spark", 0);
    weapon.AddComponent(settings);
    // Taking the list out leaves it empty, so each call counts what was emitted since the one
    // before.
    auto drawn = [&] {
      auto all = std::exchange(EmittedParticles(), {});
      return std::count_if(all.begin(), all.end(),
                           [&](auto& emitted) { return emitted.System == settings->TracerParticles; });
    };
    drawn();
    world.Shoot(weapon);
    EXPECT_EQ(drawn(), c.Plain) << c.IsOwn << c.HasStamp;
    StampedDirectionEvent shot;
    shot.Direction = Vector3::Forward;
    world.Engine().ScheduleEvent(shot, weapon);
    EXPECT_EQ(drawn(), c.Stamped);
    // The cases share one world, so weapon and vehicle are removed before the next case adds its
    // own.
    world.Engine().DeleteEntity(weapon);
    world.Engine().DeleteEntity(*tank.Vehicle);
  }
}

TEST(SingleTracer, FliesFasterIfItWouldFlyTooLong) {
  EffectWorld world;
  IEntity& weapon = Weapon(world);
  Ref<SingleTracerSettings> settings = GameObject::Create("Part")->AddComponent<SingleTracerSettings>();
  settings->TracerParticles = Particles("Tracer", 300);
  weapon.AddComponent(settings);
  settings->TracerParticles->Main.MaxParticles = 1;

  world.Shoot(weapon);
  world.Ground({0, 0, 35}, {100, 100, 10});
  world.Shoot(weapon);
  ASSERT_EQ(EmittedParticles().size(), 2u);  // although the system has room for only one particle
  const Particle &far = EmittedParticles()[0].Particle, &near = EmittedParticles()[1].Particle;
  // Flying 200 m at 300 m/s would take 0.67 s; the time is capped at 0.2 s, so the speed rises to
  // 200 / 0.2 = 1000.
  EXPECT_NEAR(far.StartLifetime, 0.2f, 1e-5f);
  EXPECT_NEAR(far.Velocity.Z, 1000, 0.1f);
  // The wall's near face is at 35 - 5 = 30, and 30 / 300 = 0.1 s is below the cap, so the speed
  // stays as set.
  EXPECT_NEAR(near.StartLifetime, 0.1f, 1e-5f);
  EXPECT_NEAR(near.Velocity.Z, 300, 0.1f);
}

TEST(Tracers, WeaponCanHaveBothKindsOfTracers) {
  EffectWorld world;
  IEntity& weapon = Weapon(world);
  Ref<GameObject> part = GameObject::Create("Part");
  Ref<SingleTracerSettings> single = part->AddComponent<SingleTracerSettings>();
  Ref<TracerSparkSettings> spread = part->AddComponent<TracerSparkSettings>();
  // The three fields share one prefab, yet once attached, the tracers of both components must hang
  // on the current muzzle.
  single->TracerParticles = spread->TracerParticles = spread->SparkParticles = Particles("Tracer", 300);
  weapon.AddComponent(single);
  weapon.AddComponent(spread);
  const Ref<Transform> muzzle = weapon.GetComponentOf<MuzzlePoints>().Current();
  EXPECT_EQ(single->TracerParticles->GetTransform()->Parent(), muzzle);
  EXPECT_EQ(spread->TracerParticles->GetTransform()->Parent(), muzzle);
}
