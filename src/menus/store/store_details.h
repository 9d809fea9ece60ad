#pragma once

#include "menus/store/store_panel.h"
#include "menus/upgrades/stats/item_stats_panel.h"

namespace game {

/// Shows the offer of the selected item, and sells it. The object also needs an EntityBehaviour.
struct StoreDetailsView : Behaviour, IComponent {
  Ref<ItemStatsPanel> Stats;  // has a PlainStorePanel while an offer is visible
  Ref<GameObject> Frame;      // visible while there is an offer
  Ref<GameObject> BuyButton;  // buys the offer
  Ref<GameObject> Caption;    // visible above an offer for money
  FIELDS(Behaviour, Stats, Frame, BuyButton, Caption)
  std::shared_ptr<IEntity> Item, Offer;  // the selected item, and its offer

  static Ref<StoreDetailsView> Build(GameObject& parent);
  void SetShown(bool shown) const;
  void SetForSale(bool forSale) const;  // shows the caption and the buy button
  void Hide();                          // leaves the popup open during a payment, to show the result
};

struct StorePanelOpenPurchaseEvent : EcsEvent {};  // from the buy button of a StoreDetailsView or an OfferStorePanel

}  // namespace game
