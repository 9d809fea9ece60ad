#pragma once

#include "framework/component.h"
#include "menus/store/store_dialog.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// Shows an offer above two buttons, and its amount when the server has sent it. The back action does the same as the
/// first button.
class OfferNoticePopup : public StoreDialog, public IComponent {
 public:
  Ref<Text> TitleText, AmountText;
  LocalizedKey AmountFormat{"store.youGet"};
  PaletteColorRef AmountColour;
  FIELDS(StoreDialog, TitleText, AmountText, AmountFormat, AmountColour)
  Action OnCloseFirst, OnCloseSecond;
  std::shared_ptr<IEntity> Offer;  // the offer in the popup

  static Ref<OfferNoticePopup> Build(GameObject& parent);
  void Show(IEntity& offer, Action first, Action second);
  void CloseFirst() { Leave(OnCloseFirst); }
  void CloseSecond() { Leave(OnCloseSecond); }
  void SetAmount(std::int64_t amount) const;
};

/// On an offer that the player should see once in an OfferNoticePopup.
struct OfferNoticeComponent : PlainComponent, SharedMarker {
  bool WasShown = false;
  FIELDS(PlainComponent, WasShown)
};

/// Shows and sells the offers that have an OfferNoticeComponent. The object also needs an EntityBehaviour.
struct OfferNoticeSlot : Behaviour, IComponent {
  Ref<OfferNoticePopup> Popup;
  FIELDS(Behaviour, Popup)

  static Ref<OfferNoticeSlot> Build(GameObject& parent, GameObject& popups);
  void OnDisable() override;  // closes the popup together with the home screen
};

}  // namespace game
