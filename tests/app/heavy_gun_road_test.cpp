#include <gtest/gtest.h>

#include "app/battle_run.h"
#include "app/practice/practice_player.h"
#include "fx/beams/layered_line_beam.h"
#include "model/items/item_components.h"
#include "platform/machine/testing.h"

using namespace game;

TEST(HeavyGunRoad, WhoHasMountedItShootsBolts) {
  test::PracticeMachine machine;
  test::GameRun run{machine};
  SelfDrive::PressesPlay() = true;
  ASSERT_TRUE(run.Until([&] { return test::GameRun::IsConnected() && machine.Server.Player().IsSignedIn(); }));
  PracticePlayer& player = machine.Server.Player();
  player.Client.Remove<FlaggedMarker>(player.Client.Get(PracticePlayer::Guns[0].Owned));
  player.Share(PracticePlayer::OwnHeavyGun, "heavy gun", {std::make_shared<FlaggedMarker>()});
  test::EnterBattle(run);
  Press(KeyCode::Space);
  EXPECT_TRUE(run.Until([] { return !Object::FindObjectsOfType<LayeredLineBeam>().empty(); }, 300));
  Release(KeyCode::Space);
}
