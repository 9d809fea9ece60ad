#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "menus/store/offers/offer_countdown.h"
#include "net/protocol/shared_marker.h"
#include "platform/ui/button.h"

namespace game {

/// A window of offers that end together. Its button opens it, or else shows its details.
class OfferWindow : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Panel, Details;
  Ref<GameObject> TripleMark;  // a set of three
  Ref<platform::Button> Button;
  Ref<OfferCountdown> Countdown;
  FIELDS(Behaviour, Panel, Details, TripleMark, Button, Countdown)
  std::shared_ptr<IEntity> Set;  // that it is about; none while there is none

  static Ref<OfferWindow> Build(GameObject& parent, GameObject& popups);  // with an entity of its own
  void Open();
  void Close();
  void BindOpenButton();
  void BindDetailsButton();
  void ShowDetails() const { Details->SetActive(true); }
  void HideButton() const { Button->GetGameObject()->SetActive(false); }
  void OnDisable() override;  // with the home screen
};

/// On an entity whose `StoreGroup` joins the offers of such a window, beside its `OfferEndTime`.
struct OfferSetComponent : PlainComponent, SharedMarker {
  bool WasShown = false;  // the window does not open by itself any more
  FIELDS(PlainComponent, WasShown)
};
struct OfferLinkEvent : EcsEvent, SharedMarker {};  // to the server, on user, set and offer: the player has seen it

}  // namespace game
