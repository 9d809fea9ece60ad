/*
 * Plays the real game loop on a practice machine and looks at the screen at chosen moments: right
 * after a battle starts, after one is started from a room, and around a window resize and a battle
 * outcome. Each test creates the machine first and the run on top of it, then alternates between
 * waiting for a condition and letting game time pass. Later steps rely on the state that the
 * earlier waits have reached.
 */
#include <gtest/gtest.h>

#include "app/battle_run.h"
#include "app/practice/practice_player.h"
#include "battle/hud/hud_nodes.h"
#include "battle/hud/markers/floating_numbers.h"
#include "battle/world/battle_progress.h"
#include "framework/engine/iengine.h"
#include "framework/make.h"
#include "menus/rooms/battle_room_settings.h"
#include "model/rooms/room_components.h"
#include "model/user/current_user.h"
#include "app/practice/self_drive.h"
#include "services/boot/engine_state.h"
#include "support/screen_check.h"
#include "platform/machine/input.h"
#include "platform/machine/testing.h"

namespace game {
namespace {
TEST(Scratch, Start) {
  test::PracticeMachine machine;
  test::GameRun run{machine};
  SelfDrive::PressesPlay() = true;
  // A running engine alone does not prove that the player's vehicle is there, so both are awaited
  // before the picture.
  run.Until([&] { return EngineState::IsRunning() && !IEngine::Select<HudNodes::OwnVehicle>().empty(); });
  run.Run(1);
  run.Look("s-start", 0.05f);
}
TEST(Scratch, Red) {
  test::PracticeMachine machine;
  test::GameRun game{machine};
  using test::GameRun;
  EXPECT_TRUE(game.Until([] { return GameRun::Shown("Home/Play") && GameRun::Shown("Level/Points"); }));
  game.Run(2);
    BattleRoomRequestEvent request;
    request.Settings = {.Mode = BattleModeKind::Teams, .MapEntityId = 600, .PrimaryLimit = 4, .SecondaryLimit = 10};
    CurrentUser::Required().ScheduleEvent(request);
    // This has to stop the test on failure, because the clicks below need the buttons of the
    // roster.
    ASSERT_TRUE(game.Until([] { return GameRun::Shown("Roster")!=nullptr; }, 600));
    game.Run(1);
      game.Click("Actions/ChangeSide");
      game.Run(0.5f);
    game.Click("Actions/Start");
    // The start shows in two stages: the menu bar goes first, then the battle gets its started
    // component.
    ASSERT_TRUE(game.Until([] { return !GameRun::Shown("Bar/Home"); }, 300));
    ASSERT_TRUE(game.Until([] { return !IEngine::Select<NodeWith<BattleStartedComponent>>().empty(); }));
    game.Run(1);
    game.Look("s-red",0.05f);
}
TEST(Scratch, Looks) {
  test::PracticeMachine machine;
  test::GameRun run{machine};
  const EntityId own = test::EnterBattle(run).Id();
  ServerClient& server = machine.Server.Player().Client;
  Tap(KeyCode::Tab);
  run.Run(0.3f);
  run.Look("s-keys", 0.05f);
  Tap(KeyCode::Tab);
  run.Run(3);
  platform::Resize(1400, 1050);
  run.Run(0.5f);
  test::CheckScreen("s-resized", [&] { run.Frame(); });
  // The outcome pictures below are taken at this size, so it is set before the record is added.
  platform::Resize(1920, 1080);
  server.Add(server.Get(own - 200), Make<OutcomeRecord>([](auto& outcome) { outcome.State = 1; outcome.Detail = OutcomeDetail{.Kind = 2}; }));
  run.Run(0.1f);
  test::CheckScreen("s-outcome-0", [&] { run.Frame(); });
  run.Run(0.3f);
  test::CheckScreen("s-outcome-1", [&] { run.Frame(); });
  run.Run(1);
  test::CheckScreen("s-outcome-2", [&] { run.Frame(); });
}
}  // namespace
}  // namespace game
