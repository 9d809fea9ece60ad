#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "menus/store/store_list_layout.h"
#include "net/protocol/shared_marker.h"
#include "services/loop/game_time.h"
#include "ui/text/localization.h"

namespace game {

/// Lists all offers: first those of the secondary currency, sorted by price, then the bundles. The caption of a bundle
/// lists its items. A click on a row opens the payment screens.
class StoreCatalogueView : public Behaviour, public IComponent {
 public:
  Ref<OptionListModel> FirstList;
  Ref<LabeledOptionListModel> SecondList;
  LocalizedKey NoNameText{"store.surprise"}, ExtraCaptionText{"store.firstPurchase"};
  FIELDS(Behaviour, FirstList, SecondList, NoNameText, ExtraCaptionText)

  static Ref<StoreCatalogueView> Build(GameObject& parent);  // adds a list with its own entity
  void Blink();                                              // so that the player notices that the lists were refreshed

 private:
  void ShowLists();
};

/// On a user without a purchase, and on bundles with a reward for the first purchase.
struct FirstPurchaseMarker : PlainComponent, SharedMarker {};

/// On an offer with a limited time, which starts when the server shares the offer.
struct OfferTimerComponent : PlainComponent, SharedMarker {
  float Duration = 0;  // seconds
  FIELDS(PlainComponent, Duration)
};
struct Deadline : PlainComponent {  // the end of an OfferTimerComponent
  GameTime Time;
};

struct StoreFlagsForwardEvent : EcsEvent {};  // from the button that refreshes the lists
struct DescribeOptionEvent : EcsEvent {};     // to a bundle: adds the bundle to the list
/// To the server, on the offer: the player pays in the desktop client.
struct ClientPurchaseEvent : EcsEvent, SharedMarker {};

}  // namespace game
