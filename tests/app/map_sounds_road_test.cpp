/*
 * Plays one battle to check that the ambient sound changes as the player drives inland, that a ray
 * down to the ground finds the expected kind of surface, and that the sound places vanish with the
 * map. The steps share one run, so their order matters: the battle is ended last.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "app/battle_run.h"
#include "app/maps/practice_map.h"
#include "battle/world/effects/surface_effects.h"
#include "platform/audio/audio_source.h"
#include "platform/machine/testing.h"
#include "platform/physics/collider.h"
#include "platform/physics/physics.h"
#include "services/math/game_layers.h"

using namespace game;

// A source may have no clip, so that is checked before its name is read.
static bool IsHeard(std::string_view clip) {
  return std::ranges::any_of(Object::FindObjectsOfType<AudioSource>(), [&](auto& source) {
    return source->IsPlaying() && source->Clip && source->Clip->Name() == clip;
  });
}

TEST(MapSoundsRoad, SoundsDependOnThePlaceOnTheMap) {
  test::PracticeMachine machine;
  test::GameRun run{machine};
  test::EnterBattle(run);
  run.Run(1);
  EXPECT_TRUE(IsHeard("Seaside"));
  EXPECT_FALSE(IsHeard("OpenField"));
  Press(KeyCode::W);
  EXPECT_TRUE(run.Until([] { return IsHeard("OpenField") && !IsHeard("Seaside"); }, 600))
      << "the player drives away from the sea";
  Release(KeyCode::W);

  const auto places = [] {
    return std::ranges::count(Object::FindObjectsOfType<Collider>(), "Place",
                              [](auto& place) { return place->Name(); });
  };
  EXPECT_GT(places(), 0);
  // The ray reaches 10 down from the given place. A result of 0 means that it hit nothing.
  const auto kindBelow = [](const Vector3& place, int layers) {
    RaycastHit hit;
    if (!Physics::Raycast(place, Vector3::Down, hit, 10, layers)) return 0;
    return Object::FindObjectOfType<SurfaceEffectTable>()->Select(hit.Transform(), {})->Kind;
  };
  // The layers decide what a ray finds: the same point gives kind 1 for shots and 5 for wheels.
  const int shots = LayerMasks::SurfacesTargetsAndGhosts, wheels = 1 << ObjectLayers::Ground;
  const auto& wall = PracticeWalls::All[0];
  EXPECT_EQ(kindBelow({20, 5, 20}, shots), 1) << "earth";
  EXPECT_EQ(kindBelow({20, 5, 20}, wheels), 5) << "soft ground";
  EXPECT_EQ(kindBelow({wall.X, 5, wall.Z}, shots), 4) << "stone";
  SelfDrive::PressesPlay() = false;
  machine.Now += PracticeRules().Length;  // the time of the battle is up
  EXPECT_TRUE(run.Until([] { return IEngine::Select<NodeWith<LobbyComponent>>().size() == 1; }));
  run.Run(1);
  EXPECT_EQ(places(), 0) << "the places are removed with their map";
}
