/*
 * Sends the same collisions through both modes of the decal component, directly and by way of its
 * queue, and reads the marks from the log of emitted particles. Both modes reject steep surfaces;
 * the queue also drops fast particles and marks too close to an earlier one.
 */
#include "extras/fx/particles/particle_decals.h"

#include <gtest/gtest.h>

#include "platform/graphics/testing.h"
#include "platform/runtime/runtime.h"

using namespace game;

namespace {

// The speed lies along X and is slow by default, so a test has to ask for a fast particle.
ParticleCollisionEvent Hit(const Vector3& point, const Vector3& normal, float speed = 0.1f) {
  return {point, normal, {speed, 0, 0}};
}
// Tilted by 40 degrees from the vertical, which still counts as flat enough for a mark.
const Vector3 slope = Quaternion::Euler(40, 0, 0) * Vector3::Up;

}  // namespace

TEST(ParticleDecals, OnlyFlatSurfacesGetMarks) {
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
    const std::vector hits{Hit({5, 0, 0}, Vector3::Right), Hit({1, 0, 0}, Vector3::Up), Hit({3, 0, 0}, slope),
                           Hit({7, 0, 0}, Vector3::Up, 0.5f)};
    // A collision without contact points adds no mark. Its surface is destroyed before the queue
    // is processed, and the other hits must come through all the same.
    HitWithParticles(system, gone, {});
    HitWithParticles(system, ground, hits);
    Object::DestroyImmediate(gone);
    if (useQueue) sparks->GetComponent<ParticleCollisionDecals>()->ProcessQueue();
    ASSERT_EQ(EmittedParticles().size(), useQueue ? 2u : 3u);  // the fast particle leaves a mark only without the queue
    // Marks come in the order of the hits. Each is lifted by 0.03 along the surface normal, here
    // from height 0 to 0.03.
    EXPECT_EQ(EmittedParticles()[0].Particle.Position, Vector3(1, 0.03f, 0));
    EXPECT_NEAR(EmittedParticles()[0].Particle.Rotation3D.X, 90, 0.1f);
    EXPECT_EQ(EmittedParticles()[1].Particle.Position, Vector3(3, 0, 0) + slope * 0.03f);

    runtime.Frame(0.01f);
    // Empties the log, so that the last check counts new marks alone.
    EmittedParticles().clear();
    // This point is 0.05 away from the mark made at X = 1.
    HitWithParticles(system, ground, {Hit({1.05f, 0, 0}, Vector3::Up)});
    if (useQueue) sparks->GetComponent<ParticleCollisionDecals>()->ProcessQueue();
    EXPECT_EQ(EmittedParticles().size(), useQueue ? 0u : 1u);  // with the queue, marks need a distance from each other
  }
}
