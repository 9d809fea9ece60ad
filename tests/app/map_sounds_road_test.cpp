#include <gtest/gtest.h>

#include <algorithm>

#include "app/battle_run.h"
#include "platform/audio/audio_source.h"
#include "platform/machine/testing.h"
#include "platform/physics/collider.h"

using namespace game;

static bool IsHeard(std::string_view clip) {
  return std::ranges::any_of(Object::FindObjectsOfType<AudioSource>(), [&](auto& source) {
    return source->IsPlaying() && source->Clip && source->Clip->Name() == clip;
  });
}

TEST(MapSoundsRoad, EachPlaceOfTheMapSoundsDifferent) {
  test::PracticeMachine machine;
  test::GameRun run{machine};
  test::EnterBattle(run);
  run.Run(1);
  EXPECT_TRUE(IsHeard("Seaside"));
  EXPECT_FALSE(IsHeard("OpenField"));
  Press(KeyCode::W);
  EXPECT_TRUE(run.Until([] { return IsHeard("OpenField") && !IsHeard("Seaside"); }, 600)) << "he drives away from it";
  Release(KeyCode::W);

  const auto places = [] {
    return std::ranges::count(Object::FindObjectsOfType<Collider>(), "Place",
                              [](auto& place) { return place->Name(); });
  };
  EXPECT_GT(places(), 0);
  SelfDrive::PressesPlay() = false;
  machine.Now += 300;  // the battle's time is up
  EXPECT_TRUE(run.Until([] { return IEngine::Select<NodeWith<LobbyComponent>>().size() == 1; }));
  run.Run(1);
  EXPECT_EQ(places(), 0) << "they go with their map";
}
