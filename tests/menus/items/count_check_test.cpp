/*
 * Checks the three outcomes of taking an item that needs space: it goes ahead, is refused, or asks
 * the player first.
 */
#include "menus/items/count_check.h"

#include "menus/items/item_world.h"

using namespace game;

namespace {

using namespace test;

class CountCheck : public ItemTest {
 protected:
  CountCheck() : ItemTest({"CountCheckSystem"}) {}
};

TEST_F(CountCheck, ItemIsTakenIfThereIsSpaceOrThePlayerConfirms) {
  Make(&CountCheckScreen::Build);
  user.AddComponentOf<CountCapComponent>().Limit = 10;
  std::int64_t& used = user.AddComponentOf<CountUsedComponent>().Used;
  IEntity& item = Entity("Energy");
  item.AddComponentOf<RequiredCountComponent>().Count = 4;
  // With a limit of 10 and an item that needs 4, 6 used fits exactly, 10 leaves nothing, and 7
  // leaves 3, which is too little but can be confirmed.
  auto check = [&](int usedNow) {
    used = usedNow;
    CountCheckScreen::Check(item);
    Run(0.5f);
  };
  check(6);
  EXPECT_THAT(Requests(), ElementsAre("CountProceedEvent, Energy"));
  check(10);
  EXPECT_THAT(ShownTexts(Canvas), ElementsAre("You have no room for more.", "Close"));
  ClickOn(Canvas->GetComponentInChildren<Button>());
  EXPECT_THAT(ShownTexts(Canvas), IsEmpty());
  check(7);
  EXPECT_THAT(TextOf("LittleRoom/Body/Text"), testing::HasSubstr("only have room for 3"));
  ClickOn("LittleRoom/Body/Cancel");
  // Requests returns what has come since the last call, so the earlier proceed event is not seen
  // here.
  EXPECT_THAT(Requests(), IsEmpty());
  check(7);
  ClickOn("LittleRoom/Body/Confirm");
  EXPECT_THAT(Requests(), ElementsAre("CountProceedEvent, Energy"));
}

}  // namespace
