/*
 * Runs the details system in a small world and reads the stats panel as offers and a message come
 * and go. The offer added last supplies the texts, and deleting it brings back the one before. A
 * message takes over the title and puts an end to the notice.
 */
#include "menus/store/offers/offer_details.h"

#include <gtest/gtest.h>

#include "framework/entity.h"
#include "framework/node.h"
#include "menus/garage/item_carousel_screen.h"
#include "menus/navigation/navigation_world.h"
#include "menus/upgrades/stats/item_stats_panel.h"
#include "platform/ui/canvas.h"
#include "ui/building/ui_tree.h"

namespace game {
namespace {

// The constructor names the systems that this world runs, here a single one.
struct OfferDetails : testing::Test, NavigationWorld {
  OfferDetails() : NavigationWorld({"OfferDetailsSystem"}) {}
};

TEST_F(OfferDetails, LatestOfferIsShownAndAMessageClosesTheNotice) {
  SetText("offerBundleTitle", "Bundle");
  const auto screen = Ui::Hidden(*Canvas, "Items")->AddComponent<ItemCarouselScreen>();
  auto details = Make({600, 600}, [&](GameObject& object) { return DetailsScreenComponent::Build(object, screen); });
  EXPECT_EQ(Count("ShownItemAttachEvent"), 0);  // no item is shown
  With(Of<OfferAmountComponent>(std::uint8_t{1}, 2.5), Of<OfferLookComponent>("", "Crates"));
  EXPECT_THAT(TextsIn(details->Stats), testing::IsSupersetOf({"Bundle", "Crates", "x2.5"}));
  IEntity& later = With(Of<OfferAmountComponent>(std::uint8_t{1}, 3.0), Of<OfferLookComponent>("", "Paints"));
  EXPECT_THAT(TextsIn(details->Stats), testing::IsSupersetOf({"Paints", "x3"}));
  Engine().DeleteEntity(later);
  EXPECT_THAT(TextsIn(details->Stats), testing::IsSupersetOf({"Crates", "x2.5"}));

  Send(Of<NoticeShowEvent>(true), User);
  EXPECT_TRUE(Shown("Notice/Detail"));
  With(Of<DetailsMessageComponent>("Sold out"));
  EXPECT_FALSE(Shown("Notice"));
  EXPECT_EQ(details->Stats->TitleText->Content(), "Sold out");
  // The message entity still exists, so asking for the notice again must have no effect.
  Send(Of<NoticeShowEvent>(true), User);
  EXPECT_FALSE(Shown("Notice")) << "the message has already told that the offer has ended";
}

}  // namespace
}  // namespace game
