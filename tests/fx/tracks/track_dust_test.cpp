/*
 * Puts vehicles on level ground with known dust settings and counts the particles emitted in a
 * stretch of time. The fixture builds the ground and the surfaces of the map; the tests then
 * change the settings, the motion or the tracks and count again. Each count first clears the
 * shared particle log, so it covers only its own stretch.
 */
#include "fx/tracks/track_dust.h"

#include <algorithm>

#include "battle/vehicle/driving/track.h"
#include "fx/effect_world.h"
#include "platform/graphics/testing.h"

using namespace game;
using test::BattleVehicle;
using test::EffectWorld;

namespace {

/// Ground that emits ten particles a second for each ray that rolls over it.
class TrackDustTest : public testing::Test {
 protected:
  TrackDustTest() {
    world.LevelGround();
    AddSurfaces();
  }
  // Also called by the test that deletes the map, so map and surface then refer to the new one.
  void AddSurfaces() {
    map = &world.AddMap();
    Ref<SurfaceEffectTable> table = world.MapRoot()->AddComponent<SurfaceEffectTable>();
    surface = world.MapRoot()->AddComponent<SurfaceEffectVariant>();
    surface->Particles = world.MapRoot()->AddComponent<ParticleSystem>();
    surface->MinSpeed = 0;
    surface->FullSpeed = 10;
    surface->RollRate = {10, 10};
    surface->Size = surface->Lifetime = {1, 1};
    surface->LandingThreshold = 0.1f;
    table->Default = table->LowQualityDefault = surface;
    map->AddComponent(table);
  }
  std::size_t EmittedIn(float seconds) {
    EmittedParticles().clear();
    world.Run(seconds);
    // Leaves out whatever other particle systems emitted in the same time.
    return std::ranges::count(EmittedParticles(), surface->Particles, &EmittedParticle::System);
  }

  EffectWorld world;
  IEntity* map;
  Ref<SurfaceEffectVariant> surface;
};

}  // namespace

TEST_F(TrackDustTest, EverySecondRayEmitsAtTheRateOfTheGround) {
  BattleVehicle tank = world.Add({.IsOwn = true});  // the camera follows it
  EXPECT_TRUE(tank.Vehicle->HasComponentOf<BodyImpactComponent>());
  EXPECT_EQ(tank.Body().GetComponentsInChildren<CollisionImpactEffect>().size(), 1u) << "each collision shows once";
  tank.Body().SetVelocity({0, 0, 8});
  for (SuspensionRay& ray : tank.Vehicle->GetComponentOf<TracksComponent>().Left.Rays)
    ray.BodyPointVelocity = {0, 0, 8};
  // This count is dropped, so the next one measures dust that is already flowing. The speed is set
  // again because the hull may have slowed down meanwhile.
  EmittedIn(0.2f);
  tank.Body().SetVelocity({0, 0, 8});
  // Six rays with ten particles a second make 30 in half a second; 7 more or fewer are accepted.
  EXPECT_NEAR(static_cast<double>(EmittedIn(0.5f)), 6 * 0.5 * 10, 7) << "three rays of each track";
}

TEST_F(TrackDustTest, DustContinuesAfterGroundWithoutDust) {
  surface->RollRate = {0, 0};
  BattleVehicle tank = world.Add({});
  EXPECT_EQ(EmittedIn(1), 0u);
  surface->RollRate = {10, 10};
  tank.Body().SetVelocity({0, 0, 8});
  EXPECT_GT(EmittedIn(0.3f), 0u);
}

TEST_F(TrackDustTest, HarderLandingsThrowUpMoreDust) {
  surface->RollRate = {0.1f, 0.1f};  // almost no dust from rolling
  surface->LandingThreshold = 0.01f;
  BattleVehicle tank = world.Add({});
  EmittedIn(0.5f);
  // At 0.1 a second, a ray makes only 0.05 particles in half a second. With this count at 0, dust
  // after the lift by 1.5 units comes from the landing.
  EXPECT_EQ(EmittedIn(0.5f), 0u);
  tank.Body().GetTransform()->SetPosition(tank.Body().Position() + Vector3(0, 1.5f, 0));
  EXPECT_GT(EmittedIn(1.2f), 0u);
  EXPECT_GT(EmittedParticles().front().Particle.Velocity.Y, 0);
}

TEST_F(TrackDustTest, VehiclesCanAppearBeforeTheMapAndChangeTheirTracks) {
  // Without the map the vehicle emits nothing. When the surfaces arrive later, its collision
  // effect must receive the table and its tracks must start to raise dust.
  world.Engine().DeleteEntity(*map);
  BattleVehicle tank = world.Add({});
  EXPECT_EQ(EmittedIn(0.2f), 0u);
  AddSurfaces();
  EXPECT_TRUE(tank.Body().GetComponentInChildren<CollisionImpactEffect>()->Table);
  EXPECT_GT(EmittedIn(0.3f), 0u);
  TracksComponent& tracks = tank.Vehicle->GetComponentOf<TracksComponent>();
  // Cuts both tracks to two rays while dust is flowing, so emission has to cope with a ray count
  // that changes after the vehicle was set up.
  for (Track* track : {&tracks.Left, &tracks.Right}) track->Rays.resize(2, track->Rays[0]);
  EXPECT_GT(EmittedIn(0.3f), 0u);
}
