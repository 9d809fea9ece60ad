/*
 * Builds a burst prefab with one particle system nested in another, instantiates it at the lowest
 * tested quality and inspects the live particles of both.
 */
#include "fx/particles/particle_bursts.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "model/options/game_settings.h"
#include "platform/runtime/runtime.h"

using namespace game;

TEST(ParticleBursts, FlyInAllDirectionsAndAreReducedOnlyOnce) {
  Runtime runtime;
  *GameSettings::Instance = std::make_shared<GameSettings>();
  (*GameSettings::Instance)->ParticleQuality = 0;
  const ParticleBursts::Look look{20, 5, 1, 1, Color::White};
  const Ref<GameObject> prefab = GameObject::Prefab("Burst", [&](GameObject& burst) {
    ParticleBursts::Add(burst, look);
    ParticleBursts::Add(*burst.Child("Inner"), look);
  });
  const Ref<GameObject> burst = Object::Instantiate(prefab);
  for (int i = 0; i < 3; ++i) runtime.Frame(0.1f);
  for (const Ref<ParticleSystem>& particles : burst->GetComponentsInChildren<ParticleSystem>()) {
    // The buffer is larger than the expected count, so surplus particles would be noticed instead
    // of cut off.
    std::vector<Particle> all(100);
    all.resize(static_cast<std::size_t>(particles->GetParticles(all)));
    // Outer and inner system must hold the same number; a second reduction through the nesting
    // would leave the inner one with fewer.
    EXPECT_EQ(all.size(), 8u);
    EXPECT_TRUE(std::ranges::any_of(all, [](const Particle& each) { return each.Velocity.Z < 0; }));
  }
  *GameSettings::Instance = nullptr;
}
