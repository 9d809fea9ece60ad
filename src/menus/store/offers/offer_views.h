#pragma once

#include "framework/component.h"
#include "menus/store/offers/offer_components.h"
#include "platform/ui/text.h"

namespace game {

/// The card of the offer that the player is paying for.
class OfferCardView : public Behaviour, public IComponent {
 public:
  Ref<Text> CaptionText, SubCaptionText, PriceText, AmountText, ExtraText;
  Ref<GameObject> AmountGroup;
  FIELDS(Behaviour, CaptionText, SubCaptionText, PriceText, AmountText, ExtraText, AmountGroup)

  static Ref<OfferCardView> Build(GameObject& parent);  // adds a card with its own entity
  void SetPrice(double price, std::string_view currency) const {
    PriceText->SetContent(OfferRules::PriceText(price, currency));
  }
  void SetAmount(std::int64_t count) const;
  void ShowExtraText(std::string_view text) const;
  void HideAmount() const;
};

/// On a temporary entity: texts for the OfferCardView.
struct OfferCardRequestComponent : PlainComponent {
  std::string SubCaption, Caption;
};

class CurrencyAmountView : public Behaviour {
 public:
  Ref<Text> LabelText, AmountText;
  FIELDS(Behaviour, LabelText, AmountText)

  void Set(std::string_view label, std::int64_t amount) const;
};

/// Lists what the player buys, with the total amount and the price.
class PriceRowsList : public Behaviour {
 public:
  static constexpr std::string_view AmountRow = "amount";
  Ref<Text> PriceText, TotalText, NoteText, ExtraText;  // ExtraText is a child of RowsParent, but not a row
  Ref<CurrencyAmountView> RowPrefab;
  Ref<Transform> RowsParent;
  Ref<GameObject> RowsGroup;
  OrderedMap<std::string, std::string> RowNames{{std::string(AmountRow), "store.gems"}};  // localization keys
  FIELDS(Behaviour, PriceText, TotalText, NoteText, ExtraText, RowPrefab, RowsParent, RowsGroup, RowNames)
  std::int64_t Total = 0;

  static Ref<PriceRowsList> Build(GameObject& parent);
  void SetPrice(double price, std::string_view currency) const {
    PriceText->SetContent(OfferRules::PriceText(price, currency));
  }
  void AddRow(std::string_view name, std::int64_t count);
  void AddAmountRow(std::int64_t count);
  void ClearRows();
  void ShowExtraText(std::string_view text) const;
  void ShowExtraTextOf(const IEntity& offer) const;  // shows the offer's description, if there is one
  void ShowOffer(const IEntity& offer);              // replaces the current rows
};

/// To an offer: asks for the total amount that the player gets.
struct TotalAmountQuery : EcsEvent {
  std::int64_t Total = 0;
};

}  // namespace game
