#pragma once

#include "framework/component.h"
#include "menus/store/offers/offer_components.h"
#include "platform/ui/text.h"

namespace game {

/// The card of the offer that is being paid for.
class OfferCardView : public Behaviour, public IComponent {
 public:
  Ref<Text> CaptionText, SubCaptionText, PriceText, AmountText, ExtraText;
  Ref<GameObject> AmountGroup;
  FIELDS(Behaviour, CaptionText, SubCaptionText, PriceText, AmountText, ExtraText, AmountGroup)

  static Ref<OfferCardView> Build(GameObject& parent);  // with an entity of its own
  void SetPrice(double price, std::string_view currency) const {
    PriceText->SetContent(OfferRules::PriceText(price, currency));
  }
  void SetAmount(std::int64_t count) const;
  void ShowExtraText(std::string_view text) const;
  void HideAmount() const;
};

/// On an entity that is there only to have the card say this.
struct OfferCardRequestComponent : PlainComponent {
  std::string SubCaption, Caption;
};

class CurrencyAmountView : public Behaviour {
 public:
  Ref<Text> LabelText, AmountText;
  FIELDS(Behaviour, LabelText, AmountText)

  void Set(std::string_view label, std::int64_t amount) const;
};

/// What a payment buys, row by row, with the total and the price.
class PriceRowsList : public Behaviour {
 public:
  static constexpr std::string_view AmountRow = "amount";
  Ref<Text> PriceText, TotalText, NoteText, ExtraText;  // the last stands among the rows, and stays
  Ref<CurrencyAmountView> RowPrefab;
  Ref<Transform> RowsParent;
  Ref<GameObject> RowsGroup;
  OrderedMap<std::string, std::string> RowNames{{std::string(AmountRow), "store.gems"}};  // keys of texts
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
  void ShowExtraTextOf(const IEntity& offer) const;  // its description, if it has one
  void ShowOffer(const IEntity& offer);              // in place of the rows before
};

/// To an offer: how much does it grant in all?
struct TotalAmountQuery : EcsEvent {
  std::int64_t Total = 0;
};

}  // namespace game
