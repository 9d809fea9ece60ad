/*
 * Covers two components that move live particles by writing to their particle system. The
 * attractor either pulls particles towards a target at a fixed speed or shifts them by the
 * target's own movement. The follower does just the latter, one frame late and for a limited
 * number of particles.
 */
#include "extras/fx/particles/particle_attraction.h"

#include <gtest/gtest.h>

#include "fx/vehicle_model/model_parts_world.h"
#include "platform/graphics/testing.h"
#include "platform/runtime/runtime.h"

using namespace test;
using namespace game;

TEST(ParticleAttraction, ParticlesMoveToTheTargetOrWithIt) {
  Runtime runtime;
  Ref<Transform> target = GameObject::Create("Target")->GetTransform();
  target->SetPosition({0, 0, 5});
  auto attractor = GameObject::Create("Dust", [&](GameObject& object) {
                     object.AddComponent<ParticleSystem>();
                     object.AddComponent<ParticleAttractor>()->Target = target;
                   })->GetComponent<ParticleAttractor>();
  // Speed 10 over 0.1 s is a full step of 1 unit, from 4.5 to 5.5. The step is not shortened at
  // the target, which stands at 5.
  attractor->Speed = 10;
  Ref<ParticleSystem> system = attractor->GetComponent<ParticleSystem>();
  system->Main.SimulationSpace = SimulationSpace::World;
  system->Emit({.Position = Vector3(0, 0, 4.5f), .Velocity = Vector3(), .StartLifetime = 100}, 1);
  std::vector<Particle> particles(1);
  // The comma operator first refreshes the buffer and then returns the position, so each call sees
  // the current state.
  auto place = [&] { return system->GetParticles(particles), particles[0].Position; };
  runtime.Frame(0.1f);
  EXPECT_EQ(place(), Vector3(0, 0, 5.5f));  // the particle has passed the target
  // From here on the pull has no effect: while the target rests, the particle rests too, although
  // it is half a unit away.
  attractor->FollowTargetMotion = true;
  runtime.Frame(0.1f);
  EXPECT_EQ(place(), Vector3(0, 0, 5.5f));
  target->SetPosition({2, 0, 5});
  runtime.Frame(0.1f);
  // The target's shift of 2 along X is added, and the particle keeps its distance in Z.
  EXPECT_EQ(place(), Vector3(2, 0, 5.5f));
}

using ParticleAttractionTest = SceneEffectsTest;

TEST_F(ParticleAttractionTest, ParticlesFollowTheirTargetOneFrameLate) {
  Ref<Transform> target = GameObject::Create("Target")->GetTransform();
  Ref<ParticleFollow> smoke = Make<ParticleFollow>("Smoke", [&](ParticleFollow& made) {
    made.FollowTarget = target;
    // No start speed, so that any movement seen comes from following.
    made.GetGameObject()->AddComponent<ParticleSystem>()->Main.StartSpeed = 0;
  });
  world.Frame();
  smoke->Particles->Emit({.Position = Vector3(0, 1, 0), .Velocity = Vector3::Zero}, 1);
  std::vector<Particle> seen(1);
  target->SetPosition({3, 0, 0});
  // The first frame after the move still shows the old place, the second adds the shift of 3, and
  // the third must not add it again.
  for (float x : {0.0f, 3.0f, 3.0f}) {
    world.Frame();
    smoke->Particles->GetParticles(seen);
    EXPECT_EQ(seen[0].Position.X, x);
  }
}

TEST_F(ParticleAttractionTest, OnlyTheFirstThousandParticlesFollowAndNoneIsLost) {
  Ref<Transform> target = GameObject::Create("Target")->GetTransform();
  Ref<ParticleFollow> smoke = Make<ParticleFollow>("Smoke", [&](ParticleFollow& made) {
    made.FollowTarget = target;
    made.GetGameObject()->AddComponent<ParticleSystem>()->Main.MaxParticles = 2000;
  });
  world.Frame();
  smoke->Particles->Emit({.Position = Vector3(0, 1, 0), .Velocity = Vector3::Zero}, 1500);
  target->SetPosition({3, 0, 0});
  // Two frames, because the shift arrives one frame late.
  world.Frame();
  world.Frame();
  // The buffer is larger than the number emitted, so the count of 1500 shows the living particles
  // and not the buffer's limit.
  std::vector<Particle> seen(2000);
  ASSERT_EQ(smoke->Particles->GetParticles(seen), 1500);
  // Index 999 is the last particle that is moved; from index 1000 on they stay where they were,
  // but stay alive.
  EXPECT_EQ(seen[999].Position.X, 3);
  EXPECT_EQ(seen[1000].Position.X, 0);
}
