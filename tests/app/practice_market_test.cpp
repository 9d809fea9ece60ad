// What the player gets for his money and his battles, by clicks alone.

#include <gtest/gtest.h>

#include "app/game_run.h"
#include "app/practice/practice_stock.h"
#include "model/items/item_components.h"
#include "model/user/user_components.h"
#include "services/application/language_setting.h"

namespace game {
namespace {

using test::GameRun;

class PracticeMarket : public testing::Test {
 protected:
  PracticeMarket() {
    EXPECT_TRUE(run.Until([] { return GameRun::Shown("Home/Play") && GameRun::Shown("Level/Points"); }));
    run.Run(2);
  }

  PracticePlayer& Player() const { return machine.Server.Player(); }
  const PracticeStock& Stock() const { return PracticeStock::Of(Player()); }
  std::int64_t Coins() const { return Player().User().GetComponentOf<PrimaryBalanceComponent>().Amount; }
  std::int64_t Crates() const {
    return Stock().Owned(PracticeStock::Crate)->GetComponentOf<OwnedQuantityComponent>().Quantity;
  }

  test::PracticeMachine machine;
  GameRun run{machine};
};

TEST_F(PracticeMarket, APrizeIsPaidForAndHandedOut) {
  run.Click("Bar/Players");
  EXPECT_FALSE(Stock().Owned(PracticeStock::Forest));
  run.Click("PrizeRow (copy)/Choose");
  run.Run(1);
  EXPECT_TRUE(Stock().Owned(PracticeStock::Forest));
  EXPECT_EQ(Coins(), 4500);
  run.Look("prize-of-competition");
  EXPECT_EQ(GameRun::TextOf("PrizeRow (copy)/Title"), "5 crates") << "the next one";
}

TEST_F(PracticeMarket, TheEarningsOpenAllCrates) {
  Player().EnterBattle({.Length = 1});
  ASSERT_TRUE(run.Until([] { return GameRun::Shown("Result/BestPlayer") != nullptr; }, 6000));
  run.Click("Content/Close");  // the tasks of the day
  run.Click("Row/Earnings");
  run.Run(1);
  EXPECT_GT(Crates(), 1);
  run.Click("Container/Open");
  run.Run(1);
  EXPECT_EQ(Crates(), 0);
  EXPECT_TRUE(Stock().Owned(PracticeStock::Forest) && Stock().Owned(PracticeStock::Tracers));
  run.Look("crates-of-earnings");
}

TEST(PracticeWords, ReachAGermanPlayerInGerman) {
  test::PracticeMachine machine;
  GameRun run{machine};
  LanguageSetting::Set(LanguageSetting::German);
  ASSERT_TRUE(run.Until([] { return GameRun::Shown("Home/Play") && GameRun::Shown("Level/Points"); }));
  run.Run(2);
  run.Look("german-home");
  run.Click("Bar/Garage");
  run.Run(1);
  EXPECT_EQ(GameRun::TextOf("HullSummary/Title"), "Leichte Wanne");
  run.Click("Sections/Weapons");
  run.Look("german-weapons");
  machine.Server.Player().EnterBattle({.Length = 1});
  ASSERT_TRUE(run.Until([] { return GameRun::Shown("EntryView (copy)/Claim") != nullptr; }, 6000));
  run.Run(1);
  run.Look("german-tasks");
}

}  // namespace
}  // namespace game
