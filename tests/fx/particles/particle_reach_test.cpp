/*
 * Places a particle jet in front of, away from and inside a wall and checks how the scaler
 * shortens it. ComputeFactors gives the fraction of the full reach that is free, Play applies it
 * to the system and to living particles, and later frames keep adjusting it.
 */
#include "fx/particles/particle_reach.h"

#include <gtest/gtest.h>

#include "platform/graphics/camera.h"
#include "platform/runtime/runtime.h"

using namespace game;

TEST(ParticleReachScaler, EndsAtObstacles) {
  Runtime runtime;
  Ref<GameObject> jet = GameObject::Create("Jet", [](GameObject& object) {
    auto system = object.AddComponent<ParticleSystem>();
    system->Main.StartLifetime = 1;
    system->Main.StartSpeed = 7;
    system->Main.StartSize = 1;
    object.AddComponent<ParticleSystemRenderer>()->RenderMode = 1;
    object.GetComponent<ParticleSystemRenderer>()->LengthScale = -2;
    object.AddComponent<ParticleReachScaler>()->Systems = {system};
  });
  auto scaler = jet->GetComponent<ParticleReachScaler>();
  auto system = jet->GetComponent<ParticleSystem>();
  EXPECT_EQ(scaler->ComputeFactors(), std::vector{1.0f});
  auto wall = GameObject::Create("Wall", [](GameObject& object) {
    object.Layer = 23;
    object.AddComponent<BoxCollider>()->Size = {10, 10, 2};
    // The box is 2 deep and centred at z = 5, so its near face is at z = 4.
    object.GetTransform()->SetPosition({0, 0, 5});
  });
  for (int i = 0; i < 2; ++i) {  // a second play starts from the original values
    system->Emit({.Position = Vector3(0, 0, 6)}, 1);
    scaler->Play();
    EXPECT_NEAR(system->Main.StartSpeed, 3.5f, 1e-3f);  // half, because the jet is 8 m long and the wall is 4 m away
    // With the factor 0.5, the size lies midway between 1 and 0.5, the alpha is 0.5 squared, and
    // the living particle moves from z = 6 to 3.
    EXPECT_NEAR(system->Main.StartSize, 0.75f, 1e-3f);
    EXPECT_NEAR(system->Main.StartColor.Color.A, 0.25f, 1e-3f);
    std::vector<Particle> particles(1);
    system->GetParticles(particles);
    EXPECT_NEAR(particles[0].Position.Z, 3, 1e-3f);
    system->Clear();
  }
  // Turned around, the jet has a free path, and one frame restores the full speed without another
  // call to Play.
  jet->GetTransform()->SetLocalEulerAngles({0, 180, 0});
  runtime.Frame(0.01f);
  EXPECT_EQ(system->Main.StartSpeed, 7) << "it turns away while it plays";
  const Ref<GameObject> camera = GameObject::Create("Camera");
  camera->AddComponent<Camera>();
  camera->Tag = "MainCamera";
  scaler->IsInSight = true;
  for (const bool isInSight : {true, false}) {
    // At height 0 the camera sits on the jet's axis and the jet must fade almost fully; 3 m above
    // it the jet stays visible.
    camera->GetTransform()->SetPosition({0, isInSight ? 0 : 3.0f, 3});
    runtime.Frame(0.01f);
    EXPECT_EQ(system->Main.StartColor.Color.A < 0.1f, isInSight);
  }
  // The jet now starts at the centre of the wall, which spans z = 4 to 6. The wall goes unnoticed
  // until Barrel is set, and then the factor falls to 0.
  jet->GetTransform()->SetPose({0, 0, 5}, Quaternion::Identity);
  EXPECT_EQ(scaler->ComputeFactors(), std::vector{1.0f});
  scaler->Barrel = 3;
  EXPECT_EQ(scaler->ComputeFactors(), std::vector{0.0f}) << "its muzzle is in the wall";
}
