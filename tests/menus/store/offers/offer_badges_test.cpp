#include "menus/store/offers/offer_badges.h"

#include "menus/store/store_test.h"
#include "services/application/language_setting.h"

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
  User.RemoveComponentOf<PromotionTextsComponent>();
  User.RemoveComponentOf<OfferQuantity>();
  World.Run(0.1f);
  EXPECT_EQ(TextOf("Promotion/Text") + TextOf("Promotion/Coming"), "(not shown)");
}
