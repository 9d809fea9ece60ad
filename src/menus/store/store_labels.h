#pragma once

#include "framework/component.h"
#include "menus/store/store_dialog.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// An amount that the server has to name first.
class ColoredAmountLabel : public Behaviour, public IComponent {
 public:
  Ref<Text> Label;
  Color Colour = Color::White;
  Ref<GameObject> WaitingObject;
  Ref<CanvasGroup> Group;
  LocalizedKey Template{"store.youGet"};  // of the amount
  FIELDS(Behaviour, Label, Colour, WaitingObject, Group, Template)
  std::int64_t Value = 0;

  static Ref<ColoredAmountLabel> Build(GameObject& parent);  // with an entity of its own
  void SetValue(std::int64_t value);
  void SetWaiting() const;
};

/// From the server, on the user: what the player gets for the offer that he was told of.
struct OfferAmountEvent : EcsEvent, SharedMarker {
  std::int64_t Amount = 0;
  FIELDS(EcsEvent, Amount)
};

struct CaptionTable {
  OrderedMap<std::string, std::string> Captions;
  RECORD(Captions)

  std::string Lookup(std::string_view key) const;  // empty for an unknown one; "\n" in a caption is a line break
};

/// A caption with a number behind it.
class LocalizedNumberLabel : public Behaviour {
 public:
  Ref<platform::Text> Text;
  LocalizedKey Caption;
  FIELDS(Behaviour, Text, Caption)

  void SetNumber(std::int32_t number) const { Text->SetContent(FormatText("{0} {1}", Caption.Text(), number)); }
};

struct OfferNoticeShownEvent : EcsEvent, SharedMarker {};  // to the server, on the user and the offer

/// Names an offer, and later an amount, above two buttons. The first is also the back action.
class OfferNoticePopup : public StoreDialog, public IComponent {
 public:
  Ref<Text> TitleText, AmountText;
  LocalizedKey AmountFormat{"store.youGet"};
  PaletteColorRef AmountColour;
  FIELDS(StoreDialog, TitleText, AmountText, AmountFormat, AmountColour)
  Action OnCloseFirst, OnCloseSecond;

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
};

}  // namespace game
