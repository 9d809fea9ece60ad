/*
 * Runs the whole game from the menu into a battle, back to the menu and into a second battle, and
 * checks which music, ambience and vehicle sounds are heard at each stage. The second battle
 * repeats the checks of the first, to show that the sounds come back after a round trip through
 * the menu.
 */
#include <gtest/gtest.h>

#include "app/autopilot/self_drive.h"
#include "app/game_run.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/vehicle_state.h"
#include "platform/machine/testing.h"
#include "practice/practice_rules.h"
#include "sound_battle.h"

using namespace game;
using test::IsHeard;

namespace {

// Selects entities that have all three components; the test takes exactly one match as the sign
// that a battle can be driven in.
struct DrivingNode : Node {
  Has<PartsShownMarker> Shown;
  Has<DriveInputComponent> Own;
  Has<ControlEnabledComponent> Control;
};

TEST(WholeGame, PlaysSoundsInTheMenuAndInTheBattle) {
  test::PracticeMachine machine;
  test::GameRun run(machine);
  SelfDrive::PressesPlay() = true;
  EXPECT_TRUE(run.Until([] { return IsHeard("MenuMusicIntro"); }));
  ASSERT_TRUE(run.Until([] { return IEngine::Select<DrivingNode>().size() == 1; }));
  Press(KeyCode::W);
  for (int i = 0; i < 90; ++i) run.Frame();
  EXPECT_FALSE(IsHeard("MenuMusicLoop"));
  EXPECT_TRUE(IsHeard("MapAmbienceLoop"));
  EXPECT_TRUE(IsHeard("RollSoft"));
  EXPECT_EQ(test::PlayingClips().count("Engine750OffLoad"), 6u);

  // Moves the clock ahead by a whole battle instead of playing it through.
  machine.Now += PracticeRules().Length;  // the battle is over
  EXPECT_TRUE(run.Until([] { return IsHeard("SayOver"); }));
  EXPECT_TRUE(run.Until([] { return IsHeard("MenuMusicIntro"); }));
  EXPECT_FALSE(IsHeard("MapAmbienceLoop"));

  ASSERT_TRUE(run.Until([] { return IEngine::Select<DrivingNode>().size() == 1; })) << "the next battle";
  for (int i = 0; i < 90; ++i) run.Frame();
  EXPECT_TRUE(IsHeard("MapAmbienceLoop"));
  EXPECT_TRUE(IsHeard("RollSoft"));
  EXPECT_EQ(test::PlayingClips().count("Engine750OffLoad"), 6u);
  EXPECT_FALSE(IsHeard("MenuMusicLoop"));
}

}  // namespace
