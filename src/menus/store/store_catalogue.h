#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "menus/store/store_list_layout.h"
#include "net/protocol/shared_marker.h"
#include "services/loop/game_time.h"
#include "ui/text/localization.h"

namespace game {

/// All offers in one list: amounts by their price, then bundles in their order, each above what it holds. A row
/// leads to the payment screens.
class StoreCatalogueView : public Behaviour, public IComponent {
 public:
  Ref<OptionListModel> FirstList;
  Ref<LabeledOptionListModel> SecondList;
  LocalizedKey NoNameText{"store.surprise"}, ExtraCaptionText{"store.firstPurchase"};
  FIELDS(Behaviour, FirstList, SecondList, NoNameText, ExtraCaptionText)

  static Ref<StoreCatalogueView> Build(GameObject& parent);  // with an entity of its own
  void Blink();                                              // so that one sees that the lists were filled anew

 private:
  void ShowLists();
};

struct FirstPurchaseMarker : PlainComponent,
                             SharedMarker {};  // on a user who never bought, and on bundles that reward it

/// On an offer that runs for so long from the moment it is shared.
struct OfferTimerComponent : PlainComponent, SharedMarker {
  float Duration = 0;  // seconds
  FIELDS(PlainComponent, Duration)
};
struct Deadline : PlainComponent {  // the end of that
  GameTime Time;
};

struct StoreFlagsForwardEvent : EcsEvent {};  // the button that has the lists filled anew
struct DescribeOptionEvent : EcsEvent {};     // to a bundle: it is to enter the list
struct ClientPurchaseEvent : EcsEvent,
                             SharedMarker {};  // to the server, on the offer: the desktop client takes the payment

}  // namespace game
