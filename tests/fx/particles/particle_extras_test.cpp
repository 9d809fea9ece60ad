
/*
 * Tests three helpers that react to particles: marks left by collisions, attraction towards a
 * target, and trail lines that follow single particles. Collisions are injected with
 * HitWithParticles and the resulting marks are read from EmittedParticles, while the other tests
 * emit one particle and step frames of a known length, so its path can be calculated by hand.
 */
#include <gtest/gtest.h>

#include "fx/beams/noise_trail.h"
#include "fx/particles/particle_attraction.h"
#include "fx/particles/particle_decals.h"
#include "fx/particles/particle_trails.h"
#include "platform/graphics/testing.h"
#include "platform/runtime/runtime.h"

using namespace game;

namespace {

// The speed runs along x whatever the normal is; the default of 0.1 counts as slow.
ParticleCollisionEvent Hit(const Vector3& point, const Vector3& normal, float speed = 0.1f) {
  return {point, normal, {speed, 0, 0}};
}
// A surface normal tilted 40 degrees from upright, which is still flat enough for a mark.
const Vector3 slope = Quaternion::Euler(40, 0, 0) * Vector3::Up;

}  // namespace

TEST(ParticleCollisionDecals, MarkWhatIsFlatEnough) {
  for (bool useQueue : {false, true}) {
    Runtime runtime;
    Ref<ParticleSystem> marks = GameObject::Create("Marks")->AddComponent<ParticleSystem>();
    Ref<GameObject> sparks = GameObject::Create("Sparks", [&](GameObject& object) {
      object.AddComponent<ParticleSystem>();
      auto decals = object.AddComponent<ParticleCollisionDecals>();
      decals->Target = marks;
      decals->UseQueue = useQueue;
    });
    Ref<ParticleSystem> system = sparks->GetComponent<ParticleSystem>();
    Ref<GameObject> gone = GameObject::Create("Gone"), ground = GameObject::Create("Ground");
    // In order: a vertical wall, which gets no mark, flat ground, the slope, and flat ground hit
    // at higher speed.
    const std::vector hits{Hit({5, 0, 0}, Vector3::Right), Hit({1, 0, 0}, Vector3::Up), Hit({3, 0, 0}, slope),
                           Hit({7, 0, 0}, Vector3::Up, 0.5f)};
    HitWithParticles(system, gone, {});
    HitWithParticles(system, ground, hits);
    // Destroyed before the queue is processed, so the queue has to cope with a collision object
    // that no longer exists.
    Object::DestroyImmediate(gone);
    if (useQueue) sparks->GetComponent<ParticleCollisionDecals>()->ProcessQueue();
    ASSERT_EQ(EmittedParticles().size(), useQueue ? 2u : 3u);  // the fast one only leaves a mark at once
    // Marks are lifted 0.03 along the surface normal, which is straight up on flat ground and
    // tilted on the slope below.
    EXPECT_EQ(EmittedParticles()[0].Particle.Position, Vector3(1, 0.03f, 0));
    EXPECT_NEAR(EmittedParticles()[0].Particle.Rotation3D.X, 90, 0.1f);
    EXPECT_EQ(EmittedParticles()[1].Particle.Position, Vector3(3, 0, 0) + slope * 0.03f);

    runtime.Frame(0.01f);
    EmittedParticles().clear();
    // Only 0.05 away from the mark at x = 1. The queue drops such a neighbour; immediate mode
    // still draws it.
    HitWithParticles(system, ground, {Hit({1.05f, 0, 0}, Vector3::Up)});
    if (useQueue) sparks->GetComponent<ParticleCollisionDecals>()->ProcessQueue();
    EXPECT_EQ(EmittedParticles().size(), useQueue ? 0u : 1u);  // beside another one
  }
}

TEST(ParticleAttractor, DrawsParticlesOrTakesThemAlong) {
  Runtime runtime;
  Ref<Transform> target = GameObject::Create("Target")->GetTransform();
  target->SetPosition({0, 0, 5});
  auto attractor = GameObject::Create("Dust", [&](GameObject& object) {
                     object.AddComponent<ParticleSystem>();
                     object.AddComponent<ParticleAttractor>()->Target = target;
                   })->GetComponent<ParticleAttractor>();
  attractor->Speed = 10;
  Ref<ParticleSystem> system = attractor->GetComponent<ParticleSystem>();
  // In world space the particle positions can be compared directly with the target's.
  system->Main.SimulationSpace = SimulationSpace::World;
  system->Emit({.Position = Vector3(0, 0, 4.5f), .Velocity = Vector3(), .StartLifetime = 100}, 1);
  std::vector<Particle> particles(1);
  auto place = [&] { return system->GetParticles(particles), particles[0].Position; };
  runtime.Frame(0.1f);
  // Speed 10 for 0.1 s is a step of 1, from 4.5 to 5.5; the step is not shortened to stop at the
  // target at 5.
  EXPECT_EQ(place(), Vector3(0, 0, 5.5f));  // past the target
  attractor->FollowTargetMotion = true;
  runtime.Frame(0.1f);
  // The target has not moved, so the particle stays put. In this mode it is shifted by the
  // target's own motion, as the move by 2 in x shows next.
  EXPECT_EQ(place(), Vector3(0, 0, 5.5f));
  target->SetPosition({2, 0, 5});
  runtime.Frame(0.1f);
  EXPECT_EQ(place(), Vector3(2, 0, 5.5f));
}

TEST(ParticleTrails, FollowTheirParticleAndDrain) {
  Runtime runtime;
  Ref<GameObject> trail = GameObject::Prefab("Trail", [](GameObject& object) {
    object.AddComponent<LineRenderer>();
    auto line = object.AddComponent<NoiseTrailLine>();
    line->AutoDestroy = true;
    line->DestroyDelay = 0.5f;
  });
  Ref<GameObject> sparks = GameObject::Create("Sparks", [&](GameObject& object) {
    object.AddComponent<ParticleSystem>();
    object.AddComponent<ParticleTrailSpawner>()->TrailPrefab = trail;
  });
  Ref<ParticleSystem> system = sparks->GetComponent<ParticleSystem>();
  system->Emit({.Position = Vector3(0, 0, 0),
                .Velocity = Vector3(0, 0, 2),
                .StartLifetime = 1,
                .StartSize = 3,
                .StartColor = Color32(255, 255, 255, 128),
                .RandomSeed = 7},
               1);
  runtime.Frame(0.1f);
  auto lines = Object::FindObjectsOfType<NoiseTrailLine>();
  ASSERT_EQ(lines.size(), 1u);
  Ref<LineRenderer> line = lines[0]->GetComponent<LineRenderer>();
  EXPECT_EQ(line->WidthMultiplier, 3);
  runtime.Frame(0.1f);
  runtime.Frame(0.1f);
  // The start alpha is 128 / 255, about 0.502, and the expected 0.252 is that value squared.
  EXPECT_NEAR(line->StartColor.A, 0.252f, 0.001f);
  // At speed 2 the particle covers 0.6 in three frames; the tolerance also admits a trail that
  // lags one frame behind, at 0.4.
  EXPECT_NEAR(line->GetTransform()->Position().Z, 0.5f, 0.21f);
  EXPECT_EQ(Object::FindObjectsOfType<NoiseTrailLine>().size(), 1u);
  runtime.Advance(1, 0.1f);
  // The particle's lifetime of 1 s is over, so the line stops being active, but its object still
  // exists until the destroy delay has passed.
  EXPECT_FALSE(lines[0]->Active);
  runtime.Advance(2, 0.1f);
  EXPECT_FALSE(line);
}
