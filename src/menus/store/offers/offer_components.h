#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "framework/group.h"
#include "net/protocol/shared_marker.h"
#include "services/loop/game_time.h"

namespace game {

// What the server tells of something that is sold for money.

/// On what is sold: a part of its terms. When the server changes it in place, its entity hears of it.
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
/// Follows the offer's promotion.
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
struct OfferExtraAmount : GrantedAmount {};  // of the primary one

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

struct SpecialOfferMarker : PlainComponent, SharedMarker {};  // no multipliers, and not every method pays for it
struct TitledOfferMarker : PlainComponent, SharedMarker {};   // a purchase names its title, not its amount
struct DiscountPercent : PlainComponent, SharedMarker {
  double Percent = 0;
  FIELDS(PlainComponent, Percent)
  double Apply(double price) const { return Mathf::Round((100 - Percent) * price / 100); }
};
struct DiscountFraction : PlainComponent, SharedMarker, SaleTerms {
  float Fraction = 0;  // 0.25: a quarter off
  FIELDS(PlainComponent, Fraction)
};
/// The price after the offer's `DiscountFraction`.
struct PriceValue : PlainComponent {
  explicit PriceValue(double amount = 0) : Amount(amount) {}
  double Amount;
  FIELDS(PlainComponent, Amount)
};

/// A promotion, on an offer or on the user.
struct OfferQuantity : PlainComponent, SharedMarker {
  GameTime Value;  // badges count down to it
  float PriceFactor = 1, AmountFactor = 1;
  bool Active = false;
  FIELDS(PlainComponent, Value, PriceFactor, AmountFactor, Active)
  bool IsReduced() const { return Active && PriceFactor < 1; }
  bool IsMultiple() const { return Active && AmountFactor > 1; }
};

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

// The market items that an offer grants.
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
/// On a market item that is sold for money.
struct OfferReference : PlainComponent, SharedMarker {
  EntityId Offer = 0;
  FIELDS(PlainComponent, Offer)
};

struct OfferChosenComponent : PlainComponent {};  // the payment screens are about this offer

/// Joins what belongs to one offer.
struct StoreGroup : GroupComponent {
  using GroupComponent::GroupComponent;
};

/// Prices and amounts of an offer as the player is told them. Halves go to the even neighbour.
struct OfferRules {
  static double MultipliedPrice(const IEntity& offer);        // in whole cents; after a discount that is its price
  static std::int64_t MultipliedCount(const IEntity& offer);  // without the bonus
  static std::int64_t TruncatedTotal(const IEntity& offer);   // with it, and the fraction cut off
  static double DiscountedPrice(double amount, float fraction);
  static void ApplyDiscount(IEntity& offer);  // writes its `PriceValue` anew
  // A special offer has its discount in place of the multipliers.
  static double ShownPrice(const IEntity& offer);
  static std::int64_t ShownTotal(const IEntity& offer);
  static std::string PriceText(double price, std::string_view currency);
};

/// What is told of an offer once it has been paid for, when the server may have taken it away.
struct OfferReceipt {
  std::string Description, Currency;
  double Price = 0;
  std::optional<std::int64_t> Amount;
};

/// Between groups of digits, and between a price and its currency.
inline constexpr std::string_view CardNumberSeparator = " ";

}  // namespace game
