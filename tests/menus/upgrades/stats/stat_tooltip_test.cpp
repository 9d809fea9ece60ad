/*
 * Opens the stat popup for a hull with and without a change of level, and checks its texts, its
 * width and what closes it.
 */
#include "menus/upgrades/stats/stat_tooltip.h"

#include "menus/upgrades/module_world.h"

using namespace game;
using namespace test;

using testing::ElementsAre;

namespace {

class StatPopup : public ModuleTest {};

TEST_F(StatPopup, TheStatPopupWidensForAChangeAndClosesOnAClick) {
  hull->Market().GetComponentOf<ItemDetailsComponent>().Records.push_back({"Speed", 8, 8, 0, 0, "0", "m/s"});
  const auto popup = Make(&StatTooltip::Build);
  popup->Show(hull, 0.5f, 1);
  // Armour runs from 1000 to 1300, so 0.5 gives 1150. Speed is 8 at both ends and gets no arrow.
  EXPECT_THAT(ShownTexts(popup), ElementsAre("Armour", "1150 ", "→", "1300 ", "Speed", "8 m/s"));
  EXPECT_EQ(popup->Content->SizeDelta().X, 500);
  EXPECT_EQ(popup->Pointer->LocalScale().Y, -1);
  popup->Show(hull, 0, 0);
  EXPECT_FALSE(popup->IsOpen());

  popup->Show(hull, 0, 0);
  EXPECT_THAT(ShownTexts(popup), ElementsAre("Armour", "1000 ", "Speed", "8 m/s"));
  EXPECT_EQ(popup->Content->SizeDelta().X, 400);
  // The held case comes first because the popup must still be open for the second click.
  for (bool isHeld : {true, false}) {
    popup->KeepOpen = isHeld;
    ClickOn(popup);
    EXPECT_EQ(popup->IsOpen(), isHeld);
  }
}

}  // namespace
