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

/// One item as the menus show it: its entity on the market and, once the player has it, the owned one.
class ItemViewModel {
 public:
  virtual ~ItemViewModel() = default;

  std::shared_ptr<IEntity> OwnedItem;      // none while the player does not have it
  std::function<void()> PurchaseCallback;  // runs once, when the owned item arrives
  std::function<void()> ResultCallback;    // runs once, by CompleteResult
  std::string ConfigPath;                  // for an item that is not on the market
  std::string IconKey;
  bool PurchasePending = false;
  std::int32_t DiscountPercent = 0;  // 0 and less: none
  std::int32_t PriceExtra = 0;       // added before the discount

  static inline Injected<IEngineService> EngineService;

  virtual std::shared_ptr<IEntity> MarketEntity() const { return marketEntity; }
  virtual void SetMarketEntity(std::shared_ptr<IEntity> entity) { marketEntity = std::move(entity); }
  void SetOwnedItem(std::shared_ptr<IEntity> entity);

  // These throw NullReferenceError where the entity is missing.
  IEntity& Market() const;
  IEntity& Owned() const;
  IEntity& OwnedOrMarket() const { return OwnedItem ? *OwnedItem : Market(); }

  std::string Name() const;  // both are empty for an item that is not on the market
  std::string Description() const;
  std::string ConfigString() const;
  std::int32_t TierValue() const;  // its grade
  std::int32_t StackCount() const;

  std::int32_t PrimaryPrice() const;  // with the discount
  std::int32_t SecondaryPrice() const;
  std::int32_t PrimaryFullPrice() const;  // without it
  std::int32_t SecondaryFullPrice() const;
  std::int32_t ApplyDiscount(std::int32_t price) const;
  bool HasPrice() const { return PrimaryPrice() >= 1 || SecondaryPrice() > 0; }

  bool IsOwnedAvailable() const;  // owned, and not used up
  bool IsCountable() const;
  bool IsFlaggedOwned() const;   // mounted
  bool HasMarkerEither() const;  // the player looks at it
  bool IsAlwaysListed() const;
  bool IsKindGroupA() const;  // has a category, and is no container
  bool IsKindGroupB() const;  // is sorted by its name

  bool IsFlaggedOwnedOrByService() const;  // asks for it to be mounted unless it is
  void QueryServiceForItem() const;        // tells everybody that the player looks at it
  void BuyWithPrimary(std::function<void()> onPurchased) { BuyWithPrimary(std::move(onPurchased), PrimaryPrice()); }
  void BuyWithPrimary(std::function<void()> onPurchased, std::int32_t price);
  void Buy(std::function<void()> onPurchased, std::int32_t price, std::int32_t quantity);  // with the second currency
  void CompleteResult();

  // Below 0: the first comes first. They can contradict themselves: sort with SafeSort.
  virtual int Compare(const ItemViewModel* other) const { return other ? CompareDetailed(*this, *other) : -1; }
  static int CompareDetailed(const ItemViewModel& a, const ItemViewModel& b);
  static int CompareByKind(const ItemViewModel& a, const ItemViewModel& b);
  static int KindRank(const ItemViewModel& item);  // skins, paints, ammunition, sprays, then OtherKindRank
  static constexpr int OtherKindRank = 4;
  static void Sort(ItemList& items);

 protected:
  static void RunOnce(std::function<void()>& callback);

 private:
  void SendPurchase(EcsEvent& purchase) const;

  std::shared_ptr<IEntity> marketEntity;
};

/// A skin, paint, spray or ammunition: it may belong to a hull or a weapon.
class LinkedItemViewModel : public ItemViewModel {
 public:
  static constexpr int Weapon = 0, Hull = 1, Module = 2, Paint = 3, Ammunition = 4, Other = 5, Skin = 6;

  std::shared_ptr<ItemViewModel> Parent() const { return parent.lock(); }  // may be none
  void SetParent(const std::shared_ptr<ItemViewModel>& item) { parent = item; }
  int CategoryIndex = Other;

  void SetMarketEntity(std::shared_ptr<IEntity> entity) override;

 private:
  std::weak_ptr<ItemViewModel> parent;  // it holds its children
};

/// A currency: whatever its markers say, it is of no category.
class KindFiveItemViewModel : public LinkedItemViewModel {
 public:
  void SetMarketEntity(std::shared_ptr<IEntity> entity) override;
};

/// A hull or a weapon.
class ItemModelAccessors : public ItemViewModel {
 public:
  static constexpr int Weapon = 0, Hull = 1;

  int KindIndex = Weapon;
  ItemList Children;  // its skins

  void SetMarketEntity(std::shared_ptr<IEntity> entity) override;  // ArgumentError for an item that is neither
  std::int32_t Level() const;                                      // 0 unless it is owned
  const ProgressComponent& Component() const;
  std::int32_t Remaining() const;      // points that it has of those its level needs
  const std::string& ValueOf() const;  // its caption
  const std::vector<DetailEntry>& ListA() const;
  const std::vector<StatRange>& ListB() const;
};

/// An item is no longer sold, and its entity goes with this moment. The collections of the items have let go of it
/// already; every screen, list and dialog that shows or keeps it does so now.
struct ItemWithdrawnEvent : EcsEvent {
  std::shared_ptr<ItemViewModel> Item;
};

}  // namespace game
