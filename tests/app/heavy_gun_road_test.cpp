/*
 * Gives a practice player the heavy gun in place of the weapon, enters a battle and holds the fire
 * key until the shot is heard starting and a beam object exists.
 */
#include <gtest/gtest.h>

#include "app/battle_run.h"
#include "audio/sound_battle.h"
#include "fx/beams/layered_line_beam.h"
#include "model/items/item_components.h"
#include "platform/machine/testing.h"
#include "practice/practice_player.h"
#include "practice/practice_stock.h"

using namespace game;

TEST(HeavyGunRoad, HeavyGunShootsBolts) {
  test::PracticeMachine machine;
  test::GameRun run{machine};
  SelfDrive::PressesPlay() = true;
  ASSERT_TRUE(run.Until([&] { return test::GameRun::IsConnected() && machine.Server.Player().IsSignedIn(); }));
  PracticePlayer& player = machine.Server.Player();
  PracticeStock& stock = PracticeStock::Of(player);
  stock.Give(PracticeStock::HeavyGun, 1);
  // The marker moves from the weapon to the heavy gun before the battle is entered, so only one of
  // the two carries it.
  player.Client.Remove<FlaggedMarker>(*stock.Owned(PracticeStock::Weapon));
  player.Client.Add(*stock.Owned(PracticeStock::HeavyGun), std::make_shared<FlaggedMarker>());
  test::EnterBattle(run);
  // The key stays down through both waits.
  Press(KeyCode::Space);
  EXPECT_TRUE(run.Until([] { return test::IsHeard("FitBegins"); }, 5)) << "the gun fires half a second later";
  EXPECT_TRUE(run.Until([] { return !Object::FindObjectsOfType<LayeredLineBeam>().empty(); }, 300));
  Release(KeyCode::Space);
}
