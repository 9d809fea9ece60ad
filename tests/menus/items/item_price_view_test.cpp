/*
 * Shows one item in a price view with two labels and checks what stays visible: a currency without
 * a price is hidden, a discounted price carries the usual one beside it, and an owned item hides
 * the whole view.
 */
#include "menus/items/item_price_view.h"

#include "menus/items/item_view_model.h"
#include "model/items/item_components.h"
#include "ui/menu_views.h"
#include "ui/numbers/prices.h"

namespace game {
namespace {

struct ItemPrices : MenuViews {};

TEST_F(ItemPrices, OnlyItemsForSaleShowAPrice) {
  world.SetText("priceUsual", "instead of {0}");
  auto view = Make<ItemPriceView>([](GameObject& object) {
    auto prices = object.GetComponent<ItemPriceView>();
    for (auto* label : {&prices->PrimaryLabel, &prices->SecondaryLabel}) {
      // The label sits in a holder, and the test reads ActiveInHierarchy, so it passes whether the
      // view switches off the label or its holder.
      object.Child("Holder", [&](GameObject& holder) {
        holder.Child("Label", [&](GameObject& made) {
          auto text = made.AddComponent<Text>();
          *label = made.AddComponent<AmountLabel>();
          (*label)->Text = text;
        });
      });
    }
  });
  ItemViewModel item;
  item.SetMarketEntity(world.Entity("Hull").Share());
  item.MarketEntity()->AddComponentOf<PrimaryPriceComponent>();
  item.MarketEntity()->AddComponentOf<SecondaryPriceComponent>([](auto& price) { price.Price = 50; });
  // 50 less 10 percent is 45.
  item.DiscountPercent = 10;
  view->Show(item);
  EXPECT_FALSE(view->PrimaryLabel->GetGameObject()->ActiveInHierarchy());
  EXPECT_EQ(view->SecondaryLabel->Text->Content(), "45 <size=14>instead of 50</size>");
  item.OwnedItem = world.Entity("Owned").Share();
  view->Show(item);
  EXPECT_FALSE(view->GetGameObject()->ActiveSelf());
}

}  // namespace
}  // namespace game
