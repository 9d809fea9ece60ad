#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "framework/injected.h"

namespace game {

class IEngineService;
class ItemViewModel;
struct ProgressComponent;
struct DetailEntry;
struct StatRange;

using ItemList = std::vector<std::shared_ptr<ItemViewModel>>;

/// An item as the menus show it: its market entity and, if the player owns the item, the owned entity.
class ItemViewModel {
 public:
  virtual ~ItemViewModel() = default;

  std::shared_ptr<IEntity> OwnedItem;      // null if the player does not own the item
  std::function<void()> PurchaseCallback;  // runs once, when the owned item arrives
  std::function<void()> ResultCallback;    // runs once, called by CompleteResult
  std::string ConfigPath;                  // path of the item's configuration; used if the item is not on the market
  std::string IconKey;
  bool PurchasePending = false;
  std::int32_t DiscountPercent = 0;  // 0 or less: no discount
  std::int32_t PriceExtra = 0;       // added to the price before the discount

  static inline Injected<IEngineService> EngineService;

  virtual std::shared_ptr<IEntity> MarketEntity() const { return marketEntity; }
  virtual void SetMarketEntity(std::shared_ptr<IEntity> entity) { marketEntity = std::move(entity); }
  void SetOwnedItem(std::shared_ptr<IEntity> entity);

  // All three throw NullReferenceError if the entity is missing.
  IEntity& Market() const;
  IEntity& Owned() const;
  IEntity& OwnedOrMarket() const { return OwnedItem ? *OwnedItem : Market(); }

  std::string Name() const;  // empty for an item that is not on the market
  std::string Description() const;
  std::string ConfigString() const;
  std::int32_t TierValue() const;  // the grade
  std::int32_t StackCount() const;

  std::int32_t PrimaryPrice() const;  // after the discount
  std::int32_t SecondaryPrice() const;
  std::int32_t PrimaryFullPrice() const;  // before the discount
  std::int32_t SecondaryFullPrice() const;
  std::int32_t ApplyDiscount(std::int32_t price) const;
  bool HasPrice() const { return PrimaryPrice() >= 1 || SecondaryPrice() > 0; }

  bool IsOwnedAvailable() const;  // owned, and not used up
  bool IsCountable() const;
  bool IsFlaggedOwned() const;   // whether the item is mounted
  bool HasMarkerEither() const;  // whether the item is highlighted
  bool IsAlwaysListed() const;
  bool IsKindGroupA() const;  // whether the item has a category other than containers
  bool IsKindGroupB() const;  // whether lists sort the item by name

  bool IsFlaggedOwnedOrByService() const;  // whether the item is mounted; if not, asks the server to mount it
  void QueryServiceForItem() const;        // sends ItemSelectedEvent to the item
  void BuyWithPrimary(std::function<void()> onPurchased) { BuyWithPrimary(std::move(onPurchased), PrimaryPrice()); }
  void BuyWithPrimary(std::function<void()> onPurchased, std::int32_t price);
  // Pays with the second currency.
  void Buy(std::function<void()> onPurchased, std::int32_t price, std::int32_t quantity);
  void CompleteResult();

  // Comparisons return a negative number if the first item comes first. They can contradict each other: use SafeSort.
  virtual int Compare(const ItemViewModel* other) const { return other ? CompareDetailed(*this, *other) : -1; }
  static int CompareDetailed(const ItemViewModel& a, const ItemViewModel& b);
  static int CompareByKind(const ItemViewModel& a, const ItemViewModel& b);
  static int KindRank(const ItemViewModel& item);  // in this order: skins, paints, ammunition, sprays, others
  static constexpr int OtherKindRank = 4;
  static void Sort(ItemList& items);

 protected:
  static void RunOnce(std::function<void()>& callback);

 private:
  void SendPurchase(EcsEvent& purchase) const;

  std::shared_ptr<IEntity> marketEntity;
};

/// A skin, paint, spray or ammunition. The item can belong to a hull or a weapon.
class LinkedItemViewModel : public ItemViewModel {
 public:
  static constexpr int Weapon = 0, Hull = 1, Module = 2, Paint = 3, Ammunition = 4, Other = 5, Skin = 6;

  std::shared_ptr<ItemViewModel> Parent() const { return parent.lock(); }  // may be null
  void SetParent(const std::shared_ptr<ItemViewModel>& item) { parent = item; }
  int CategoryIndex = Other;

  void SetMarketEntity(std::shared_ptr<IEntity> entity) override;

 private:
  std::weak_ptr<ItemViewModel> parent;  // weak, because the parent owns its children
};

/// A currency. Its category is always Other.
class KindFiveItemViewModel : public LinkedItemViewModel {
 public:
  void SetMarketEntity(std::shared_ptr<IEntity> entity) override;
};

/// A hull or a weapon.
class ItemModelAccessors : public ItemViewModel {
 public:
  static constexpr int Weapon = 0, Hull = 1;

  int KindIndex = Weapon;
  ItemList Children;  // skins

  void SetMarketEntity(std::shared_ptr<IEntity> entity) override;  // throws ArgumentError for other items
  std::int32_t Level() const;                                      // 0 if the player does not own the item
  const ProgressComponent& Component() const;
  std::int32_t Remaining() const;      // points that the player already has for the next level
  const std::string& ValueOf() const;  // caption of the item's details
  const std::vector<DetailEntry>& ListA() const;
  const std::vector<StatRange>& ListB() const;
};

/// Announces that an item is no longer sold, before its entity is removed. The collections no longer have the item.
/// Handlers remove it from their screens, lists and dialogs.
struct ItemWithdrawnEvent : EcsEvent {
  std::shared_ptr<ItemViewModel> Item;
};

}  // namespace game
