/*
 * Answers the menus' questions about an item by combining its market entity with the owned entity,
 * which is null while the player does not have the item. Most getters read the components again on
 * each call and so follow changes, while the icon key and the category are stored when the market
 * entity is set. A purchase stores a callback and sends an event; the callback runs once
 * SetOwnedItem receives the bought entity. The comparisons order lists by kind, possession, name
 * or a given order.
 */
#include "menus/items/item_view_model.h"

#include "content/assets/asset_request.h"
#include "framework/engine/engine.h"
#include "framework/engine/event_dispatch.h"
#include "framework/engine/iengine.h"
#include "framework/nodes/part_of.h"
#include "menus/items/item_model_provider.h"
#include "model/items/item_components.h"
#include "model/items/item_events.h"
#include "model/user/current_user.h"

namespace game {

namespace {

template <class... Markers>
bool HasAnyOf(const IEntity& entity) {
  return (entity.HasComponentOf<Markers>() || ...);
}

/// Returns the index of the first marker that the entity has, or the number of markers if the entity has none.
template <class... Markers>
int FirstOf(const IEntity& entity) {
  int place = 0;
  // Each miss raises the place and yields false, so the search goes on; the first hit stops it. If
  // an entity has just the second of three markers the result is 1, and with none of them it is 3.
  static_cast<void>(((entity.HasComponentOf<Markers>() || (++place, false)) || ...));
  return place;
}

/// Returns at least one record, because callers expect the main record.
const std::vector<StatRange>& RecordsOf(const IEntity& market) {
  // Holds one default record. It is static because the function returns a reference to it.
  static const std::vector<StatRange> none(1);
  const auto& records = PartOf<ItemDetailsComponent>(market).Records;
  return records.empty() ? none : records;
}

template <class Price>
std::int32_t FullPriceOf(const IEntity& item) {
  auto& price = PartOf<Price>(item);
  // A full price of 0 means that none is given, and the current price stands in: full price 0 and
  // price 80 give 80.
  return price.FullPrice != 0 ? price.FullPrice : price.Price;
}

bool IsPreferred(const ItemViewModel& item) {
  // Owned throws without an owned item, so callers must check for one first.
  auto* flag = item.Owned().TryGetComponentOf<PreferredFlagComponent>();
  return flag && flag->IsSet;
}

}  // namespace

void ItemViewModel::RunOnce(std::function<void()>& callback) {
  // The callback is cleared before it runs. It therefore runs once, even if it leads back here,
  // and it may store a new callback.
  if (auto once = std::exchange(callback, nullptr)) once();
}

void ItemViewModel::SetOwnedItem(std::shared_ptr<IEntity> entity) {
  OwnedItem = std::move(entity);
  // Removing the owned item neither ends a pending purchase nor runs its callback.
  if (!OwnedItem) return;
  PurchasePending = false;  // reset here, because the panel that waited for the purchase may be closed
  // Comes last, so that the callback already sees the owned item and no pending purchase.
  RunOnce(PurchaseCallback);
}
void ItemViewModel::CompleteResult() { RunOnce(ResultCallback); }

IEntity& ItemViewModel::Market() const {
  auto market = MarketEntity();
  // Methods that accept a missing market entity test MarketEntity before they call this.
  if (!market) ThrowNullReference("market entity of an item");
  return *market;
}
IEntity& ItemViewModel::Owned() const {
  if (!OwnedItem) ThrowNullReference("owned item");
  return *OwnedItem;
}

std::string ItemViewModel::Name() const {
  return MarketEntity() ? PartOf<ItemTextComponent>(Market()).Name : std::string();
}
std::string ItemViewModel::Description() const {
  return MarketEntity() ? PartOf<ItemTextComponent>(Market()).Description : std::string();
}
std::string ItemViewModel::ConfigString() const {
  if (MarketEntity()) {
    const auto* look = Market().TryGetComponentOf<DisplayConfigComponent>();
    return look ? look->Display.Name : std::string();  // empty if vehicles do not show the item
  }
  // Without a market entity the name comes from the asset at ConfigPath, whose reference must be
  // available at this point.
  auto reference = ConfigAssetRequest(ConfigPath)->Reference;
  if (!reference) ThrowNullReference("asset of an item");
  return reference->Name;
}
std::int32_t ItemViewModel::TierValue() const {
  // An item without a grade counts as grade 0, so callers cannot tell the two apart.
  if (!MarketEntity() || !Market().HasComponentOf<GradeMarker>()) return 0;
  return PartOf<GradeComponent>(Market()).Grade;
}
std::int32_t ItemViewModel::StackCount() const {
  return Market().HasComponentOf<StackMarker>() ? PartOf<StackComponent>(Market()).Count : 0;
}

std::int32_t ItemViewModel::ApplyDiscount(std::int32_t price) const {
  // The sum is formed in unsigned numbers, because overflow of signed ones is undefined behaviour
  // in C++.
  auto base = static_cast<std::int32_t>(static_cast<std::uint32_t>(PriceExtra) + static_cast<std::uint32_t>(price));
  // Without a discount the price skips the float calculation, which could round large values.
  if (DiscountPercent <= 0) return base;
  // The fraction is cut off: price 200 with extra 50 and a discount of 25 gives 75 * 2.5 = 187.5,
  // and so 187.
  return TruncToInt32(static_cast<float>(100 - DiscountPercent) * (static_cast<float>(base) / 100.0f));
}
std::int32_t ItemViewModel::PrimaryPrice() const {
  return ApplyDiscount(PartOf<PrimaryPriceComponent>(Market()).Price);
}
std::int32_t ItemViewModel::SecondaryPrice() const {
  return ApplyDiscount(PartOf<SecondaryPriceComponent>(Market()).Price);
}
// Full prices include neither the extra nor the discount.
std::int32_t ItemViewModel::PrimaryFullPrice() const { return FullPriceOf<PrimaryPriceComponent>(Market()); }
std::int32_t ItemViewModel::SecondaryFullPrice() const { return FullPriceOf<SecondaryPriceComponent>(Market()); }

bool ItemViewModel::IsOwnedAvailable() const {
  if (!OwnedItem) return false;
  // An owned item without a quantity is available; one with a quantity must have more than 0 left.
  return !OwnedItem->HasComponentOf<QuantityMarker>() || PartOf<OwnedQuantityComponent>(*OwnedItem).Quantity > 0;
}
bool ItemViewModel::IsCountable() const {
  // Once the item is owned its own marker decides, and the stack size on the market no longer
  // matters.
  return OwnedItem ? OwnedItem->HasComponentOf<CountableMarker>() : StackCount() > 0;
}
bool ItemViewModel::IsFlaggedOwned() const { return OwnedItem && OwnedItem->HasComponentOf<FlaggedMarker>(); }
bool ItemViewModel::HasMarkerEither() const {
  return Market().HasComponentOf<HighlightMarker>() || (OwnedItem && OwnedItem->HasComponentOf<HighlightMarker>());
}
bool ItemViewModel::IsAlwaysListed() const { return Market().HasComponentOf<AlwaysListedMarker>(); }
bool ItemViewModel::IsKindGroupA() const {
  return MarketEntity() &&
         HasAnyOf<CategoryMarker4, CategoryMarker0, CategoryMarker3, CategoryMarker2, CategoryMarker6, CategoryMarker1>(
             Market());
}
bool ItemViewModel::IsKindGroupB() const {
  const IEntity& item = Market();
  return HasAnyOf<CategoryMarker3, ExtraKindMarker, CategoryMarker0, CategoryMarker4, CategoryMarker6>(item) ||
         (item.HasComponentOf<CategoryMarker5>() && !item.HasComponentOf<VariantMarker>());
}

bool ItemViewModel::IsFlaggedOwnedOrByService() const {
  // The event is sent just for an owned item that is not mounted yet. Done is read as soon as the
  // call returns, so a handler must set it during the call.
  return IsFlaggedOwned() || (OwnedItem && EventDispatch::ScheduleNew<MountItemEvent>(OwnedItem.get()).Done);
}
void ItemViewModel::QueryServiceForItem() const { EventDispatch::ScheduleNew<ItemSelectedEvent>(&OwnedOrMarket()); }

void ItemViewModel::BuyWithPrimary(std::function<void()> onPurchased, std::int32_t price) {
  // Stored before the event is sent, so that an immediate answer finds it. A new purchase replaces
  // a callback that is still waiting.
  PurchaseCallback = std::move(onPurchased);
  PurchaseItemEvent purchase;
  purchase.Quantity = 1;
  purchase.Price = price;
  SendPurchase(purchase);
}
void ItemViewModel::Buy(std::function<void()> onPurchased, std::int32_t price, std::int32_t quantity) {
  PurchaseCallback = std::move(onPurchased);
  PurchaseItemSecondaryEvent purchase;
  // Here the caller chooses the quantity, whereas BuyWithPrimary buys a single unit.
  purchase.Quantity = quantity;
  purchase.Price = price;
  SendPurchase(purchase);
}
void ItemViewModel::SendPurchase(EcsEvent& purchase) const {
  // The event carries both the buyer and the market entity. Market throws if the item has none,
  // and then nothing is sent.
  EngineService->GetEngine().NewEvent(purchase).Attach(CurrentUser::Entity()).Attach(Market()).Schedule();
}

int ItemViewModel::CompareDetailed(const ItemViewModel& a, const ItemViewModel& b) {
  if (&a == &b) return 0;
  const bool hasA = a.IsOwnedAvailable(), hasB = b.IsOwnedAvailable();
  if (!a.Market().HasComponentOf<VariantMarker>() && hasA != hasB) return hasA ? -1 : 1;
  if (a.IsKindGroupB() && b.IsKindGroupB()) {
    if (hasA && hasB) {
      if (IsPreferred(a)) return -1;
      if (IsPreferred(b)) return 1;
      // Among available items, those that can be counted come after the others.
      if (a.IsCountable() != b.IsCountable()) return b.IsCountable() ? -1 : 1;
    }
    return CompareOrdinal(a.Name(), b.Name());
  }
  if (!a.Market().HasComponentOf<SortOrderMarker>()) return -1;
  if (!b.Market().HasComponentOf<SortOrderMarker>()) return 1;
  const auto first = PartOf<SortOrderComponent>(a.Market()).Order,
             second = PartOf<SortOrderComponent>(b.Market()).Order;
  // Gives -1, 0 or 1 without a subtraction of the orders, which could overflow. Orders 7 and 3
  // give 1 - 0 = 1.
  return (first > second) - (first < second);
}

int ItemViewModel::KindRank(const ItemViewModel& item) {
  // The position in this list is the rank, so changing the order of the markers changes the order
  // of the menus. An item with none of the four gets rank 4.
  return FirstOf<CategoryMarker6, CategoryMarker3, CategoryMarker4, ExtraKindMarker>(item.Market());
}
int ItemViewModel::CompareByKind(const ItemViewModel& a, const ItemViewModel& b) {
  if (&a == &b) return 0;
  const int first = KindRank(a), second = KindRank(b);
  // Possession, name and order count just between two items outside the ranked kinds.
  if (first == OtherKindRank && second == OtherKindRank) return CompareDetailed(a, b);
  return first <= second ? -1 : 1;
}
void ItemViewModel::Sort(ItemList& items) {
  SafeSort(items, [](const auto& a, const auto& b) { return a->Compare(b.get()); });
}

void LinkedItemViewModel::SetMarketEntity(std::shared_ptr<IEntity> entity) {
  // The entity must be stored first, because Market below reads it.
  ItemViewModel::SetMarketEntity(std::move(entity));
  const IEntity& item = Market();
  // Runs parallel to the markers below, with one more entry at the end for items without a match.
  // An item with just CategoryMarker1 gets place 2, which is Hull. A new marker needs an entry at
  // the same place here.
  constexpr int categories[] = {Weapon, Paint, Hull, Module, Ammunition, Skin, Other};
  CategoryIndex = categories[FirstOf<CategoryMarker0, CategoryMarker3, CategoryMarker1, CategoryMarker2,
                                     CategoryMarker4, CategoryMarker6>(item)];
  // Without an icon component the earlier key stays.
  if (auto* icon = item.TryGetComponentOf<ItemIconComponent>()) IconKey = icon->Key;
  if (auto* link = item.TryGetComponentOf<LinkedEntityComponent>()) {
    // The linked entity's model comes from the provider and becomes the parent of this item.
    SetParent(Injected<ItemModelProvider>()->Get<ItemModelAccessors>(link->Id));
  }
}

void KindFiveItemViewModel::SetMarketEntity(std::shared_ptr<IEntity> entity) {
  LinkedItemViewModel::SetMarketEntity(std::move(entity));
  // Must follow the base call, which sets the category from the markers and would overwrite this
  // value.
  CategoryIndex = Other;
}

void ItemModelAccessors::SetMarketEntity(std::shared_ptr<IEntity> entity) {
  ItemViewModel::SetMarketEntity(std::move(entity));
  const int kind = FirstOf<LinkKindMarker0, LinkKindMarker1>(Market());
  // With neither marker FirstOf returns 2, and the item is rejected before KindIndex changes.
  if (kind > Hull) throw ArgumentError(FormatText("item {0} is neither a weapon nor a hull", Market().Id()));
  KindIndex = kind;
}
// Level 0 stands for an item that is not owned, while the progress below throws in that case.
std::int32_t ItemModelAccessors::Level() const { return OwnedItem ? PartOf<LevelComponent>(*OwnedItem).Level : 0; }
const ProgressComponent& ItemModelAccessors::Component() const { return PartOf<ProgressComponent>(Owned()); }
std::int32_t ItemModelAccessors::Remaining() const {
  // Subtracts in 64 bits, so that the difference itself cannot overflow. Required 500 and current
  // 120 leave 380.
  return static_cast<std::int32_t>(std::int64_t{Component().Required} - Component().Current);
}
const std::string& ItemModelAccessors::ValueOf() const { return PartOf<ItemDetailsComponent>(Market()).Caption; }
const std::vector<DetailEntry>& ItemModelAccessors::ListA() const {
  return PartOf<ItemDetailsComponent>(Market()).Entries;
}
// The list has at least one record, so callers may read the first without a check.
const std::vector<StatRange>& ItemModelAccessors::ListB() const { return RecordsOf(Market()); }

}  // namespace game
