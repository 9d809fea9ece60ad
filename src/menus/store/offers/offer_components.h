#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "framework/group.h"
#include "net/protocol/shared_marker.h"
#include "services/loop/game_time.h"

namespace game {

// Data that the server sends for an offer that costs money.

/// Base of components with terms of an offer. When the server changes such a component, the offer gets a
/// SaleTermsChangedEvent.
struct SaleTerms : IReplaceHook {
  void OnReplace(IEntity& sold) override;

 protected:
  ~SaleTerms() = default;
};
struct SaleTermsChangedEvent : EcsEvent {};

struct OfferPrice : PlainComponent, SharedMarker, SaleTerms {
  std::string Currency;
  double Amount = 0;
  FIELDS(PlainComponent, Currency, Amount)
};

struct PriceMultipliers {
  double PriceFactor = 1, AmountFactor = 1;
  RECORD(PriceFactor, AmountFactor)
  void Reset() { *this = {}; }
};
/// On an offer: the multipliers of the current promotion.
struct OfferMultipliers : PlainComponent, SharedMarker {
  PriceMultipliers Factors;
  FIELDS(PlainComponent, Factors)
};
struct OfferMultipliersChangedEvent : EcsEvent {};

struct GrantedAmount : PlainComponent, SharedMarker, SaleTerms {
  std::int64_t Count = 0, Bonus = 0;
  FIELDS(PlainComponent, Count, Bonus)
  std::int64_t Total() const { return Count + Bonus; }
};
struct OfferAmount : GrantedAmount {};       // of the secondary currency
struct OfferExtraAmount : GrantedAmount {};  // of the primary currency

struct OfferDescription : PlainComponent, SharedMarker {
  std::string Icon, Title, Text;
  FIELDS(PlainComponent, Icon, Title, Text)
};
struct OfferEndTime : PlainComponent, SharedMarker, SaleTerms {
  GameTime End;
  FIELDS(PlainComponent, End)
  float SecondsLeft() const { return End - GameTime::Now(); }
};
struct OfferExpiredEvent : EcsEvent {};

// Multipliers do not change the price of a special offer, and some payment methods cannot pay for it.
struct SpecialOfferMarker : PlainComponent, SharedMarker {};
// A purchase shows the offer's title instead of the amount.
struct TitledOfferMarker : PlainComponent, SharedMarker {};
struct DiscountPercent : PlainComponent, SharedMarker {
  double Percent = 0;
  FIELDS(PlainComponent, Percent)
  double Apply(double price) const { return Mathf::Round((100 - Percent) * price / 100); }
};
struct DiscountFraction : PlainComponent, SharedMarker, SaleTerms {
  float Fraction = 0;  // 0.25 means 25 percent off
  FIELDS(PlainComponent, Fraction)
};
/// The price after the offer's `DiscountFraction`.
struct PriceValue : PlainComponent {
  explicit PriceValue(double amount = 0) : Amount(amount) {}
  double Amount;
  FIELDS(PlainComponent, Amount)
};

/// A promotion, on an offer or on the user.
struct OfferQuantity : PlainComponent, SharedMarker, IReplaceHook {
  GameTime Value;  // end of the promotion, or its start while Active is false
  float PriceFactor = 1, AmountFactor = 1;
  bool Active = false;
  FIELDS(PlainComponent, Value, PriceFactor, AmountFactor, Active)
  bool IsReduced() const { return Active && PriceFactor < 1; }
  bool IsMultiple() const { return Active && AmountFactor > 1; }
  void OnReplace(IEntity& owner) override;  // sends PromotionChangedEvent
};
struct PromotionChangedEvent : EcsEvent {};

struct OfferBadges : PlainComponent, SharedMarker {
  std::int32_t Percent = 0;
  bool Highlighted = false, ShowContents = false;
  FIELDS(PlainComponent, Percent, Highlighted, ShowContents)
};
struct OfferBadgeNumber : PlainComponent, SharedMarker {
  std::int32_t Value = 0;
  FIELDS(PlainComponent, Value)
};
struct OfferLabels : PlainComponent, SharedMarker {
  std::string Label1, Label2;
  FIELDS(PlainComponent, Label1, Label2)
};

// Market items that the player gets with an offer.
struct OfferItem : PlainComponent, SharedMarker {
  EntityId Id = 0;
  FIELDS(PlainComponent, Id)
};
struct OfferContents : PlainComponent, SharedMarker {
  std::vector<EntityId> Ids;
  FIELDS(PlainComponent, Ids)
};
struct OfferItemCounts : PlainComponent, SharedMarker {
  OrderedMap<EntityId, std::int64_t> Counts;
  FIELDS(PlainComponent, Counts)
};

struct OfferChosenComponent : PlainComponent {};  // on the offer that the payment screens show

/// Joins the offers of an OfferSetComponent.
struct StoreGroup : GroupComponent {
  using GroupComponent::GroupComponent;
};

/// Computes the prices and amounts that the player sees. Halves are rounded to the even neighbour.
struct OfferRules {
  static double MultipliedPrice(const IEntity& offer);        // in whole cents; the offer's PriceValue has priority
  static std::int64_t MultipliedCount(const IEntity& offer);  // without the bonus
  static std::int64_t TruncatedTotal(const IEntity& offer);   // with the bonus, rounded down
  static double DiscountedPrice(double amount, float fraction);
  static void ApplyDiscount(IEntity& offer);  // replaces the offer's PriceValue
  // Special offers use their own discount instead of the multipliers.
  static double ShownPrice(const IEntity& offer);
  static std::int64_t ShownTotal(const IEntity& offer);
  static std::string PriceText(double price, std::string_view currency);
};

/// A copy of what the player has paid for, because the server may remove the offer before the confirmation.
struct OfferReceipt {
  std::string Description, Currency;
  double Price = 0;
  std::optional<std::int64_t> Amount;
};

/// Stands between groups of digits, and between a price and its currency.
inline constexpr std::string_view CardNumberSeparator = " ";

}  // namespace game
