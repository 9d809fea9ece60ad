/*
 * Runs particle systems frame by frame and checks how many particles exist, where they are and who
 * hears of their hits. Particles come either from direct Emit calls or from a playing system that
 * adds them by time, distance and bursts. Tests read them back through GetParticles, which copies
 * into a buffer supplied by the caller, or through the record of emitted particles. The frame
 * lengths are chosen so that the expected counts can be worked out by hand.
 */
#include <gtest/gtest.h>

#include "platform/graphics/testing.h"
#include "platform/runtime/runtime.h"

using namespace platform;

namespace {

class ParticlesTest : public testing::Test {
 protected:
  static Ref<ParticleSystem> NewSystem(const Ref<Transform>& parent = {}) {
    auto object = GameObject::Create("sparks");
    if (parent) object->GetTransform()->SetParent(parent);
    return object->AddComponent<ParticleSystem>();
  }
  Runtime runtime;
};

// Records the last object hit and the number of hits. It reads the events inside the callback,
// because they are gone after the next frame.
struct Marks : Behaviour, ParticleListener {
  void OnParticleCollision(const Ref<GameObject>& other) override {
    Other = other;
    Hits = GetCollisionEvents(GetComponent<ParticleSystem>(), other).size();
  }
  Ref<GameObject> Other;
  std::size_t Hits = 0;
};

}  // namespace

TEST_F(ParticlesTest, EmittedParticlesMoveAndExpire) {
  auto system = NewSystem();
  system->Main.MaxParticles = 2;
  system->Shape.Enabled = false;
  system->Main.StartSpeed = 3;
  system->Main.StartLifetime = 0.25f;
  system->Emit(1);
  // Nine are requested, but one particle exists and the limit is 2, so one is added. The rotation
  // is given in radians and read back in degrees: Pi becomes 180.
  system->Emit({.Position = Vector3(1, 0, 0),
                .Velocity = Vector3::Up,
                .StartLifetime = 5,
                .Rotation3D = Vector3(0, 0, Mathf::Pi)},
               9);
  EXPECT_EQ(system->ParticleCount(), 2) << "particles above the limit are not emitted";

  runtime.Frame(0.2f);
  std::vector<Particle> buffer(5);
  ASSERT_EQ(system->GetParticles(buffer), 2);
  // A speed of 3 for 0.2 seconds moves the particle 0.6 along z.
  EXPECT_EQ(buffer[0].Position, Vector3(0, 0, 0.6f));
  EXPECT_NEAR(buffer[0].RemainingLifetime, 0.05f, 1e-6f);
  EXPECT_EQ(buffer[1].Position, Vector3(1, 0.2f, 0));
  EXPECT_NEAR(buffer[1].Rotation3D.Z, 180, 1e-4f);
  EXPECT_NE(buffer[0].RandomSeed, buffer[1].RandomSeed);
  std::uint32_t survivor = buffer[1].RandomSeed;

  // The first particle had 0.05 seconds left and expires. The second one moves to index 0, so the
  // seed is what identifies it.
  runtime.Frame(0.1f);
  ASSERT_EQ(system->GetParticles(buffer), 1);
  EXPECT_EQ(buffer[0].RandomSeed, survivor);
  buffer[0].Position = {7, 7, 7};
  system->SetParticles(buffer, 1);
  buffer.resize(1);
  system->GetParticles(buffer);
  EXPECT_EQ(buffer[0].Position, Vector3(7, 7, 7));
  // The record still counts the particle that has expired.
  EXPECT_EQ(EmittedParticles().size(), 2u);
}

