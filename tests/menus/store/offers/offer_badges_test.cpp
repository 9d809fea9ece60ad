/*
 * Takes one promotion through its stages, to come, running and withdrawn, and reads the signs at
 * each. Its texts and terms sit on the user's entity, and World.Run gives the signs time to follow
 * a change.
 */
#include "menus/store/offers/offer_badges.h"

#include "menus/store/store_test.h"
#include "services/config/language_setting.h"

using namespace game;

namespace {

class Promotions : public test::StoreTest {};

}  // namespace

TEST_F(Promotions, ComingPromotionShowsItsTextAndStart) {
  LanguageSetting::Set("en");
  Add(&PromotionSigns::Build);
  KeyedTextTables texts;
  texts.Tables = {{{"en", "Double\\ndiamonds"}}};
  Give<PromotionTextsComponent>(User, texts);
  Give<OfferQuantity>(User, In(60), 0.5f, 1.0f, false);
  EXPECT_EQ(TextOf("Promotion/Text"), "Double\ndiamonds");
  EXPECT_NE(TextOf("Promotion/Coming"), "(not shown)");
  IEntity& offer = Offer(10, 10);
  // The factor 0.25 turns the price of 10 into 2.5; the last argument marks the promotion as
  // running.
  Change<OfferQuantity>(User, In(60), 0.25f, 2.0f, true);
  World.Run(0.1f);
  EXPECT_EQ(TextOf("Promotion/Coming"), "(not shown)") << "the promotion has begun";
  EXPECT_NE(TextOf("Promotion/Reduced"), "(not shown)");
  EXPECT_EQ(OfferRules::ShownPrice(offer), 2.5);
  User.RemoveComponentOf<PromotionTextsComponent>();
  User.RemoveComponentOf<OfferQuantity>();
  World.Run(0.1f);
  EXPECT_EQ(TextOf("Promotion/Text") + TextOf("Promotion/Coming"), "(not shown)");
}
