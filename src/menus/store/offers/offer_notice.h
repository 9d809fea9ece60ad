#pragma once

#include "framework/component.h"
#include "menus/store/store_dialog.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// Names an offer, and later an amount, above two buttons. The first is also the back action.
class OfferNoticePopup : public StoreDialog, public IComponent {
 public:
  Ref<Text> TitleText, AmountText;
  LocalizedKey AmountFormat{"store.youGet"};
  PaletteColorRef AmountColour;
  FIELDS(StoreDialog, TitleText, AmountText, AmountFormat, AmountColour)
  Action OnCloseFirst, OnCloseSecond;
  std::shared_ptr<IEntity> Offer;  // that it tells of

  static Ref<OfferNoticePopup> Build(GameObject& parent);
  void Show(IEntity& offer, Action first, Action second);
  void CloseFirst() { Leave(OnCloseFirst); }
  void CloseSecond() { Leave(OnCloseSecond); }
  void SetAmount(std::int64_t amount) const;
};

/// On an offer that the server wants the player to be told of, once.
struct OfferNoticeComponent : PlainComponent, SharedMarker {
  bool WasShown = false;
  FIELDS(PlainComponent, WasShown)
};

/// Tells of such offers while it is active, and sells them. It stands beside its `EntityBehaviour`.
struct OfferNoticeSlot : Behaviour, IComponent {
  Ref<OfferNoticePopup> Popup;
  FIELDS(Behaviour, Popup)

  static Ref<OfferNoticeSlot> Build(GameObject& parent, GameObject& popups);
  void OnDisable() override;  // with the home screen
};

}  // namespace game
