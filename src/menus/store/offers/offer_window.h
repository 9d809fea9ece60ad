#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "menus/store/offers/offer_countdown.h"
#include "net/protocol/shared_marker.h"
#include "platform/ui/button.h"

namespace game {

/// A window with offers that end together. Its button opens the window, or shows the details if the window is open.
class OfferWindow : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Panel, Details;
  Ref<GameObject> TripleMark;  // visible for a set of three offers
  Ref<platform::Button> Button;
  Ref<OfferCountdown> Countdown;
  FIELDS(Behaviour, Panel, Details, TripleMark, Button, Countdown)
  std::shared_ptr<IEntity> Set;  // the set of offers in the window; may be null

  static Ref<OfferWindow> Build(GameObject& parent, GameObject& popups);  // adds a window with its own entity
  void Open();
  void Close();
  void BindOpenButton();
  void BindDetailsButton();
  void ShowDetails() const { Details->SetActive(true); }
  void HideButton() const { Button->GetGameObject()->SetActive(false); }
  void OnDisable() override;  // closes the window together with the home screen
};

/// On an entity with an OfferEndTime and a StoreGroup that joins the offers of an OfferWindow.
struct OfferSetComponent : PlainComponent, SharedMarker {
  bool WasShown = false;  // the window has already opened once for this set
  FIELDS(PlainComponent, WasShown)
};
// To the server, sent to the user, the set and the offer: the player has seen the offer.
struct OfferLinkEvent : EcsEvent, SharedMarker {};

}  // namespace game
