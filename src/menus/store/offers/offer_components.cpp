/*
 * Computes the prices and amounts of offers from the components on their entities. Most rules only
 * read; ApplyDiscount stores its result as a PriceValue, which the price rules then prefer or fall
 * back on. The replace hooks connect this to changed data: they announce it with an event on the
 * same entity, and for sale terms they renew the discounted price first.
 */
#include "menus/store/offers/offer_components.h"

#include "framework/nodes/part_of.h"
#include "services/boot/engine_access.h"
#include "services/math/math_util.h"
#include "ui/numbers/number_text.h"

namespace game {

namespace {

// Without OfferMultipliers both factors are 1, which leaves price and count as they are.
PriceMultipliers FactorsOf(const IEntity& offer) {
  const auto* multipliers = offer.TryGetComponentOf<OfferMultipliers>();
  return multipliers ? multipliers->Factors : PriceMultipliers();
}

double ExactCount(const IEntity& offer) {
  return static_cast<double>(PartOf<OfferAmount>(offer).Count) * FactorsOf(offer).AmountFactor;
}

}  // namespace

void SaleTerms::OnReplace(IEntity& sold) {
  // Comes before the event so that its listeners read the new PriceValue.
  OfferRules::ApplyDiscount(sold);
  EngineAccess::SendEvent(SaleTermsChangedEvent(), sold);
}

void OfferQuantity::OnReplace(IEntity& owner) { EngineAccess::SendEvent(PromotionChangedEvent(), owner); }

double OfferRules::MultipliedPrice(const IEntity& offer) {
  if (const auto* reduced = offer.TryGetComponentOf<PriceValue>()) return reduced->Amount;
  return MathUtil::RoundToCents(FactorsOf(offer).PriceFactor * PartOf<OfferPrice>(offer).Amount);
}

std::int64_t OfferRules::MultipliedCount(const IEntity& offer) { return TruncToInt64(Mathf::Round(ExactCount(offer))); }

// Cuts off the fraction before the bonus is added. A count of 15, a factor of 1.25 and a bonus of
// 2 give 18.75, then 18, then 20, while MultipliedCount rounds the same 18.75 to 19.
std::int64_t OfferRules::TruncatedTotal(const IEntity& offer) {
  return TruncToInt64(ExactCount(offer)) + PartOf<OfferAmount>(offer).Bonus;
}

double OfferRules::DiscountedPrice(double amount, float fraction) {
  return MathUtil::RoundToCents((1 - fraction) * amount);
}

void OfferRules::ApplyDiscount(IEntity& offer) {
  const auto* price = offer.TryGetComponentOf<OfferPrice>();
  const auto* discount = offer.TryGetComponentOf<DiscountFraction>();
  if (!price || !discount) return;
  // The old value is removed first, so the offer ends up with one PriceValue. A price of 9.99 with
  // a fraction of 0.25 gives 7.4925, stored as 7.49.
  offer.RemoveComponentIfPresent<PriceValue>();
  offer.AddComponent(std::make_shared<PriceValue>(DiscountedPrice(price->Amount, discount->Fraction)));
}

double OfferRules::ShownPrice(const IEntity& offer) {
  if (!offer.HasComponentOf<SpecialOfferMarker>()) return MultipliedPrice(offer);
  const double amount = PartOf<OfferPrice>(offer).Amount;
  // DiscountPercent has priority over PriceValue and rounds to a whole number: 25 percent off 9.99
  // gives 7, not 7.49.
  if (auto* discount = offer.TryGetComponentOf<DiscountPercent>()) return discount->Apply(amount);
  auto* reduced = offer.TryGetComponentOf<PriceValue>();
  return reduced ? reduced->Amount : amount;
}

std::int64_t OfferRules::ShownTotal(const IEntity& offer) {
  const auto& amount = PartOf<OfferAmount>(offer);
  return offer.HasComponentOf<SpecialOfferMarker>() ? amount.Total() : MultipliedCount(offer) + amount.Bonus;
}

std::string OfferRules::PriceText(double price, std::string_view currency) {
  return FormatText("{0}{1}{2}", NumberText::FormatDouble(price), CardNumberSeparator, currency);
}

REGISTER(OfferPrice);
REGISTER(OfferMultipliers);
REGISTER(OfferAmount);
REGISTER(OfferExtraAmount);
REGISTER(OfferDescription);
REGISTER(OfferEndTime);
REGISTER(SpecialOfferMarker);
REGISTER(TitledOfferMarker);
REGISTER(DiscountPercent);
REGISTER(DiscountFraction);
REGISTER(OfferQuantity);
REGISTER(OfferBadges);
REGISTER(OfferBadgeNumber);
REGISTER(OfferLabels);
REGISTER(OfferItem);
REGISTER(OfferContents);
REGISTER(OfferItemCounts);
REGISTER(StoreGroup);

}  // namespace game
