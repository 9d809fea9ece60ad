/*
 * Shows or hides an item's two price labels, and the whole view with them, from the prices in the
 * item's view model.
 */
#include "menus/items/item_price_view.h"

#include "menus/items/item_view_model.h"
#include "ui/numbers/prices.h"

namespace game {

static void ShowPrice(const Ref<AmountLabel>& label, int full, int price) {
  label->GetTransform()->Parent()->GetGameObject()->SetActive(price > 0);
  // The label keeps its old amount at a price of zero, which its hidden parent keeps out of sight.
  if (price > 0) label->Set(full, price);
}

void ItemPriceView::Show(const ItemViewModel& item) {
  if (item.OwnedItem) return GetGameObject()->SetActive(false);
  int primary = item.PrimaryPrice(), secondary = item.SecondaryPrice();
  ShowPrice(PrimaryLabel, item.PrimaryFullPrice(), primary);
  ShowPrice(SecondaryLabel, item.SecondaryFullPrice(), secondary);
  GetGameObject()->SetActive(primary != 0 || secondary != 0);
}

}  // namespace game
