/*
 * Emits a single particle and follows the trail line that is spawned for it. The line takes width,
 * colour and position from the particle, turns inactive once the particle has died, and is
 * destroyed after its own delay.
 */
#include "extras/fx/particles/particle_trails.h"

#include <gtest/gtest.h>

#include "extras/fx/beams/noise_trail.h"
#include "platform/runtime/runtime.h"

using namespace game;

TEST(ParticleTrails, TrailsFollowTheirParticlesAndDisappear) {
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
  // The width is the particle's start size.
  EXPECT_EQ(line->WidthMultiplier, 3);
  runtime.Frame(0.1f);
  runtime.Frame(0.1f);
  // The start alpha of 128/255 is about 0.502, and 0.252 is its square.
  EXPECT_NEAR(line->StartColor.A, 0.252f, 0.001f);
  // At speed 2 the particle is at 0.6 after 0.3 s; the tolerance also admits a line that lags by
  // one frame, at 0.4.
  EXPECT_NEAR(line->GetTransform()->Position().Z, 0.5f, 0.21f);
  EXPECT_EQ(Object::FindObjectsOfType<NoiseTrailLine>().size(), 1u);
  // Now 1.3 s have passed, more than the particle's lifetime of 1 s. The line component is
  // inactive, but its object still exists.
  runtime.Advance(1, 0.1f);
  EXPECT_FALSE(lines[0]->Active);
  // Two more seconds exceed the destroy delay of 0.5 s.
  runtime.Advance(2, 0.1f);
  EXPECT_FALSE(line);
}
