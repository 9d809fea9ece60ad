/*
 * Checks that a set of card items is done only after the card has received the components it was
 * waiting for. The done flag and the present marker are there at once, while the settled marker
 * follows after a delay.
 */
#include "extras/menus/daily/card_reports.h"

#include "menus/navigation/navigation_world.h"
#include "model/items/item_components.h"
#include "ui/menu/screen_requests.h"

namespace game {
namespace {

class CardReports : public testing::Test, protected NavigationWorld {
 protected:
  CardReports() : NavigationWorld({"CardStateMaskSystem"}) {}
};

TEST_F(CardReports, SetIsCompleteWhenAllReportsHaveArrived) {
  IEntity& set = With(CardStateSet());
  With(ConfiguredCardMarker());
  IEntity& card = With(CardStepsMarker(), ItemIconComponent(), ItemHolder());
  Send(LinkTargetEvent(), card);
  EXPECT_EQ(set.GetComponentOf<CardStateSet>().Items.size(), 2u) << "the fifth step does not count";
  EXPECT_EQ(Count("CardStateCompleteEvent"), 0);
  // These two components are what was still missing; no completion event is sent before they
  // arrive.
  Give(card, ItemTextComponent(), PrimaryPriceComponent());
  EXPECT_EQ(Count("CardStateCompleteEvent"), 2);
  EXPECT_TRUE(set.GetComponentOf<CardStateSet>().Done);
  EXPECT_TRUE(set.HasComponentOf<CardsPresentMarker>() && !set.HasComponentOf<CardsSettledMarker>());
  Pass(0.6f);
  EXPECT_TRUE(set.HasComponentOf<CardsSettledMarker>());
}

}  // namespace
}  // namespace game