TEST_F(ParticlesTest, TheShapeSetsPositionsAndDirections) {
  auto mesh = New<Mesh>();  // lies in the plane z = 2
  mesh->SetVertices({{0, 0, 2}, {1, 0, 2}, {0, 1, 2}});
  mesh->SetTriangles({0, 1, 2});
  struct Case {
    ParticleShape Shape;
    // The smallest z among 100 unit directions has to lie between these two, with a tolerance of
    // 0.001 below. Where both are 1, the directions run along +z.
    float LowestZ, WidestZ;  // limits for the directions
    float StartZ = 0;
  };
  for (const Case& shape : {Case{{.Type = 0}, -1, -0.8f},
                            {{.Type = 2}, 0, 0.2f},
                            {{.Type = 4}, 0.906f, 0.93f},
                            {{.Type = 6, .Mesh = mesh}, 1, 1, 2}}) {
    auto system = NewSystem();
    system->Shape = shape.Shape;
    system->Main.StartSpeed = 1;
    system->Emit(100);
    std::vector<Particle> particles(100);
    system->GetParticles(particles);
    // A unit direction cannot have a larger z, so the first particle can lower this value or leave
    // it.
    float lowest = 1;
    Vector3 mean;
    for (const Particle& particle : particles) {
      EXPECT_NEAR(particle.Velocity.Magnitude(), 1, 1e-4f);
      EXPECT_NEAR(particle.Position.Z, shape.StartZ, 1e-5f);
      lowest = std::min(lowest, particle.Velocity.Z);
      // Adds up the average direction. Its x and y stay near 0 if the directions spread evenly
      // around the z axis.
      mean += particle.Velocity / 100;
    }
    EXPECT_GE(lowest, shape.LowestZ - 1e-3f) << shape.Shape.Type;
    EXPECT_LE(lowest, shape.WidestZ) << shape.Shape.Type;
    EXPECT_LT(Vector2(mean.X, mean.Y).Magnitude(), 0.15f) << shape.Shape.Type;
  }
}

TEST_F(ParticlesTest, PlayingSystemsEmitByRateDistanceAndBursts) {
  auto system = NewSystem(), below = NewSystem(system->GetTransform());
  system->Main.Duration = 1;
  // A frame of 0.25 seconds emits 4 * 0.25 = 1 particle, and each unit of movement adds 2.
  system->Emission = {.RateOverTimeMultiplier = 4, .RateOverDistanceMultiplier = 2, .Bursts = {{0.5f, 10, 10}}};
  below->Emission.RateOverTimeMultiplier = 0;
  runtime.Frame(0.25f);
  EXPECT_EQ(system->ParticleCount(), 0) << "the system does not play yet";

  system->Play();
  // Play also starts systems on child objects.
  EXPECT_TRUE(below->IsPlaying());
  runtime.Frame(0.25f);
  EXPECT_EQ(system->ParticleCount(), 1);
  system->GetTransform()->SetPosition({3, 0, 0});
  // One particle by time and 3 * 2 = 6 by distance raise the count from 1 to 8.
  runtime.Frame(0.25f);
  EXPECT_EQ(system->ParticleCount(), 8);
  // The burst at 0.5 belongs to the frame that starts at that time: 8 + 1 + 10 = 19.
  runtime.Frame(0.25f);
  EXPECT_EQ(system->ParticleCount(), 19);
  // Three frames add one particle each. The cycle restarts after 1 second, so the next burst falls
  // into the frame after these.
  runtime.Advance(0.75f, 0.25f);
  EXPECT_EQ(system->ParticleCount(), 22);
  runtime.Frame(0.25f);
  EXPECT_EQ(system->ParticleCount(), 33) << "the burst repeats in the next cycle";

  system->Stop();
  runtime.Frame(0.25f);
  EXPECT_EQ(system->ParticleCount(), 33) << "existing particles live on";
  // Stop ends the emission, but deactivating the object also removes the living particles.
  system->GetGameObject()->SetActive(false);
  EXPECT_EQ(system->ParticleCount(), 0);
}

TEST_F(ParticlesTest, ParticlesDoNotUseTheGamesRandomNumbers) {
  Random::SetSeed(5);
  float expected = Random::Value();
  // The same seed again has to give the same first value, although 20 particles draw random
  // colours in between.
  Random::SetSeed(5);
  auto system = NewSystem();
  system->Main.StartColor = {.Mode = 4, .Gradient = {.ColorKeys = {{Color::Black, 0}, {Color::White, 1}}}};
  system->Emit(20);
  EXPECT_EQ(Random::Value(), expected);
  std::set<int> greys;
  for (auto& [from, particle] : EmittedParticles()) greys.insert(particle.StartColor.R);
  EXPECT_GT(greys.size(), 15u);
}

TEST_F(ParticlesTest, ListenersGetHitsInTheSameFrame) {
  auto system = NewSystem();
  auto marks = system->GetGameObject()->AddComponent<Marks>();
  auto wall = GameObject::Create("wall");
  // The listener runs inside this call, since the checks below pass without a frame.
  HitWithParticles(system, wall, {{{1, 0, 0}, Vector3::Up, Vector3::Down}, {{2, 0, 0}, Vector3::Up, Vector3::Down}});
  EXPECT_EQ(marks->Other, wall);
  EXPECT_EQ(marks->Hits, 2u);
  runtime.Frame(0.1f);
  EXPECT_TRUE(GetCollisionEvents(system, wall).empty());
}
