#pragma once

#include "menus/store/store_panel.h"
#include "menus/upgrades/stats/item_stats_panel.h"

namespace game {

/// Shows what the offer of a selected item holds, and sells it. It stands beside its `EntityBehaviour`.
struct StoreDetailsView : Behaviour, IComponent {
  Ref<ItemStatsPanel> Stats;  // has a `PlainStorePanel` while it shows an offer
  Ref<GameObject> Frame;      // shows while there is something to show
  Ref<GameObject> BuyButton;  // of an offer
  FIELDS(Behaviour, Stats, Frame, BuyButton)
  std::shared_ptr<IEntity> Offer;

  static Ref<StoreDetailsView> Build(GameObject& parent);
  void Hide();  // with the item; a payment that is under way is told to its end
};

struct StorePanelOpenPurchaseEvent : EcsEvent {};  // the button of such a view, or of an `OfferStorePanel`

}  // namespace game
