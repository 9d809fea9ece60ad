/*
 * Checks which store marks are visible as news, level requirement and icon are set on the user in
 * turn, and which events the screen codes cause.
 */
#include "menus/store/offers/store_indicator.h"

#include "menus/store/store_test.h"
#include "model/items/item_events.h"

using namespace game;
using testing::ElementsAre;

namespace {

class StoreMarks : public test::StoreTest {};

}  // namespace

TEST_F(StoreMarks, MarksFollowNewsLevelAndPromotion) {
  Add(&StoreIndicator::Build);
  auto shown = [] {
    std::string names;
    for (std::string name : {"News", "Urgent", "Icon"}) names += Shown("StoreMarks/" + name) ? name : "";
    return names;
  };
  EXPECT_EQ(shown(), "");
  // The flag true picks Urgent instead of News.
  Give<StoreNewsComponent>(User, true);
  EXPECT_EQ(shown(), "Urgent");
  auto& level = Give<LevelComponent>(User, 2);
  Give<StoreLevelComponent>(User, "3");
  // Level 2 is below the required 3, so even urgent news is hidden.
  EXPECT_EQ(shown(), "");
  level.Level = 3;
  Send<LevelChangedEvent>(User);
  EXPECT_EQ(shown(), "Urgent");
  level.Level = 2;
  Send<LevelChangedEvent>(User);
  User.RemoveComponentOf<StoreLevelComponent>();
  // Here the removal alone brings the mark back, with no call to Refresh.
  EXPECT_EQ(shown(), "Urgent") << "another account starts without a required level";
  Give<StoreIconComponent>(User, "sale");
  EXPECT_EQ(shown(), "Icon");

  TakeSent();
  for (int code : {14, 16, 0}) {
    ScreenStateManager::SendScreenEvent(code);
    World.Run(0.1f);
  }
  EXPECT_THAT(TakeNames(), ElementsAre("StateOnEvent", "StateOffEvent"));
}
