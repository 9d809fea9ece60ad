#pragma once

#include "account/login/name_check.h"
#include "framework/component.h"
#include "framework/event.h"
#include "model/user/name_purchase.h"
#include "net/protocol/shared_marker.h"
#include "ui/popups/popup_base.h"
#include "ui/text/localization.h"

namespace platform {
class Text;
}

namespace game {

class StatValueLabel;
class TintedLabel;
class ValueLabel;

// On the user.
struct NameChangePriceComponent : PlainComponent, SharedMarker {  // in gems
  std::int64_t Price = 0;
  FIELDS(PlainComponent, Price)
};
struct FreeNameChangeComponent : PlainComponent, SharedMarker {
  bool IsUnused = false;
  FIELDS(PlainComponent, IsUnused)
};
struct NameChangeLockComponent : PlainComponent, SharedMarker {  // the user changed the name a short while ago
  std::string Until;
  FIELDS(PlainComponent, Until)
};

// To the user, and forwarded to the server.
struct OfferPurchaseEvent : EcsEvent, SharedMarker {
  std::string Item;  // the new name
  std::int64_t Price = 0;
  FIELDS(EcsEvent, Item, Price)
};
struct OfferIdEvent : EcsEvent, SharedMarker {  // asks whether a name is available; answered like a NameCheckEvent
  std::string Value;
  FIELDS(EcsEvent, Value)
};

/// On the popup of the name change.
struct OfferPurchaseView : Behaviour, IComponent {
  Ref<TintedLabel> PriceLabel;
  Ref<ValueLabel> Amount;  // the balance, then the price that was paid
  Ref<Text> Refusal;       // explains why the name is not available
  FIELDS(Behaviour, PriceLabel, Amount, Refusal)
};

class NameChangeLockPopup : public PopupBase {};

struct OfferLink : Behaviour, IComponent {
  LocalizedKey Address;
  FIELDS(Behaviour, Address)
};

/// Shows the user's name in a label. On an entity with a mail address, also shows the address. A `Count` of 0 is
/// hidden.
struct OfferValueView : Behaviour, IComponent {
  enum class Style { FirstColoured, SecondThenFirst, SecondPlain };

  Color Colour = Color::White;
  std::int32_t Count = 0;
  LocalizedKey CaptionKey;  // can contain the placeholders of `StatValueLabel`
  Ref<StatValueLabel> Label;
  Style Variant = Style::FirstColoured;
  FIELDS(Behaviour, Colour, Count, CaptionKey, Label, Variant)

  void Compose(std::string_view first, const std::string* second) const;
};

// Sent by buttons.
struct OfferPurchaseTryPurchaseEvent : EcsEvent {};
struct OfferPurchaseShowPopupEvent : EcsEvent {};
struct OfferPurchaseOpenLinkEvent : EcsEvent {};

void AddAccountName(GameObject& page);        // shows the user's name and mail address
void AddNameChangeButtons(GameObject& page);  // `page` must have an entity
void BuildNameChangePopup(GameObject& parent);

}  // namespace game
